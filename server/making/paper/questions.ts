import { countsOf } from '@/lib/counts';
import { grouped } from '@/lib/grouped';
import { isJudgement, ONLY_LETTERS } from './answers';
import type { Asked } from './asked';
import { asksToLook, figureSigns, giveFigures, withoutFigures } from './figures';
import { isChosen, type Read, withGaps } from './gaps';
import { answersIn } from './key';
import type { Part } from './learnt/parts';
import { isList } from './lists';
import { countedOn, gapsIn, KIND, labelsIn, type Mark, markOf, told, wordsOf } from './marks';
import { optionsOf, shareOptions } from './options';

/** "（6～8题共用备选答案）", "据此完成1～2题" */
const SHARED_UNTIL = /\d\D{0,2}[-~～–—至到、和]\D{0,3}(\d{1,3})\D?(?:小?题|[)）】\]])/;
/** What says only what there is: "（6～8题共用备选答案）", "读下图，回答1～2题。", "第1～4题为单选。" */
const INTRODUCES =
  /[(（【[][^()（）【】[\]]*共用[^()（）【】[\]]*[)）】\]]|[^。！？!?\n]{0,60}(?:(?:回答|完成)[^。\n]{0,12}|\d\s*)题[^。\n]*(?:[。：:]|$)/gm;
const LONGEST_TO_LOOK = 200;
const ASKS = /[?？]|_{2,}|[(（]\s*[)）]/;

/** "【单选题】", "（多选，3分）", "（本题2分）", "[判断]", and "单选题" over what is asked */
const ASIDE = new RegExp(
  String.raw`\s*[【[(（][^()（）【】[\]，。]{0,6}(?:${KIND}|型题|\d\s*分)[^()（）【】[\]。]{0,10}[)）】\]]\s*\*?`,
  'g',
);
const OF_KIND = new RegExp(`^${KIND}题?\\s*(?:\\d+\\s*分)?\\s*[:：\\n]\\s*`);
const AMOUNT = /^\d+[个年月日天次分元米克周岁]/;
const HEAD = /^\s*[\p{L}\s]{1,10}[:：/=＝>＞|｜]\s*/u;

/** "更正：第4题应为B", "（学生作答，未批改）" */
const CORRECTS = /更正|勘误|订正|题应[为是]|题.{0,4}(?:有误|存疑|争议)/;
const UNCHECKED = /[未没]有?(?:批改|核对|对过?答案)/;
/** Whose answers they are is asked elsewhere. */
const LAST_TIMES = /上一?[期次回周].{0,4}答案/;
function isDoubted({ number }: Asked, lines: string[]) {
  const own = new RegExp(`(?<!\\d)${number}\\s*题`);
  return lines.some((line) => UNCHECKED.test(line) || (CORRECTS.test(line) && own.test(line)));
}

/** Headings of one rank begin alike: "## ", "第二章", "案例一"; one takes the place of the last, and of all below that. */
function titlesBelow(titles: string[], title: string) {
  const rankOf = (one: string) => {
    const [word = ''] = /^\p{Script=Han}{1,2}(?=[一二三四五六七八九十\d])/u.exec(wordsOf(one)) ?? [];
    return /^\s*#*/.exec(one)?.[0].trim() + word;
  };
  const at = titles.findIndex((one) => rankOf(one) === rankOf(title));
  return [...titles.slice(0, at < 0 ? undefined : at), title];
}

/** A text, or options, that questions share, how it is counted, and the last of them where that is told. */
type Shared = Pick<Asked, 'text' | 'isPictured'> & { options: string[]; mark?: Mark; until: number };
const nothing = (): Shared => ({ text: '', options: [], isPictured: false, until: Number.POSITIVE_INFINITY });

