import { wordsOf } from '../study/words';
import { tellsOf } from './known';

/** What asks for something to be made or told, and says how it is to be. */
const ASKING = new Set(
  `请 麻烦 帮 帮忙 我 想 你 给 替 想要 要 需要 能 能不能 可以 再 先 就 来 以 根据 按照 有关 围绕 相关
  画 画出 画成 做 做出 做成 写 写出 弄 弄成 变成 改成 成 出 生成 导出 制作 整理 整理成 总结 概括 归纳 梳理 提炼 列 我列 划
  讲 讲了 讲讲 讲解 说 说说 解释 介绍 一下 下 几 几个 几张 几道 一 一个 一份 一篇 一张 一幅 一期 一套 一组 一条 份 篇 张 幅 期 套 组 个 道
  这 那 这个 那个 这份 那份 这些 那些 它 它们 这部分 部分 上面 以上 前面 刚才 内容 里 是 有 啥 哪些 有哪些 什么 什么是 哪里 哪儿 谁 为什么 多久 多少
  文件 文档 讲义 提纲 笔记 资料 ppt 幻灯片 图 图片 图解 流程图 示意图 知识 卡片 重点 要点 考点 知识点 完整 全部 过程 主题 安排 比较 好
  语气 风格 轻松 简单 简洁 简短 详细 一点 一些 点 些 多 少 放 多放 不要 太 长 短 每周 每天`.split(/\s+/),
);
/** Prepositions, conjunctions and particles. */
const SMALL = /^(?:p|c|y|u[a-z]*)$/;
const LONGEST = 300;

/** What a wish is about, without what is said around it, or of these `others`: "帮我写一份二次函数的笔记". */
export function topicIn(wish: string, others: string[] = []) {
  const words = wordsOf(wish.slice(0, LONGEST));
  const isNamed = ({ word, tag }: (typeof words)[number]) =>
    /[\p{L}\p{N}]/u.test(word) &&
    !SMALL.test(tag) &&
    !ASKING.has(word.toLowerCase()) &&
    !others.includes(word);
  const [first, last] = [words.findIndex(isNamed), words.findLastIndex(isNamed)];
  return words
    .slice(Math.max(0, first), last + 1)
    .map(({ word }) => word)
    .join('');
}

/** "唯物辩证法：特征、规律和范畴" is all about the first, and "行为能力与诉讼时效" isn't. */
export const isAllOf = (topic: string, title = '') =>
  title.startsWith(topic) && !/^[与和、]/.test(title.slice(topic.length)) && tellsOf(topic, title);
