import type { HomeLearningFeedItem } from '@/lib/api/home';
import { openContent } from '@/lib/library/open-content';
import { openPath } from '@/lib/navigation';
import { noteOpened } from './seen-contents';

/** Opens what stands in the learner's feed. */
export function openFeedItem({ kind, data }: HomeLearningFeedItem) {
  const { id } = data;
  switch (kind) {
    case 'course':
      noteOpened(data);
      return openPath('/course/[id]', { id });
    case 'question_bank':
      return openPath('/question-bank/[id]', { id });
    case 'folder':
      return openPath('/folder/[id]', { id, title: data.title || '文件夹' });
    case 'channel':
      return openPath('/channel/[id]', { id });
    case 'plan_board':
      return openPath('/study-plan-board/[id]', { id });
    default:
      return openContent(data);
  }
}
