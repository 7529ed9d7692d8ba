import { clip } from '@/lib/text';
import { knownTo, taughtTo } from '../../generation/known';
import { followsOn, inquiry } from '../../inquiry';
import { type Known, sentencesOn } from '../../making/known';
import { answering as answeredBy, findAnswer } from '../../support/search';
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

/** What the app does is no answer to what something is. */
const ABOUT_A_THING = /什么是|是什么|为什么/;
const ASKS_FOR_HELP = /^(帮我)?答疑[。！]?$/;
const THANKS = /^(谢谢|多谢|感谢|thanks?|thank you)(你|您|啦|了)?[\s。！!~]*$/i;
const GREETS = /^(你好|您好|hi|hello|在吗|嗨)[\s。！!？?~]*$/i;

/** Of several things that no sentence names together, what each of them is. */
function oneByOne(asked: string, known: Known[]) {
  const each = inquiry(asked)
    .subject.split(' ')
    .map((one) => sentencesOn(`什么是${one}`, known).slice(0, 2));
  return each.every(({ length }) => length) ? each.flat() : [];
}

/** Answers from the learner's own material and courses, else from the help centre, and says so where there is neither. */
export function answering(context: Services): Skill[] {
  async function answer(turn: Turn) {
    const { message, before, user, model } = turn;
    const asked = followsOn(message) ? `${before.at(-1) ?? ''}\n${message}` : message;
    const known = [...(await knownTo(context, user)), ...(await taughtTo(context, user))];
    const direct = sentencesOn(asked, known);
    const found = direct.length ? direct : oneByOne(asked, known);
    if (found.length) return (MANNERS[model.provider] ?? thorough)(found);
    const { article } = answeredBy(context.store.helpArticles.where({}), asked);
    if (article && !ABOUT_A_THING.test(asked))
      return `${findAnswer(article, asked)}\n\n更多内容见帮助文章《${article.title}》。`;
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
