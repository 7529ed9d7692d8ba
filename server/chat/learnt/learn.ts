/**
 * Learns from the marked messages in `samples/` what learners want and how they say it: `npm run learn` writes
 * `wishes.txt` and `parts.txt`.
 *
 * `[remind]` begins messages that want one thing, `[changes r p]` those that do so after an offer for the calendar (r) or of
 * a plan (p), after a question (a) or where plans are made (s). In a message are marked
 *
 *   {what is spoken of}, also {~where it goes on}   <what it is called now, or isn't meant>
 *   (when it is now, or isn't to be)   [by when it has to be over]   |a time that only tells something beside|
 *
 * Any other time is when it is to be. One that the same message puts right has no mark either, since the later one counts:
 * "七点叫我{起床} 算了七点半".
 */
import { markedIn, type Sample, writeLikely } from '../../learnt/learn';
import { typedWordsOf } from '../../making/study/words';
import { timesIn } from '../calendar/times';
import { AFTER, type After, lookOf, looksOf, piecesOf } from './looks';
import { OF_OFFERS, PARTS, WHOLE } from './read';
import { type Marked, namesKnownIn, samples, unmarked } from './samples';

const MARKS: Record<string, string> = { '{': 'T', '<': 'W', '(': 'N', '[': 'U', '|': 'X' };

/** The role of each piece, a small letter where it goes on. */
export function partsOf(one: Marked): Sample {
  const { marked, after, wish } = one;
  const roleAt: string[] = [];
  let role = '';
  for (const sign of marked.split('')) {
    if (sign === '|' && role) role = '';
    else if (sign in MARKS) role = MARKS[sign] ?? '';
    else if (/[}>)\]]/.test(sign)) role = '';
    else if (sign === '~') role = role.toLowerCase();
    else {
      roleAt.push(role);
      role = role.toLowerCase();
    }
  }
  const pieces = piecesOf(unmarked(marked), namesKnownIn(one));
  const roles = pieces.map(({ from, time }, at) => {
    const role = roleAt[from];
    if (role) return time && /[nux]/.test(role) ? role.toUpperCase() : role;
    if (time) return 'D';
    const last = pieces[at - 1];
    return last && !last.time && !roleAt[last.from] ? 'x' : 'X';
  });
  return { roles, looks: looksOf(pieces, after, wish) };
}

const OFFERED: After[] = ['reminder', 'plan', 'planner', 'asked'];
/** Whatever is said by itself may as well be said after an offer. */
const elsewhere = (one: Marked, place: number): Marked =>
  one.after || [...OF_OFFERS, 'okay'].includes(one.wish)
    ? one
    : { ...one, after: OFFERED[place % OFFERED.length] ?? '' };
export const anywhere = (all: Marked[]) => [...new Set([...all, ...all.map(elsewhere)])];

const TURNS = 2;
/** Most often there is none. */
const PARTICLES = [...'吧哈啊哦了呀吗呗', ...Array<string>(24).fill('')];
/** What stands around a wish and is none. */
const BEFORE = ['你好，', '您好，', '那啥 ', '亲 ', '麻烦你 ', '对了 ', '小助手，', '老师好，'];
const BEHIND = '，谢谢|，谢谢！|，辛苦了| 别忘了|，很重要| 我怕忘|，要出差|，急| 拜托|，有考试'.split('|');
const THING = /\{([^~}]+)\}/g;

/** All times that stand together, and which kinds of them. */
function whensIn(marked: string) {
  const runs: { index: number; end: number; kind: string }[] = [];
  for (const { index, end, clock, day, every } of timesIn(marked)) {
    const last = runs.at(-1);
    const kind = clock === undefined ? (day ? 'day' : every ? 'days' : '') : 'hour';
    if (last?.end === index) Object.assign(last, { end, kind: last.kind + kind });
    else runs.push({ index, end, kind });
  }
  return runs;
}

