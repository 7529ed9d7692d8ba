import { studyApi } from '@/lib/api/study';
import { openPath } from '@/lib/navigation';
import { alert } from '@/lib/platform/dialog';
import { type Openable, type OpenOptions, viewerOf } from './viewer';

/** Opens a content in the viewer of its format, or says why that can't be. */
export async function openContent(item: Openable, options?: OpenOptions) {
  let viewer = viewerOf(item, options);
  if (!viewer) {
    // A list may leave the file's address out.
    const whole = await studyApi.getContent({ content_id: item.id }).catch(() => item);
    viewer = viewerOf({ ...whole, title: item.title }, options);
  }
  if (viewer) openPath(viewer.path, viewer.params);
  else alert('无法打开', '该文件暂时没有可访问链接');
}
