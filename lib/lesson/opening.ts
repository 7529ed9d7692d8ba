import type { NodeBankLink } from '@/lib/api/courses';
import { studyApi } from '@/lib/api/study';
import { formatOf, normalizeFormat } from '@/lib/library/formats';
import { findViewer } from '@/lib/library/open-content';
import type { Screen, ScreenParams } from '@/lib/screens';
import { normalizeItemTypeKey } from './kinds';
import type { Step } from './steps';

/** The lesson from which a step is opened. */
export type Lesson = {
  id: number;
  title: string;
  courseId: number | null;
  courseTitle: string;
  /** Whoever led here, such as "channel". */
  source: string;
  bankLinks: NodeBankLink[];
};
type Place = { path: Screen; params: ScreenParams };

/** Where a step is studied, or null where nothing shows what it gives. */
export async function placeOf(step: Step, lesson: Lesson): Promise<Place | null> {
  const { content_id, lessonId, title, description } = step;
  const within = { nodeId: lesson.id, courseId: lesson.courseId ?? undefined };
  const video = packagedVideo(step);
  if (video)
    return {
      path: '/video/player',
      params: { localAssetKey: video, title, description: description ?? '', ...within },
    };
  if (!content_id)
    return lessonId
      ? {
          path: '/course/node/[id]',
          params: {
            id: lessonId,
            courseTitle: lesson.courseTitle || lesson.title || '节点',
            source: lesson.source || 'channel',
          },
        }
      : null;
  const bank = normalizeFormat(step.item_type) === 'quiz' && (await linkedBank(step, lesson));
  if (bank) return bank;
  const item = { id: content_id, content_format: normalizeItemTypeKey(step), title };
  return findViewer(item, { ...within, nodeItemId: step.itemId });
}

const packagedVideo = (step: Step) =>
  normalizeItemTypeKey(step) === 'video' && step.text_content?.startsWith('asset:')
    ? step.text_content.slice(6)
    : '';

/** A quiz is practised in its own bank, which practice finds by itself; without one, in that of the lesson. */
async function linkedBank({ content_id, title, itemId }: Step, lesson: Lesson): Promise<Place | null> {
  const [link] = lesson.bankLinks;
  if (!link || !content_id) return null;
  const routing = { content_id, node_id: lesson.id };
  const hasOwn = await studyApi.getQuizRoutingMeta(routing).then(
    ({ bank_id }) => Boolean(bank_id),
    () => true,
  );
  if (hasOwn) return null;
  const { bank_id: id, group_id: groupId } = link;
  if (!groupId || link.has_children) return { path: '/question-bank/[id]', params: { id } };
  const within = { nodeId: lesson.id, courseId: lesson.courseId ?? undefined, nodeItemId: itemId };
  return {
    path: '/question-bank/practice',
    params: { id, groupId, contentId: content_id, title, ...within },
  };
}

/** Opening it is all that a lesson waits for; a round of anything else reports by itself. */
export const isDoneByOpening = (step: Step) => !formatOf(normalizeItemTypeKey(step)).isPractised;