/** The questions of a paper, each with all that tells its answer. */
export function questionsIn(found: Part[]): Asked[] {
  const parts = withGaps(found);
  const asked: Asked[] = [];
  const keys: { lines: Part[]; from: number; to: number }[] = [];
  const printed = new Map<Asked, string[]>();
  const ticked = new Map<Asked, number[]>();
  /** Words that nothing calls an answer, and whether they stand below their question. */
  const said = new Map<Asked, { words: string[]; isBelow: boolean }>();
  /** What goes on: a key, the headings, and a question, but none below a heading or a text. */
  let key: (typeof keys)[number] | undefined;
  let titles: string[] = [];
  let above: string[] = [];
  let shared = nothing();
  let one: Asked | undefined;
  /** "（ A ）" in front of the next question */
  let ahead: string[] = [];
  let isCounted = true;
  let firstOpen = 0;

  const ask = (number: number, stem = '', of?: number) => {
    const { text, isPictured } = shared;
    const nothingYet = { options: [], answers: [], explanations: [], figures: [], explained: [] };
    one = { titles, above, number, stem, of, text, isPictured, ...nothingYet };
    printed.set(one, shared.options);
    asked.push(one);
    return one;
  };
  /** The gaps of a text are questions where nothing else asks about it. */
  const leave = () => {
    if (!one) for (const number of gapsIn(shared.text)) ask(number);
    [shared, one] = [nothing(), undefined];
  };
  // "背面：", "答/ ": what most answers begin with only says that they are some.
  const heads = parts.flatMap(({ role, text }) => (role === 'A' ? (HEAD.exec(text)?.[0] ?? '') : []));
  const isUsualHead = (head: string) => heads.filter((one) => one === head).length > heads.length / 2;
  const usualHead = heads.length > 2 ? heads.find((head) => head && isUsualHead(head)) : '';
  const nextOf = (at: number, without: RegExp) => parts.slice(at + 1).find(({ role }) => !without.test(role));

  const read: Record<string, (part: Read, at: number) => void> = {
    H({ text }, at) {
      leave();
      titles = titlesBelow(titles, withoutFigures(text));
      // Beside the title of a paper stands a logo.
      above = at ? figureSigns(text) : [];
    },
    T(part, at) {
      // What stands over options that are answered at once asks.
      const isAnswered = /[AER]/.test(nextOf(at, /[OX]/)?.role ?? '');
      if (parts[at + 1]?.role === 'O' && isAnswered) return read.Q?.(part, at);
      const words = wordsOf(part.text);
      if (one) leave();
      shared.until = Number(SHARED_UNTIL.exec(words)?.[1] ?? shared.until);
      shared.mark ??= markOf(words);
      shared.text = [shared.text, words.replace(INTRODUCES, '')].join('\n').trim();
      // A longer text speaks of more than what stands beside it.
      shared.isPictured ||= words.length < LONGEST_TO_LOOK && asksToLook(words);
    },
    Q(part, at) {
      const words = wordsOf(part.text).replace(ASIDE, ' ').trim();
      // "【B1型题】" asks nothing.
      if (!words) return read.H?.(part, at);
      if (!/[\p{L}\p{N}]/u.test(words)) return void ahead.push(...part.within);
      const last = asked.at(-1);
      const mark = markOf(words) ?? (AMOUNT.test(words) ? undefined : countedOn(words, last?.number ?? 0));
      const next = nextOf(at, /[HX]/);
      const point = next?.role === 'Q' ? markOf(wordsOf(next.text)) : undefined;
      // "4. 小王买了一只狗。" over "（1）多大？", "员工表：" over "1. …", and "端口号是（5）" over "（5）" with its options
      const isText = mark ? mark.shape === '1' && point?.shape === '(1' : parts[at + 1] === next;
      const isOver = point?.number === 1 ? !ASKS.test(words) : !mark && point?.text.trim() === '';
      if (isText && isOver) return read.T?.(part, at);
      // What nothing counts has no number where the next question has it.
      if (last && !isCounted && last.number === mark?.number) last.number = 0;
      isCounted = !!mark?.number;
      const number = mark?.number || (last?.number ?? 0) + 1;
      // What is counted as a text is has no part in it.
      if (number > shared.until || (mark && mark.shape === shared.mark?.shape)) shared = nothing();
      const isPoint = shared.mark?.shape === '1' && /^[(①]/.test(mark?.shape ?? '');
      const stem = (mark?.text ?? words).replace(OF_KIND, '');
      const within = part.within.length ? [part.within.join('；')] : [];
      ask(number, stem, isPoint ? shared.mark?.number : undefined).answers.push(...ahead, ...within);
      ahead = [];
    },
    O(part, at) {
      if (one && printed.get(one) === shared.options) {
        const [next, behind] = parts.slice(at).filter(({ role }) => role !== 'O');
        const areForNext = shared.options.length > 0 && next?.role === 'Q' && behind?.role === 'Q';
        // Where questions share their options, the next ones are for those to come; whoever has its own shares none.
        if (areForNext) [shared, one] = [nothing(), undefined];
        else {
          shared.options = [];
          printed.set(one, []);
        }
      }
      const options = (one && printed.get(one)) ?? shared.options;
      options.push(part.text);
      // In "A. 5人 **B. 6人**" only the second is bold.
      if (/^[\s>*-]*√|[^\s;；]\*\*/.test(part.text)) read.R?.(part, at);
    },
    R({ text }) {
      const options = one && printed.get(one);
      if (one && options?.length) ticked.set(one, [...(ticked.get(one) ?? []), options.length - 1]);
      else one?.answers.push(text);
    },
    A(part, at) {
      const answer = told(usualHead ? part.text.replace(usualHead, '答案：') : part.text);
      const isMine = isChosen(part) && answer === told(part.text) && !/回答正确/.test(part.text);
      if (!answer || isMine) return;
      const open = asked.slice(firstOpen);
      firstOpen = asked.length;
      // "BAD" below three questions, "（1）…（2）…" below two, but "1.5；1" fills the gaps that it stands below.
      const hasGaps = /_{2}[^_]+_{2}/.test(one?.stem ?? '');
      if (open.length > 1 && (markOf(answer) || (isList(answer) && !hasGaps))) {
        const each = answersIn([{ ...part, role: 'K' }], open);
        for (const [own, answers] of each.size === open.length ? each : []) own.answers.push(...answers);
        if (each.size === open.length) return;
      }
      if (!one) return;
      const isNamed =
        labelsIn(wordsOf(part.text)).length > 0 || ONLY_LETTERS.test(answer) || isJudgement(answer);
      const { words, isBelow } = said.get(one) ?? { words: [], isBelow: part.isFirst };
      const isMore = parts[at - 1]?.role === 'A';
      if (isNamed) one.answers.push(answer);
      else said.set(one, { isBelow, words: isMore ? [[...words, answer].join('\n')] : [...words, answer] });
    },
    E({ text }) {
      one?.explanations.push(told(text));
    },
  };

  for (const [at, part] of parts.entries()) {
    // A heading belongs to what stands below it.
    const begun = part.role === 'H' ? nextOf(at, /[HX]/)?.role : part.role;
    if (begun === 'K' && !key) {
      leave();
      key = { lines: [], from: keys.at(-1)?.to ?? 0, to: asked.length };
      if (!LAST_TIMES.test((part.role === 'H' ? part : parts[at - 1])?.text ?? '')) keys.push(key);
    } else if (/[QTO]/.test(begun ?? '')) key = undefined;
    if (key && part.role !== 'X') key.lines.push(part);
    else if (!key) read[part.role]?.(part, at);
  }
  leave();

  // Where the first answer stands above all questions, and none below the last, it isn't sure which is whose.
  const isAbove = parts.find(({ role }) => /[AQ]/.test(role))?.role === 'A';
  const last = asked.at(-1);
  if (isAbove && last && !last.answers.length && !said.has(last)) for (const one of asked) one.answers = [];
  let keyed = 0;
  for (const { lines, from, to } of keys) {
    // A key in front answers all that comes behind it.
    const own = asked.slice(from, to);
    const answered = answersIn(lines, own.length ? own : asked);
    for (const [one, answers] of answered) one.answers.push(...answers);
    keyed += answered.size;
  }
  for (const own of grouped(asked, ({ titles }) => titles.join()).values()) shareOptions(own, printed);
  for (const [one, texts] of printed) {
    one.options = optionsOf(texts);
    const letters = new Set((ticked.get(one) ?? []).map((at) => one.options[at]?.label));
    // Where all are bold, none is meant.
    if (letters.size && letters.size < texts.length) one.answers.push([...letters].join(''));
  }
  // Words that nothing names answer only where half of what is open is answered so, and no key does, …
  const open = asked.filter(({ answers }) => !answers.length);
  const isUsual = 4 * keyed <= asked.length && 2 * open.filter((one) => said.has(one)).length >= open.length;
  // … and where others below that heading have theirs in the same place.
  for (const one of open) {
    const { words = [], isBelow } = said.get(one) ?? {};
    const others = open.filter((other) => other.titles === one.titles && said.has(other));
    const alike = others.filter((other) => said.get(other)?.isBelow === isBelow);
    if (isUsual && 3 * alike.length > others.length) one.answers = words;
  }
  const lines = found.flatMap(({ text }) => text.split('\n'));
  // "点开答案" stands at each question, and answers none.
  const often = countsOf(lines.map((line) => line.trim()));
  const isLabel = (answer: string) =>
    (often.get(answer) ?? 0) > 2 &&
    !ONLY_LETTERS.test(answer) &&
    !isJudgement(answer) &&
    /\p{L}{3}/u.test(answer);
  for (const one of asked) if (isDoubted(one, lines) || one.answers.every(isLabel)) one.answers = [];
  giveFigures(asked);
  return asked;
}
