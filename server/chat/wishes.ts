import { CLEAR, read, SURE, type Told, type Wish } from './learnt/read';
import { asksFor, ownWords, type Turn } from './turn';

/** After these, a name alone says what they are to be about: "总结一下" – "刑法总则". */
const NEED_A_NAME: (Wish | undefined)[] = ['sumUp', 'remove', 'find'];
const NAME = /^(?!.*(?:什么|怎|如何|谁|哪|几|多少))[^，。？?！!吗呢吧]{2,20}$/;

/** "我笔记里…", "按我笔记…" ask for what is told there, and not for which notes there are. */
export const IN_NOTES =
  /(?:[按照据]着?|根据)我的?笔记(?=.)|我的?笔记[里上中](?!.{0,2}有?(?:什么|啥|哪些|几|多少))(?=.)/;

/** So little speaks against a question, where their own texts tell of what it names. */
const HARDLY = 60;
/** What speaks of no subject. */
const OF_NONE: Wish[] = ['remind', 'entry', 'tells', 'own', 'todo', 'abilities', 'app', 'other'];
/** "我的锂电池平时要充到多少" asks of what one learns, whatever else it looks like. */
export const asksOfOwn = ({ wish, aheadOfQuestion }: Told, isOfOwnTexts = () => false) =>
  aheadOfQuestion < HARDLY && OF_NONE.includes(wish) && isOfOwnTexts();

const readIn = (message: string) => read(ownWords(message).trim());
function wishIn(message: string, isOfOwnTexts?: () => boolean) {
  const told = readIn(message);
  if (asksOfOwn(told, isOfOwnTexts)) return 'question';
  // "打印排队用的啥" asks nothing of the assistant.
  return told.ahead >= (/abilities|tells/.test(told.wish) ? CLEAR : SURE) ? told.wish : undefined;
}

/** What a turn surely wants, which may only go on with what was wanted before: "那刑法的呢". */
export function wishOf(turn: Pick<Turn, 'message' | 'before'> & Partial<Turn>): Wish | undefined {
  const wish = wishIn(asksFor(turn).replace(IN_NOTES, ' '), turn.isOfOwnTexts);
  const isClear = wish && wish !== 'question' && readIn(turn.message).ahead >= CLEAR;
  const before = isClear ? undefined : wishIn(turn.before.at(-1) ?? '');
  return NEED_A_NAME.includes(before) && NAME.test(turn.message) ? before : wish;
}
