import { clip } from '@/lib/text';
import { knownTo, taughtTo } from '../../generation/known';
import type { Answer } from '../../making/answers';
import { answerTo as helpOn } from '../../support/assistant';
import { answering as answeredBy } from '../../support/search';
import type { Services } from '../services';
import type { Skill, Turn } from '../turn';
import { wishOf } from '../wishes';
import { withoutAnswer } from './talking';

const listOf = (found: Answer[]) =>
  found.map(({ sentence, title }) => `- ${sentence}（《${title}》）`).join('\n');
/** How each provider puts what was found. */
const MANNERS: Record<string, (found: Answer[]) => string> = {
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
const thorough = (found: Answer[]) => ['你的资料里这样说：', listOf(found)].join('\n\n');

/** Answers from the learner's own material and courses, else from the help centre, and says so where there is neither. */
export function answering(context: Services): Skill {
  async function answer(turn: Turn) {
    const { message, before, user, model } = turn;
    const wish = wishOf(turn);
    const articles = context.store.helpArticles.where({});
    const isOfApp = wish !== 'question' && wish !== 'advice' && !!answeredBy(articles, message).article;
    if (wish === 'app' || isOfApp) return helpOn(articles, message);
    const known = [
      ...(await knownTo(context, user, [message, ...before.toReversed()].join('\n'))),
      ...(await taughtTo(context, user)),
    ];
    const { found, close, isEmpty } = await context.helpers.ask(user.id, 'answersTo', message, known, before);
    if (found.length) return (MANNERS[model.provider] ?? thorough)(found);
    if (isEmpty) return '想问哪个知识点？说出它的名字，或者把题目原文发给我。';
    const asked = clip(message, 40, '…');
    if (close.length && (!wish || wish === 'question' || wish === 'advice'))
      return ['你的资料里和它有关的是：', listOf(close)].join('\n\n');
    return withoutAnswer(wish, asked);
  }
  return { tool: 'search_material', fits: () => true, reply: async (turn) => [{ say: await answer(turn) }] };
}
