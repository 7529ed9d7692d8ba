import { SUBJECTS } from '../discover/categories';
import { learnt } from '../likeness';
import { featuresOf } from '../support/wording';
import { SAID } from './said';
import { asksFor, ownWords, type Turn } from './turn';

/** What a learner may want of an assistant. */
export type Wish = keyof typeof SAID;

/** What is less sure is taken for none of them. */
const SURE = 0.5;
/** What is longer was pasted, and says at its beginning what for. */
const LONGEST = 300;
const SUBJECT = new RegExp(['[《「“].+?[》」”]', ...SUBJECTS].join('|'), 'gi');
const NUMBERS = /\d+|[一二两三四五六七八九十半]+(?=个?[天周月年点分小星])/g;
/** "两周学完刑法" wants the same as "三周学完民法". */
const featuresIn = (message: string) => featuresOf(message.replace(SUBJECT, '某科').replace(NUMBERS, '几'));

/** These are said with nothing else: "头发掉得厉害" thanks nobody. */
const PLEASANTRIES: Wish[] = ['greet', 'thanks', 'okay', 'bye'];
const HEARD = new Set(PLEASANTRIES.flatMap((wish) => [...SAID[wish]]));
const isPleasantry = (message: string) =>
  [...message.toLowerCase()].every((letter) => HEARD.has(letter) || /[^\p{L}\p{N}]/u.test(letter));

let judge: ReturnType<typeof learnt> | undefined;

function wishIn(message: string) {
  judge ??= learnt(
    new Map(Object.entries(SAID).map(([wish, said]) => [wish, said.trim().split(/\s+/)])),
    featuresIn,
  );
  const [first] = judge(ownWords(message).slice(0, LONGEST));
  const wish = first && first.surety >= SURE ? (first.sort as Wish) : undefined;
  return wish && PLEASANTRIES.includes(wish) && !isPleasantry(message) ? undefined : wish;
}

/** After these, a name alone says what they are to be about: "总结一下" – "刑法总则". */
const NEED_A_NAME: (Wish | undefined)[] = ['sumUp', 'remove', 'find'];
const NAME = /^(?!.*(?:什么|怎|如何|谁|哪|几|多少))[^，。？?！!吗呢吧]{2,20}$/;

/** "我笔记里…", "按我笔记…" ask for what is told there, and not for which notes there are. */
export const IN_NOTES =
  /(?:[按照据]着?|根据)我的?笔记(?=.)|我的?笔记[里上中](?!.{0,2}有?(?:什么|啥|哪些|几|多少))(?=.)/;
/** What a turn surely wants, which may only go on with what was wanted before: "那刑法的呢". */
export function wishOf(turn: Pick<Turn, 'message' | 'before'>): Wish | undefined {
  const wish = wishIn(asksFor(turn).replace(IN_NOTES, ' '));
  const before = wish && wish !== 'question' ? undefined : wishIn(turn.before.at(-1) ?? '');
  return NEED_A_NAME.includes(before) && NAME.test(turn.message) ? before : wish;
}
