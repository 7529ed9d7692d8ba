import type { ComponentType } from 'react';
import { UPLOAD_TABS } from '@/lib/ai-create/upload-tabs';
import { KnowledgeImageCard } from './KnowledgeImageCard';
import { MediaLinkCard } from './MediaLinkCard';
import { QuestionCard } from './QuestionCard';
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
  { key: 'course', label: UPLOAD_TABS.course.label, Card: CourseCard },
  { key: 'video-podcast', label: '音视频快读', Card: MediaLinkCard },
  { key: 'flashcard', label: UPLOAD_TABS.flashcard.label, Card: FlashcardCard },
  { key: 'upload', label: UPLOAD_TABS.upload.label, Card: QuizCard },
  { key: 'qa-explain', label: '答疑', Card: QuestionCard },
  { key: 'knowledge-image', label: '知识图解', Card: KnowledgeImageCard, isHidden: true },
];
