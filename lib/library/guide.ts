import { courseApi } from '@/lib/api/courses';
import { openPath } from '@/lib/navigation';
import { confirm } from '@/lib/platform/dialog';
import { storage } from '@/lib/platform/storage';
import { idOf } from '@/lib/route-params';

export const GUIDE_TITLE = 'Quorvel 快速上手指南';

const COURSE = {
  key: 'pending_onboarding_guide_course_id',
  message: '已为你准备好入门课程，按章节即可浏览全部核心功能。',
};
const FOLDER = {
  key: 'pending_onboarding_guide_folder_id',
  message: '已为你准备好新手指南文件夹，3 分钟掌握所有核心功能。',
};

const keptIn = (key: string) => storage.getItem(key).catch(() => null);

/** Whoever put the guide aside elsewhere isn't asked again. */
export const forgetGuide = () => storage.removeItem(COURSE.key).catch(() => {});

/** Offers the guide that waits for a new learner, once. */
export async function offerGuide(openFolder: (id: number) => void, hasLeft: () => boolean) {
  const course = await keptIn(COURSE.key);
  const guide = course ? COURSE : FOLDER;
  const kept = course ?? (await keptIn(FOLDER.key));
  if (!kept) return;
  const id = idOf(kept);
  // Whoever has begun the course by themselves needs no offer.
  const isBegun =
    course && id && (await courseApi.getCourse({ course_id: id }).catch(() => null))?.last_activity_at;
  if (hasLeft()) return;
  const wanted =
    id && !isBegun && (await confirm(GUIDE_TITLE, guide.message, { yes: '立即查看', no: '稍后再看' }));
  await storage.removeItem(guide.key).catch(() => {});
  if (!id || !wanted) return;
  if (guide === COURSE) openPath('/course/[id]', { id });
  else openFolder(id);
}