/** The same messages of other things at other times: what is said around them matters. */
function ofOthers(all: Marked[]): Marked[] {
  const kindOf = ({ wish, after }: Marked, thing: string) =>
    `${after !== 'plan' && /remind|changes|adds|entry/.test(wish)} ${typedWordsOf(thing)[0]?.tag[0]} ${thing.length > 5}`;
  const known = new Map<string, string[]>();
  const note = (kind: string, text: string) => known.set(kind, [...(known.get(kind) ?? []), text]);
  for (const one of all) {
    for (const [, thing = ''] of one.marked.matchAll(THING)) note(kindOf(one, thing), thing);
    for (const { index, end, kind } of whensIn(one.marked)) note(kind, one.marked.slice(index, end));
  }
  let turn = 0;
  const other = (kind: string, text: string) => {
    const alike = known.get(kind) ?? [text];
    turn += 7919;
    return alike[turn % alike.length] ?? text;
  };
  const otherwise = (one: Marked) => {
    const then = whensIn(one.marked).reduceRight(
      (rest, { index, end, kind }) =>
        rest.slice(0, index) + other(kind, rest.slice(index, end)) + rest.slice(end),
      one.marked,
    );
    const told = then
      .replace(THING, (_, thing) => `{${other(kindOf(one, thing), thing)}}`)
      .replace(/\}(?=$|[\s，。])/g, () => `}${PARTICLES[turn % PARTICLES.length]}`);
    if (one.wish !== 'remind' || one.after) return told;
    const some = (all: string[], every: number) => (turn % every ? '' : (all[turn % all.length] ?? ''));
    return some(BEFORE, 5) + told + some(BEHIND, 3);
  };
  return Array.from({ length: TURNS }, () => all)
    .flat()
    .flatMap((one) => (one.marked.includes('{') ? { ...one, marked: otherwise(one) } : []));
}

const LONGEST_OF_SEVERAL = 24;
/** What says first when, and what says first what. */
const ORDERS = [/^[^<(|[{]+\{[^}]+\}$/, /^\{[^}]+\}[^<(|[{]+$/];
/** Several reminders in one message: "明天九点面试 后天三点看牙 周五交表". */
const together = (all: Marked[]): Marked[] =>
  ORDERS.flatMap((order) => {
    const each = all.flatMap(({ wish, after, marked }) =>
      wish === 'remind' && !after && marked.length < LONGEST_OF_SEVERAL && order.test(marked) ? marked : [],
    );
    return each.map((_, place): Marked => {
      const some = Array.from(
        { length: 2 + (place % 3) },
        (_, more) => each[(place + 97 * more) % each.length],
      );
      return { wish: 'remind', after: '', marked: some.join(place % 2 ? ' ' : '，') };
    });
  });

const PAPERS = 'server/making/paper/learnt/samples';
/** So many of their questions are enough. */
const EACH = 10;
/** Whoever pastes a question of a paper wants its answer, whatever was said before. */
const pasted = (): Marked[] =>
  markedIn(PAPERS)
    .flatMap((paper) => paper.match(/(?<=‹Q›)[^‹]{4,}(?:‹O›[^‹]*)*/g) ?? [])
    .filter((_, place) => place % EACH === 0)
    .map((asked, place, { length }) => ({
      wish: 'question',
      after: Object.values(AFTER)[place % Object.keys(AFTER).length] ?? '',
      marked: asked
        .replaceAll('‹O›', '')
        .replace(/\s+/g, place < length / 2 ? ' ' : '\n')
        .trim(),
    }));

export const wishOf = (one: Marked): Sample => ({
  roles: [one.wish.toUpperCase()],
  looks: [lookOf(unmarked(one.marked), one.after, namesKnownIn(one))],
});

if (process.argv[1]?.endsWith('chat/learnt/learn.ts')) {
  const all = samples();
  const others = [...ofOthers(all), ...ofOthers(together(all))];
  const wanted = [...anywhere(all), ...others.filter(({ after }) => after), ...pasted()];
  await writeLikely(wanted.map(wishOf), WHOLE, 5);
  await writeLikely([...all, ...others.map(elsewhere)].map(partsOf), PARTS);
}
