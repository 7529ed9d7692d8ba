import { CLEAR, read, SURE, type Wish } from './learnt/read';
import { asksFor, ownWords, type Turn } from './turn';

/** After these, a name alone says what they are to be about: "总结一下" – "刑法总则". */
const NEED_A_NAME: (Wish | undefined)[] = ['sumUp', 'remove', 'find'];
const NAME = /^(?!.*(?:什么|怎|如何|谁|哪|几|多少))[^，。？?！!吗呢吧]{2,20}$/;

/** "我笔记里…", "按我笔记…" ask for what is told there, and not for which notes there are. */
export const IN_NOTES =
  /(?:[按照据]着?|根据)我的?笔记(?=.)|我的?笔记[里上中](?!.{0,2}有?(?:什么|啥|哪些|几|多少))(?=.)/;

/** "妇产科我记了哪些", "化学的笔记里有什么" ask for all that is told there of something. */
export const TOLD_OF =
  /^(?![我你这那])(.{2,12}?)的?(?:我都?记了(?:些?什么|些?啥|哪些)|笔记里?都?[有记]了?(?:些?什么|些?啥))/;

const readIn = (message: string) => read(ownWords(message).trim());
function wishIn(message: string) {
  const told = readIn(message);
  // "法考" alone asks for nothing yet.
  if (told.parts[0]?.text === told.said && /plan$|remind|examDate/.test(told.wish)) return 'begin';
  // "打印排队用的啥" asks nothing of the assistant.
  return told.ahead >= (/abilities|tells/.test(told.wish) ? CLEAR : SURE) ? told.wish : undefined;
}

/** What a turn surely wants, which may only go on with what was wanted before: "那刑法的呢". */
export function wishOf(turn: Pick<Turn, 'message' | 'before'>): Wish | undefined {
  if (TOLD_OF.test(turn.message)) return 'sumUp';
  const wish = wishIn(asksFor(turn).replace(IN_NOTES, ' '));
  const isClear = wish && wish !== 'question' && readIn(turn.message).ahead >= CLEAR;
  const before = isClear ? undefined : wishIn(turn.before.at(-1) ?? '');
  return NEED_A_NAME.includes(before) && NAME.test(turn.message) ? before : wish;
}
