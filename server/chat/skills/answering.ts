import { sum } from '@/lib/sum';
import { clip } from '@/lib/text';
import { knownTo, taughtTo } from '../../generation/known';
import { type Answer, CLOSEST, type Known } from '../../making/answers/known';
import { asksInShort, saysMore } from '../../making/answers/question';
import { answerTo as helpOn } from '../../support/assistant';
import { answering as answeredBy } from '../../support/search';
import { CLEAR, read as readMessage } from '../learnt/read';
import { sentFiles } from '../sent-files';
import type { Services } from '../services';
import type { Skill, Turn } from '../turn';
import { IN_NOTES, wishOf } from '../wishes';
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

/** For whoever wants no long answer. */
const LONGEST_SHORT = 80;
const inShort = (all: Answer[]) =>
  all.filter(
    (_, place) =>
      !place || sum(all.slice(0, place + 1).map(({ sentence }) => sentence.length)) <= LONGEST_SHORT,
  );

/** "原值10万，残值1万，用5年，一年折旧多少" */
const HAS_FIGURES = /\d.*\D\d.*(?:多少|几|怎么?算)/;
const TO_COMPUTE = '这要自己算一算，你的资料里最接近的是：';

/** Answers from the learner's own material and courses, else from the help centre, and says so where there is neither. */
export function answering(context: Services): Skill {
  const sent = sentFiles(context);
  async function answer(turn: Turn) {
    const { before, user, model } = turn;
    const message = turn.message.replace(IN_NOTES, ' ').trim();
    const wish = wishOf(turn);
    const articles = context.store.helpArticles.where({});
    const isOfApp = !/question|advice|examDate/.test(wish ?? '') && !!answeredBy(articles, message).article;
    if ((wish === 'app' && readMessage(message).ahead >= CLEAR) || isOfApp)
      return (wish === 'other' ? '这件事我不能替你做。有关的说明是：\n\n' : '') + helpOn(articles, message);
    const all: Known[] = [
      ...(await sent.last(turn)).map((one) => ({ ...one, isOwn: true })),
      ...(await knownTo(context, user, [message, ...before.toReversed()].join('\n'))),
      ...(IN_NOTES.test(turn.message) ? [] : await taughtTo(context, user)),
    ];
    // Their own notes may tell also of what no assistant does, but do nothing for them: "帮我约考试".
    const isToBeDone = wish === 'other' && /[帮替给]我/.test(message);
    const known = wish === 'other' ? all.filter(({ isOwn }) => isOwn && !isToBeDone) : all;
    const { found, close, isEmpty } = await context.helpers.ask(user.id, 'answersTo', message, known, before);
    const fitting = (all: Answer[]) => (asksInShort(message) ? inShort(all) : all);
    if (found.length) return (MANNERS[model.provider] ?? thorough)(fitting(found));
    if (wish === 'app') return helpOn(articles, message);
    if (saysMore(message) && !isEmpty)
      return '你的资料里没有更多讲它的内容了。换个知识点接着问，或者把讲它的资料放进资料库。';
    if (isEmpty) return '想问哪个知识点？说出它的名字，或者把题目原文发给我。';
    if (close.length && (!wish || wish === 'question' || wish === 'advice'))
      return [HAS_FIGURES.test(message) ? TO_COMPUTE : CLOSEST, listOf(fitting(close))].join('\n\n');
    return withoutAnswer(turn, clip(message, 40, '…'));
  }
  return { tool: 'search_material', fits: () => true, reply: async (turn) => [{ say: await answer(turn) }] };
}
