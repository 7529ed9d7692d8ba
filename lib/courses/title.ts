import { webAddress } from '@/lib/web-address';
import { isVideoSite } from './video';

export type CourseSource = 'B站视频' | '链接课程';
type Shown = { title: string; source?: CourseSource };

/** A course that was made from a link may be called by the link itself. */
export function formatCourseTitle(title?: string | null): Shown {
  const address = webAddress(title);
  if (!address) return { title: title?.trim() || '未命名课程' };
  if (isVideoSite(address))
    return { title: /\/(BV[A-Za-z\d]{8,12})/.exec(address)?.[1] ?? '哔哩哔哩视频', source: 'B站视频' };
  return { title: hostOf(address) ?? address, source: '链接课程' };
}

function hostOf(address: string) {
  try {
    return new URL(address).hostname.replace(/^www\./, '');
  } catch {
    return null;
  }
}
