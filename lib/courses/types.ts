const TYPES: Record<string, string> = {
  normal: '课程',
  video_companion: '视频伴学',
  document_companion: '文档伴学',
  vocabulary: '单词课',
  flashcard_deck: '背诵卡包',
  onboarding_guide: '入门指南',
};

/** What kind of course it is, in a word. */
export const courseBadgeLabel = (type: string | null | undefined) => TYPES[type ?? ''] ?? '课程';

/** The course that leads newcomers through the app. */
export const isGuideCourse = ({ course_type }: { course_type?: string | null }) =>
  course_type?.toLowerCase() === 'onboarding_guide';
