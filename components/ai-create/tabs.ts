import type { ComponentType } from 'react';
import { CourseCard, FlashcardCard, QuizCard } from './UploadCard';

type CreateTab = {
  key: string;
  label: string;
  /** Stays as it was left while another one is shown. None for what is still to come. */
  Card?: ComponentType;
  /** Only a link leads there. */
  isHidden?: boolean;
};

/** What can be made on the AI-create tab, by the names that links give it. */
export const TABS: [CreateTab, ...CreateTab[]] = [
  { key: 'course', label: 'AI 伴学课', Card: CourseCard },
  { key: 'video-podcast', label: '音视频快读' },
  { key: 'flashcard', label: '记忆卡', Card: FlashcardCard },
  { key: 'upload', label: '出题', Card: QuizCard },
  { key: 'qa-explain', label: '答疑' },
  { key: 'knowledge-image', label: '知识图解', isHidden: true },
];
