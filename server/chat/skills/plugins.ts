import type { Skill } from '../turn';

const FOR_PICTURES = '点开就能用，做好的图片可以直接存进相册。';
const TOOLS = [
  {
    words: /证件照|换底色|抠图/,
    title: '证件照',
    description: '换背景颜色，裁成标准尺寸',
    icon: '🪪',
    miniprogram_path: '/builtin/photo-cutout',
    reason: FOR_PICTURES,
  },
  {
    words: /拍照|扫描|拍一下|扫一下/,
    title: '拍照扫描',
    description: '把纸上的题目和讲义拍成清晰的扫描件',
    icon: '📷',
    miniprogram_path: '/builtin/photo-scan',
    reason: FOR_PICTURES,
  },
  {
    words:
      /(?:(?<!导)出(?:.{0,5}[几\d一二两三五十][道个].{0,12})?|生成|做(?!.{0,5}题)).{0,5}(?:题目?|闪卡|卡片|思维导图|脑图|幻灯片|ppt)(?:考考?我)?[吧吗。！？!?]*$/i,
    title: 'AI 创作',
    description: '把资料变成课程、闪卡和题目',
    icon: '✨',
    miniprogram_path: '/builtin/ai-create',
    reason: '选一份资料，说好要多少，生成后就能练。',
  },
];

/** Hands over to the tool that was made for it. */
export const plugins: Skill = {
  tool: 'open_plugin',
  fits: ({ message }) => TOOLS.some(({ words }) => words.test(message)),
  reply: ({ message }) =>
    TOOLS.filter(({ words }) => words.test(message))
      .slice(0, 1)
      .flatMap(({ words: _, reason, ...open }) => [
        { say: `这件事用「${open.title}」最快：` },
        { open, reason },
      ]),
};
