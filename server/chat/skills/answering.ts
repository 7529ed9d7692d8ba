import { clip } from '@/lib/text';
import { knownTo } from '../../generation/known';
import { sentencesOn } from '../../making/known';
import { findAnswer, findArticles } from '../../support/search';
import type { Services } from '../services';
import type { Skill, Turn } from '../turn';

type Found = ReturnType<typeof sentencesOn>;

/** How each provider puts what was found. */
const MANNERS: Record<string, (found: Found) => string> = {
  brief: ([best]) => `${best?.sentence}（《${best?.title}》）`,
  tutor: (found) =>
    [
      '一步一步来：',
      found
        .slice(0, 3)
        .map(({ sentence }, place) => `- **第 ${place + 1} 步**：${sentence}`)
        .join('\n'),
      '最后合上资料，用自己的话讲一遍，讲不出来的那一步就是要补的。',
    ].join('\n\n'),
};
const thorough = (found: Found) =>
  [
    `你的资料里这样说：`,
    found
      .slice(0, 4)
      .map(({ sentence, title }) => `- ${sentence}（《${title}》）`)
      .join('\n'),
  ].join('\n\n');

const FOLLOWS_ON = /^(那|然后|为什么|继续|还有|展开|详细|举个例子|再|它|这)/;
const ASKS_FOR_HELP = /^(帮我)?答疑[。！]?$/;
const THANKS = /^(谢谢|多谢|感谢|thanks?|thank you)(你|您|啦|了)?[\s。！!~]*$/i;
const GREETS = /^(你好|您好|hi|hello|在吗|嗨)[\s。！!？?~]*$/i;

/** Answers from the learner's own material, else from the help centre, and says so where there is neither. */
export function answering(context: Services): Skill[] {
  async function answer(turn: Turn) {
    const { message, before, user, model } = turn;
    const asked = FOLLOWS_ON.test(message) ? `${before.at(-1) ?? ''}\n${message}` : message;
    const found = sentencesOn(asked, await knownTo(context, user));
    if (found.length) return (MANNERS[model.provider] ?? thorough)(found);
    const [article] = findArticles(context.store.helpArticles.where({}), asked);
    if (article) return `${findAnswer(article, asked)}\n\n更多内容见帮助文章《${article.title}》。`;
    return [
      `你的资料里还没有讲到“${clip(message, 40, '…')}”。`,
      '- 把讲义或笔记放进资料库，我就能照着它回答\n- 也可以把题目原文或一段文字直接发给我',
    ].join('\n\n');
  }
  return [
    {
      fits: ({ message }) => GREETS.test(message),
      reply: () => [{ say: '你好！想弄懂哪个知识点、要排计划，还是找资料？直接告诉我。' }],
    },
    { fits: ({ message }) => THANKS.test(message), reply: () => [{ say: '不客气，随时再来问我。' }] },
    {
      fits: ({ message }) => ASKS_FOR_HELP.test(message),
      reply: () => [{ say: '好的。把题目原文发给我，或者用下面的按钮传一份文件，再告诉我哪一步不明白。' }],
    },
    { tool: 'search_material', fits: () => true, reply: async (turn) => [{ say: await answer(turn) }] },
  ];
}
