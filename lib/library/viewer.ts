import { type Formatted, formatOf, isRemoteImage, resolvedFormatKey } from './formats';

/** A content, or whatever else names one by id and format: a finished task, an entry of an episode. */
export type Openable = Formatted & { id: number; title?: string | null; thumbnail_url?: string | null };
export type OpenOptions = {
  /** Heads the viewer in place of the content's own title. */
  title?: string | null;
  /** The lesson that it is opened from. */
  nodeId?: number | null;
  courseId?: number | null;
  /** The step of that lesson which this is. */
  nodeItemId?: number | null;
  /** Begins where a lesson would, also outside of one. */
  fromStart?: boolean;
};

/** Where a content is shown, or null when its viewer lacks the file's address. */
export function viewerOf(item: Openable, options: OpenOptions = {}) {
  const { title, nodeId, courseId, nodeItemId, fromStart } = options;
  const key = resolvedFormatKey(item);
  const format = formatOf(key);
  const { path, takes } = ((nodeId || fromStart) && format.lessonViewer) || format.viewer;
  const url = item.file_url?.trim() || item.thumbnail_url?.trim();
  if (takes === 'url' && !isRemoteImage(url)) return null;
  return {
    path,
    params: {
      ...(takes === 'url' ? { url, format: key, sourceId: item.id } : { [takes]: item.id }),
      ...(takes === 'sourceId' && { url, thumbnailUrl: item.thumbnail_url ?? undefined }),
      title: title || item.title || format.title || format.label,
      nodeId: nodeId || undefined,
      courseId: courseId || undefined,
      nodeItemId: nodeItemId || undefined,
    },
  };
}
