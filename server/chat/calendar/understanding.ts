import { standsIn } from '../../making/answers/known';
import { typedWordsOf } from '../../making/study/words';
import type { After } from '../learnt/looks';
import { type Part, read, SURE, type Told } from '../learnt/read';
import type { ChatCard } from '../records';
import { namesIn } from '../subject';
import type { Turn } from '../turn';
import { QUESTIONS } from './in-words';
import { entriesIn, planIn } from './standing';

/** What a message means for the calendar. */
export type Meant =
  /** Takes or declines what was offered. */
  | { does: 'decide'; cards: ChatCard[]; as: 'confirmed' | 'dismissed' }
  /** Names something new, or changes what was offered or stands there, or wants more like it. */
  | { does: 'remind' | 'plan' | 'change' | 'add'; told: Told; last?: ChatCard }
  /** Wants back how it was, or everything to stay as it is. */
  | { does: 'undo' | 'keep' };

const PLANNERS = ['study_planner', 'schedule_planner'];

/** What the last reply has offered or spoken of. */
const lastOf = ({ isOfProposed, proposed }: Turn) =>
  isOfProposed && proposed?.status !== 'dismissed' ? proposed : undefined;

/** What was begun before and asked back for goes on: "提醒我还书" – "什么时候提醒你？" – "明天". */
function wholeOf({ message, before, talk }: Turn) {
  const replies = talk.flatMap(({ role, content }) => (role === 'assistant' ? content : []));
  const hasAsked = (reply = '') => Object.values(QUESTIONS).some((question) => reply.includes(question));
  const first = replies.findLastIndex((reply) => !hasAsked(reply)) + 1;
  return [...before.slice(first), message].join('，');
}

/** What was called off in this conversation, and may be wanted back. */
const goneIn = ({ done }: Turn) => done.flatMap(({ did }) => did.removed);
/** How a message calls what stands there, or did. */
function namesOf(turn: Turn) {
  const said = turn.message.toLowerCase();
  const all = [...turn.standing.flatMap(entriesIn), ...goneIn(turn)];
  const titles = [...new Set(all.map(({ title, subject = title }) => subject.toLowerCase()))];
  // "去医院" is said of anything that is done there, and "实验室停电" says nothing of "实验".
  const isName = (name: string) =>
    titles.some((title) => title.startsWith(name)) ||
    typedWordsOf(name).some(({ tag }) => /^[nvjil]/.test(tag));
  return namesIn(said, titles.join('\n'), 2).filter((name) => isName(name) && standsIn(said, name));
}

const known = new WeakMap<Turn, Meant | undefined>();
/** What a turn means for the calendar; each skill asks for it. */
export function meantBy(turn: Turn): Meant | undefined {
  if (!known.has(turn)) known.set(turn, turn.files.length ? undefined : meaningOf(turn));
  return known.get(turn);
}

function meaningOf(turn: Turn): Meant | undefined {
  const { message, context, offers, proposed } = turn;
  const last = lastOf(turn);
  const isOffered = last?.status === 'pending';
  const isPlan = !!last && !!planIn(last);
  const names = namesOf(turn);
  const whole = last ? message : wholeOf(turn);
  const usual: After = PLANNERS.includes(context) ? 'planner' : '';
  const after = isPlan ? 'plan' : last ? 'reminder' : whole === message ? usual : 'asked';
  const alone = read(message, after, undefined, names);
  const goesOn = after === 'asked' && /remind|plan|entry|changes|adds|takes/.test(alone.wish);
  if (after === 'asked' && alone.wish === 'declines') return { does: 'keep' };
  const told = goesOn ? read(whole, usual, undefined, names) : alone;

  const { wish, ahead, parts } = told;
  const has = (is: Part['is']) =>
    parts.some((part) => part.is === is && !names.includes(part.text.toLowerCase()));
  const cards = offers.filter(({ status, reply_id }) => status === 'pending' && reply_id === last?.reply_id);
  const taken: Meant = { does: 'decide', cards, as: 'confirmed' };
  const change: Meant = { does: 'change', told, last };
  const isWantedBack = goneIn(turn).some(({ title }) =>
    names.some((name) => title.toLowerCase().includes(name)),
  );
  switch (wish) {
    case 'takes':
      return isOffered ? (parts.length ? change : taken) : undefined;
    case 'declines':
      if (isOffered && !parts.length) return { ...taken, as: 'dismissed' };
      return change;
    case 'remind':
      if (isOffered && !has('thing')) return parts.length ? change : taken;
      return last && !isPlan && !has('thing') && parts.length
        ? { ...change, does: 'add' }
        : { does: 'remind', told, last };
    case 'plan':
      // "初级会计" and "每天晚上一小时" tell more of the plan that was offered.
      if (isPlan && !(has('thing') && has('then'))) return change;
      return after || ahead >= SURE ? { does: 'plan', told } : undefined;
    case 'adds':
      return last || names.length ? { ...change, does: 'add' } : undefined;
    case 'changes':
      if (isWantedBack && !has('then')) return { does: 'undo' };
      return change;
    case 'entry':
      // Whether it is changed or called off is heard as if it had just been spoken of.
      if (after) return change;
      return names.length || ahead >= SURE
        ? {
            ...change,
            told: read(whole, 'reminder', undefined, names),
            last: proposed && offers.includes(proposed) ? proposed : undefined,
          }
        : undefined;
    case 'keeps':
      return { does: isWantedBack ? 'undo' : 'keep' };
    case 'undoes':
      return { does: 'undo' };
  }
}
