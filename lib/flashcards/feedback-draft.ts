import type { Flashcard } from '@/lib/api/study-items';
import type { StudyMode } from './round';
import type { StudySource } from './study';

/** Says where in a deck the learner is, so that they need only say what is wrong there. */
export const feedbackDraft = (
  { contentId, nodeId, courseId, groupId }: StudySource,
  studyMode: StudyMode,
  card?: Flashcard,
) =>
  [
    '【闪卡学习】',
    `content_id=${contentId}`,
    nodeId && `node_id=${nodeId}`,
    courseId && `course_id=${courseId}`,
    groupId && `group_id=${groupId}`,
    card && `card_id=${card.id}`,
    `mode=${studyMode}`,
    '请描述正面 / 背面 / 解析等内容问题：',
  ]
    .filter(Boolean)
    .join('\n');
