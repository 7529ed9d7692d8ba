import { openPath } from '@/lib/navigation';
import { alert } from '@/lib/platform/dialog';
import { type Formatted, formatOf, isRemoteImage, resolvedFormatKey } from './formats';

/** A content, or whatever else names one by id and format: a finished task, an entry of an episode. */
export type Openable = Formatted & { id: number; title?: string | null; thumbnail_url?: string | null };
type Options = {
  /** Heads the viewer in place of the content's own title. */
  title?: string | null;
  /** The lesson that it is opened from. */
  nodeId?: number | null;
  courseId?: number | null;
};

/** Where a content is shown, or null when its viewer lacks the file's address. */
export function viewerOf(item: Openable, { title, nodeId, courseId }: Options = {}) {
  const key = resolvedFormatKey(item);
  const format = formatOf(key);
  const { path, takes } = format.viewer;
  const url = item.file_url?.trim() || item.thumbnail_url?.trim();
  if (takes === 'url' && !isRemoteImage(url)) return null;
  return {
    path,
    params: {
      ...(takes === 'url' ? { url, format: key } : { [takes]: item.id }),
      ...(takes === 'sourceId' && { url, thumbnailUrl: item.thumbnail_url ?? undefined }),
      title: title || item.title || format.title || format.label,
      nodeId: nodeId || undefined,
      courseId: courseId || undefined,
    },
  };
}

/** Opens a content in the viewer of its format, or says why that can't be. */
export function openContent(item: Openable, options?: Options) {
  const viewer = viewerOf(item, options);
  if (viewer) openPath(viewer.path, viewer.params);
  else alert('无法打开', '该文件暂时没有可访问链接');
}
