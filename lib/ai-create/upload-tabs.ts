/** The tabs that make something of a file, and what they say of it. */
export const UPLOAD_TABS = {
  course: {
    label: 'AI 伴学课',
    call: '上传资料，生成结构化课程',
    selectMode: 'course_source',
    ofLibrary: '从云端资料库中选择已上传资料生成课程',
  },
  flashcard: {
    label: '记忆卡',
    call: '上传资料，生成记忆闪卡',
    selectMode: 'flashcard_source',
    ofLibrary: '从云端资料库中选择已上传资料',
  },
  upload: {
    label: '出题',
    call: '上传资料，AI 生成练习题',
    selectMode: 'quiz_source',
    ofLibrary: '从云端资料库中选择已上传资料生成练习题',
  },
} as const;
export type UploadTab = keyof typeof UPLOAD_TABS;

/** What somebody else calls a tab; a document without one of these becomes cards. */
export const uploadTabOf = (name: string): UploadTab =>
  Object.hasOwn(UPLOAD_TABS, name) ? (name as UploadTab) : 'flashcard';
