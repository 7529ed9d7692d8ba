import { likeliestIn, type Roles, rolesIn } from '../../learnt/roles';
import { EVENING, type Time } from '../calendar/times';
import { type After, lookOf, looksOf, type Piece, piecesOf, ROLES } from './looks';

/** What a learner may want of an assistant. */
const WISHES = [
  // Something at its time, or a plan, and what is said of such an offer
  'remind',
  'plan',
  'takes',
  'declines',
  'changes',
  'adds',
  // Back to how it was before the last change
  'undoes',
  // That something stays as it is: "瑜伽别取消", "时间照旧"
  'keeps',
  // Something that stands in the calendar already
  'entry',
  // Nothing: tells what is, was or will be
  'tells',
  // Was answered beside the point
  'rejects',
  'greet',
  'thanks',
  'bye',
  'okay',
  // Has passed, or done well
  'glad',
  // Is tired, or afraid of the exam
  'down',
  // Asks what the assistant can do
  'abilities',
  // Has a question of a quiz that they want explained
  'explain',
  'sumUp',
  // Of their material: to take it away, or to find what tells of something
  'remove',
  'document',
  // A photo for documents, or a scan
  'picture',
  // Questions, cards, a map or slides, made from a text
  'create',
  'examDate',
  // What the calendar has on some day, and what to learn now
  'planned',
  'todo',
  // What they have said before
  'said',
  // What they have, how far they are and what they have done
  'own',
  // Public material
  'find',
  // Has an exam or a subject before them
  'begin',
  // How one learns well
  'advice',
  // Of what they learn
  'question',
  // How something is done in the app, or that it be done
  'app',
  // What no assistant for learners does
  'other',
] as const;
export type Wish = (typeof WISHES)[number];
/** These are only said to something that was just spoken of, and mean something else without that. */
export const OF_OFFERS: Wish[] = ['takes', 'declines', 'changes', 'adds', 'keeps'];

const isSpokenOf = (after: After) => after === 'reminder' || after === 'plan';

export const WHOLE: Roles = {
  roles: WISHES.map((wish) => wish.toUpperCase()),
  within: [],
  file: 'server/chat/learnt/wishes.txt',
};
// "把作业明天交给老师" goes on after its time.
export const PARTS: Roles = { roles: ROLES, within: ['Dt'], file: 'server/chat/learnt/parts.txt' };

/** What is spoken of, what it is called now, when it is to be, when it is now or isn't to be, and until when. */
export type Part = {
  is: 'thing' | 'wrong' | 'then' | 'never' | 'until';
  text: string;
  index: number;
  end: number;
  time?: Time;
  /** Belongs to the words before: "把作业明天交给老师". */
  goesOn: boolean;
};
export type Told = {
  said: string;
  wish: Wish;
  /** How far that is ahead of whatever else it may want. */
  ahead: number;
  parts: Part[];
  /** How it calls what stands in the calendar. */
  names: string[];
};
/** Between these it hardly matters: whether something is changed or called off shows in what else is said. */
const ALIKE: Wish[][] = [
  ['changes', 'declines', 'entry', 'undoes'],
  ['remind', 'plan'],
];
/** What is less far ahead is wrong as often as right. */
export const SURE = 5;
/** Hardly ever wrong. */
export const CLEAR = 40;

const IS: Record<string, Part['is']> = { T: 'thing', W: 'wrong', D: 'then', N: 'never', U: 'until' };
/** "明天 哦不是 后天", "周六上午，算了还是周日吧" */
const RIGHTS =
  /(?:[哦噢啊呃哎诶唉][\s，,]*不[是对]?|[说记搞弄]错了?|不对|算了)[\s，,。…]*(?:还是|[是应该考学]*)$/;
const OF_EXAM =
  /^[\s，,]*(?:(?:就|要|是|开始)?(?:要|我)?(?:[高中自成会统法国省公联软护]?|学(?=考(?!研)))考(?![前完虑勤核])|有个?[^，。]{0,8}考试)/;
/** "生物会考 6月20号" */
const EXAM_ON = /考试? ?$/;
/** "1月5号到9号期末考", "期末考试时间是1月5号到9号" */
const DAYS_OF_EXAM = /^[^，。\d]{0,4}考(?![前完虑勤核])/;
const EXAM_FROM = /考试?(?:时间|日期)?[是在为：:]? ?$/;
const LEADS_TO = /^\s*[到至~～—-]+\s*$/;
const BEGINS = /^ ?(?:再|就)?(?:开始(?!考)|起)/;
const SINCE = /^[之以]?后/;
const [HOME, AT_EASE] = [17 * 60, 19 * 60];
const MOST_KNOWN = 200;
/** What is longer was pasted, and says at its beginning what for. */
const LONGEST = 100;
const LONGEST_BEGINNING = 300;
/** So much more speaks for a name where there has to be one. */
const FAVOURED = 18;
const known = new Map<string, Pick<Told, 'wish' | 'ahead'> & { roles: string[] }>();

