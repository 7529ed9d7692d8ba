import type { Skill } from '../turn';

const TOOLS = [
  {
    words: /证件照|换底色|抠图/,
    title: '证件照',
    description: '换背景颜色，裁成标准尺寸',
    icon: '🪪',
    miniprogram_path: '/builtin/photo-cutout',
  },
  {
    words: /拍照|扫描|拍一下|扫一下/,
    title: '拍照扫描',
    description: '把纸上的题目和讲义拍成清晰的扫描件',
    icon: '📷',
    miniprogram_path: '/builtin/photo-scan',
  },
];

/** Hands over to the tool that was made for it. */
export const plugins: Skill = {
  tool: 'open_plugin',
  fits: ({ message }) => TOOLS.some(({ words }) => words.test(message)),
  reply: ({ message }) =>
    TOOLS.filter(({ words }) => words.test(message))
      .slice(0, 1)
      .flatMap(({ words: _, ...open }) => [
        { say: `这件事用「${open.title}」最快：` },
        { open, reason: '点开就能用，做好的图片可以直接存进相册。' },
      ]),
};
