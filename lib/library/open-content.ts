import { studyApi } from '@/lib/api/study';
import { front } from '@/lib/front';
import { openPath } from '@/lib/navigation';
import { alert } from '@/lib/platform/dialog';
import { type Openable, type OpenOptions, viewerOf } from './viewer';

/** Where a content is shown. What is known of it may leave its format out, or its file's address. */
export async function findViewer(item: Openable, options: OpenOptions = {}) {
  const viewer = viewerOf(item, options);
  if (viewer) return viewer;
  const whole = await studyApi.getContent({ content_id: item.id, node_id: options.nodeId });
  return viewerOf({ ...whole, title: item.title || whole.title }, options);
}

/** Opens a content in the viewer of its format, or says why that can't be, unless the learner has gone on meanwhile. */
export async function openContent(item: Openable, options?: OpenOptions) {
  const screen = front.get();
  const viewer = await findViewer(item, options).catch(() => null);
  if (front.get() !== screen) return;
  if (viewer) openPath(viewer.path, viewer.params);
  else alert('无法打开', '该文件暂时没有可访问链接');
}