function recognised(said: string, after: After, pieces: Piece[], names: string[], of?: Wish) {
  const name = `${after} ${of} ${names}\n${said}`;
  const before = known.get(name);
  if (before) return before;
  const likeliest = likeliestIn(lookOf(said.slice(0, LONGEST_BEGINNING), after, names), WHOLE)
    .map(({ role, worth }) => ({ wish: WISHES[WHOLE.roles.indexOf(role)] ?? 'tells', worth }))
    .filter(({ wish }) => after || !OF_OFFERS.includes(wish));
  const [top] = likeliest;
  // What was just spoken of is no more looked for, but changed or called off.
  const isEntry = top?.wish === 'entry' && isSpokenOf(after);
  const first = isEntry ? likeliest.find(({ wish }) => OF_OFFERS.includes(wish)) : top;
  const { wish } = first ?? { wish: 'tells' };
  const rival = likeliest.find(
    (one) => one.wish !== wish && !ALIKE.some((some) => some.includes(wish) && some.includes(one.wish)),
  );
  const looks = looksOf(pieces, after, of ?? wish);
  const seen = rolesIn(looks, PARTS);
  // Whoever wants a reminder, or a document, or was asked for its name, mostly says of what.
  const isOfThing = /^(?:remind|document)$/.test(wish) || (after === 'asked' && wish === 'changes');
  const isNamed = seen.some((role) => /[TW]/i.test(role));
  const roles = isOfThing && !isNamed ? rolesIn(looks, PARTS, { T: FAVOURED, t: FAVOURED }) : seen;
  // "周一和周五没空" speaks of both, and so does "下周一到下周五".
  for (const [at, { time }] of pieces.entries()) {
    const between = time && pieces[at - 2]?.time ? (pieces[at - 1]?.text ?? '') : '';
    const both = [roles[at - 2], roles[at]];
    if (/[和跟与及、]/.test(between) && both.includes('N')) roles[at - 2] = roles[at] = 'N';
    if (/[到至]/.test(between) && /^N[DU]$/.test(both.join(''))) roles[at - 2] = 'D';
  }
  const found = { wish, ahead: (first?.worth ?? 0) - (rival?.worth ?? 0), roles };
  if (known.size >= MOST_KNOWN) known.clear();
  known.set(name, found);
  return found;
}

/** What a message wants and speaks of, or would speak of if it wanted something else. `names`: how it calls what stands there. */
export function read(said: string, after: After = '', of?: Wish, names: string[] = []): Told {
  const pieces = said.length > LONGEST ? [] : piecesOf(said, names);
  const { roles, ...wanted } = recognised(said, after, pieces, names, of);
  const parts: Part[] = [];
  for (const [at, { text, from: index, time }] of pieces.entries()) {
    const role = roles[at] ?? '';
    const is = IS[role.toUpperCase()];
    const last = parts.at(-1);
    const before = parts.findLast((part) => part.is === is);
    const goesOn = role !== role.toUpperCase() && !/[，,。；;]/.test(said.slice(before?.end, index));
    const end = index + text.length;
    if (is && last?.is === is && last.end === index && goesOn && !time)
      Object.assign(last, { text: last.text + text, end });
    else if (is) parts.push({ is, text, index, end, time: /[DNU]/i.test(role) ? time : undefined, goesOn });
  }
  // "4月24号考护士资格，每周一三五学": nobody learns for an exam that is over.
  const isOften = wanted.wish === 'plan' || after === 'plan' || parts.some(({ time }) => !!time?.every);
  for (const part of isOften ? parts : []) {
    const isOfExam = OF_EXAM.test(said.slice(part.end)) || EXAM_ON.test(said.slice(0, part.index));
    if (part.is === 'then' && part.time?.day && isOfExam && !BEGINS.test(said.slice(part.end)))
      part.is = 'until';
    // "晚上六点以后有空": nobody learns as soon as they are home.
    const { clock = 0 } = part.time ?? {};
    const isEarly = clock >= HOME && clock < AT_EASE && SINCE.test(said.slice(part.end));
    if (isEarly) part.time = { ...part.time, clock: EVENING } as Time;
  }
  // An exam of several days begins on the first, and then nobody learns for it any more.
  const isLastDay = ({ is, time, index, end }: Part, place: number) => {
    const first = parts[place - 1];
    if (!isOften || is !== 'until' || !time?.day || !first?.time?.day) return false;
    const before = said.slice(0, first.index);
    const isOfExam = (DAYS_OF_EXAM.test(said.slice(end)) && !/从\s*$/.test(before)) || EXAM_FROM.test(before);
    if (!isOfExam || !LEADS_TO.test(said.slice(first.end, index))) return false;
    first.is = 'until';
    return true;
  };
  const whole = parts.filter((part, place) => !isLastDay(part, place));
  const isPutRight = ({ is, time, end }: Part) =>
    parts.some(
      (next) =>
        next.is === is &&
        !!next.time?.day === !!time?.day &&
        RIGHTS.test(said.slice(end, Math.max(end, next.index))),
    );
  return {
    said,
    ...wanted,
    parts: whole.filter((part) => !isPutRight(part)),
    names,
  };
}
