import type { ChannelEntry } from '@/lib/api/channels';
import { studyApi } from '@/lib/api/study';
import { formatOf, normalizeFormat, resolvedFormatKey } from '@/lib/library/formats';
import { type OpenOptions, viewerOf } from '@/lib/library/viewer';
import { openOutside, openPath } from '@/lib/navigation';
import { alert, alertError } from '@/lib/platform/dialog';
import { isAnnouncement } from './announcements';

/** What the emoji of an entry tells of its format, where nothing else does. */
const HINTS: [string[], string][] = [
  [['🎬', '🎥', '📺'], 'video'],
  [['🎧', '🎙'], 'audio'],
  [['📊', '📈'], 'slides'],
  [['🃏'], 'flashcard'],
  [['❓', '❔'], 'question_study'],
  [['🧠'], 'mindmap'],
  [['📕', '📒', '📘'], 'pdf'],
];

/** The format by which an entry looks; it may open in another. */
export function inferEntryFmtKey({ primary_item_type, icon }: ChannelEntry) {
  if (primary_item_type) return normalizeFormat(primary_item_type);
  return HINTS.find(([emoji]) => emoji.some((one) => icon?.includes(one)))?.[1] ?? 'other';
}

/** "id" stands for a course's or folder's own: a content of the same number is another thing. */
const takenBy = (format: string) => formatOf(format).viewer.takes;

type Place = {
  channelId: number;
  batchId: number;
  title: string;
  nodeId?: number | null;
  /** Whether somebody still waits for it to open. */
  isThere: () => boolean;
};

/** Opens what an entry stands for: its whole text, a page outside, or a content in its viewer. */
export async function openEntry(entry: ChannelEntry, { channelId, batchId, title, nodeId, isThere }: Place) {
  const { id, text_content, external_url, primary_content_id, primary_item_type } = entry;
  if (isAnnouncement(text_content))
    return openPath('/channel/[id]/entry/[itemId]', { id: channelId, itemId: id, batchId });
  const address = external_url?.trim();
  if (address) return openOutside(address, NOT_OPENED);
  if (!primary_content_id || primary_content_id < 0)
    return alert('暂无法打开', '该条目未关联可在 App 内打开的资料（纯文本或未挂 Content）');

  const options: OpenOptions = { title: entry.title || title || '内容', nodeId, fromStart: true };
  const known = { id: primary_content_id, content_format: primary_item_type };
  // What the format alone doesn't lead to may be shown from the content's file.
  const viewer =
    primary_item_type && !['url', 'id'].includes(takenBy(primary_item_type)) && viewerOf(known, options);
  if (viewer) return openPath(viewer.path, viewer.params);
  try {
    const content = await studyApi.getContent({ content_id: primary_content_id, node_id: nodeId || null });
    if (!isThere()) return;
    const found = takenBy(resolvedFormatKey(content)) !== 'id' && viewerOf(content, options);
    if (found) openPath(found.path, found.params);
    else alert('暂不支持', '当前资料格式暂无法在 App 内打开');
  } catch (error) {
    if (isThere()) alertError('加载失败', error);
  }
}

export const NOT_OPENED = { title: '无法打开', message: '外链无效或在当前设备上不可用' };
