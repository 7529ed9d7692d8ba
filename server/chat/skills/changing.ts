import { isDeepStrictEqual } from 'node:util';
import { read, SURE, saysMore, type Told } from '../learnt/read';
import type { ChatCard } from '../records';
import { type Entry, entriesIn, planIn, shownAs } from '../standing';
import type { Part, Skill, Turn } from '../turn';
import { addedTo, changedBy } from './changes';
import { dateInWords } from './in-words';
import { entriesOf, inOrder, isOver } from './occasions';
import type { Planner } from './planning';
import { CAN_UNDO, inWords, isPast, WRITTEN } from './reminding';
import { sessionsOf } from './sessions';
import { thingsIn } from './things';
import { noDayIn, thereIsNo } from './times';
import { meantBy } from './understanding';

const MOST_SHOWN = 14;
/** "改成十点半吧，再加一条下午三点拿报告" */
const ADDS = /(?<=[\s，,。；;])(?=再[加记来]|另外|还有)/;
const IS_QUESTION = /[吗？?]|(.)不\1/;

/** What stands there after more was said: of its own day, or like what stood there last. */
function withMore(before: Entry[], told: Told, isPlan: boolean): Entry[] {
  const [first = '', ...rest] = told.said.split(ADDS);
  if (rest.length && told.parts.some(({ end }) => end <= first.length))
    return withMore(
      changedBy(before, read(first, 'reminder'), { isPlan }) ?? before,
      read(rest.join(''), 'reminder'),
      isPlan,
    );
  const own = isPlan ? [] : thingsIn(told);
  const isOwn = own.every(
    ({ title, whens }) => title && whens.some(({ days, every }) => days.length || every),
  );
  return own.length && isOwn ? inOrder([...before, ...entriesOf(own)]) : addedTo(before, told);
}

/** Changes what was offered for the calendar or stands there, and leaves all else of it as it was. */
export function changing({ tasksOf }: Planner): Skill {
  function changed({ user }: Turn, card: ChatCard, told: Told, isMore: boolean): Part[] {
    const isWritten = card.status === 'confirmed';
    const plan = planIn(card);
    const before = plan ? sessionsOf(card) : entriesIn(card);
    const after = isMore
      ? withMore(before, told, !!plan)
      : changedBy(before, told, { isWritten, isPlan: !!plan });
    const isNew = (one: Entry) => !before.some((old) => isDeepStrictEqual(old, one));
    const isSame = !after || (after.length === before.length && !after.some(isNew));
    const { said, wish, parts } = told;
    // "就十点半" only says again what was offered.
    const isYes = (wish === 'takes' || !saysMore(said, parts)) && parts.some(({ time }) => time);
    if (after && isSame && !isWritten && isYes && !IS_QUESTION.test(said))
      return [{ decided: card, as: 'confirmed' }, { say: WRITTEN }];
    if (isSame && isMore) return [{ say: `「${before.at(-1)?.title}」已经在里面了，不用再加。`, of: card }];
    // What is written already isn't changed on a guess.
    const isRefused = wish === 'declines' || parts.every(({ is }) => is === 'never');
    if (isSame || (isWritten && told.ahead < SURE && !isRefused))
      return [
        {
          say: plan
            ? '想怎么改？比如“换成法考”“每天 30 分钟”“改成 8 周”“周四改到晚上9点”或者“周末不学”。'
            : `想把「${before[0]?.title}」改到什么时候？比如“改到明天下午4点”。`,
          of: card,
        },
      ];
    const left = after.filter((one) => !isNew(one) || !isOver(one));
    const news = left.filter(isNew);
    const past = after.find((one) => !left.includes(one));
    if (past && !news.length) return [{ say: isPast(past), of: card }];
    if (!left.length)
      return [{ decided: card, as: 'dismissed' }, { say: `好的，「${plan || before[0]?.title}」不用了。` }];
    const titles = [...new Set(left.map(({ title }) => title))].join('、');
    const entries = plan ? tasksOf(user, left, isWritten) : left;
    const lines = news.length
      ? news.map((one) => `**${dateInWords(one.date)}** ${one.timeStart}–${one.timeEnd}：${one.title}`)
      : before
          .filter((one) => !left.some((same) => isDeepStrictEqual(same, one)))
          .map((one) => `**${dateInWords(one.date)}** ${one.timeStart}：${one.title}，不要了`);
    const say =
      news.length < left.length
        ? `只改了这些，其他安排不变：\n\n${lines
            .slice(0, MOST_SHOWN)
            .map((line) => `- ${line}`)
            .join('\n')}\n\n`
        : inWords(left);
    const end = isWritten ? `日历里已经改好了。${CAN_UNDO}` : '合适的话，按「加入日历」写进去。';
    const next = { card: 'calendar', data: shownAs(entries, plan ? titles : undefined), instead: card };
    return isWritten ? [next, { say: say + end }] : [{ say: say + end }, next];
  }
  return {
    tool: 'plan_study',
    fits: (turn) => /change|add/.test(meantBy(turn)?.does ?? ''),
    reply(turn) {
      const meant = meantBy(turn);
      if (meant?.does !== 'change' && meant?.does !== 'add') return [];
      const noDay = noDayIn(turn.message);
      if (noDay) return [{ say: thereIsNo(noDay) }];
      return meant.cards.flatMap((card) => changed(turn, card, meant.told, meant.does === 'add'));
    },
  };
}
