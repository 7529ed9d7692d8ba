import { clip } from '@/lib/text';
import { knownTo, taughtTo } from '../../generation/known';
import type { Answer, Known } from '../../making/answers/known';
import { asksForOne, saysMore } from '../../making/answers/question';
import { answerTo as helpOn } from '../../support/assistant';
import { answering as answeredBy } from '../../support/search';
import { namesIn } from '../../support/wording';
import { CLEAR, read as readMessage } from '../learnt/read';
import { lastSent, sentFiles } from '../sent-files';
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

const ASKS_HOW = /怎么|怎样|如何|咋/;
/** "老是记不住怎么办" asks for what is told in 《怎样复习才记得牢》. */
function guideTo(message: string, known: Known[]) {
  const names = [...namesIn(message)];
  const tells = (title: string) => ASKS_HOW.test(title) && names.every((name) => namesIn(title).has(name));
  return names.length ? known.find(({ title, asked }) => !asked && tells(title))?.title : undefined;
}

/** Answers from the learner's own material and courses, else from the help centre, and says so where there is neither. */
export function answering(context: Services): Skill {
  const read = sentFiles(context);
  const inSent = (turn: Turn) =>
    Promise.all(
      (turn.may('read_files') ? lastSent(turn) : []).map(async (file) => {
        const { pages = [] } = (await read(turn.user, file)) ?? {};
        return { title: file.filename, text: pages.join('\n'), isOwn: true };
      }),
    );
  async function answer(turn: Turn) {
    const { before, user, model } = turn;
    const message = turn.message.replace(IN_NOTES, ' ').trim();
    const wish = wishOf(turn);
    const articles = context.store.helpArticles.where({});
    const isOfApp = wish !== 'question' && wish !== 'advice' && !!answeredBy(articles, message).article;
    if ((wish === 'app' && readMessage(message).ahead >= CLEAR) || isOfApp)
      return (wish === 'other' ? '这件事我不能替你做。有关的说明是：\n\n' : '') + helpOn(articles, message);
    const all: Known[] = [
      ...(await inSent(turn)),
      ...(await knownTo(context, user, [message, ...before.toReversed()].join('\n'))),
      ...(IN_NOTES.test(turn.message) ? [] : await taughtTo(context, user)),
    ];
    // Their own notes may tell also of what no assistant does.
    const known = wish === 'other' ? all.filter(({ isOwn }) => isOwn) : all;
    const asksHow = wish === 'advice' && ASKS_HOW.test(message) && !IN_NOTES.test(turn.message);
    const asked = (asksHow && guideTo(message, known)) || message;
    const { found, close, isEmpty } = await context.helpers.ask(user.id, 'answersTo', asked, known, before);
    const most = asksForOne(message) ? 1 : undefined;
    if (found.length) return (MANNERS[model.provider] ?? thorough)(found.slice(0, most));
    if (wish === 'app') return helpOn(articles, message);
    if (saysMore(message) && !isEmpty)
      return '你的资料里没有更多讲它的内容了。换个知识点接着问，或者把讲它的资料放进资料库。';
    if (isEmpty) return '想问哪个知识点？说出它的名字，或者把题目原文发给我。';
    if (close.length && (!wish || wish === 'question' || wish === 'advice'))
      return ['你的资料里没有直接的答案，最接近的是：', listOf(close.slice(0, most))].join('\n\n');
    return withoutAnswer(wish, clip(message, 40, '…'));
  }
  return { tool: 'search_material', fits: () => true, reply: async (turn) => [{ say: await answer(turn) }] };
}
