import type { FeedTemplate } from '@/lib/api/channels';
import { SAMPLE_SITE } from './outside';

/** Feeds that are set up at a press. */
export const FEED_TEMPLATES: FeedTemplate[] = [
  {
    id: 'exams',
    title: '招考公告速递',
    topic_prompt: '各类考试的报名、准考证、笔试和成绩公告',
    sources: [{ kind: 'rss', url: `${SAMPLE_SITE}exams.xml` }],
  },
  {
    id: 'methods',
    title: '每周备考方法',
    topic_prompt: '记忆、刷题和时间安排的方法',
    sources: [{ kind: 'rss', url: `${SAMPLE_SITE}methods.xml` }],
  },
];
