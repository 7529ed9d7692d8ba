/** The tabs that make something of a file, and what they say of it. */
export const UPLOAD_TABS = {
  course: {
    call: '上传资料，生成结构化课程',
    selectMode: 'course_source',
    ofLibrary: '从云端资料库中选择已上传资料生成课程',
  },
  flashcard: {
    call: '上传资料，生成记忆闪卡',
    selectMode: 'flashcard_source',
    ofLibrary: '从云端资料库中选择已上传资料',
  },
  upload: {
    call: '上传资料，AI 生成练习题',
    selectMode: 'quiz_source',
    ofLibrary: '从云端资料库中选择已上传资料生成练习题',
  },
};
export type UploadTab = keyof typeof UPLOAD_TABS;
