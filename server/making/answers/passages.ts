import { sum } from '@/lib/sum';
import { clip } from '@/lib/text';
import { answeredIn, isDenial, toldBy } from '../paper/taught';
import { ANSWER, ASKED, ASKS, withAnswer } from '../study/asks';
import { saysAlike } from '../study/borders';
import { allOf, headingsOver, type Line, OF_NOTES } from '../study/lines';
import { isMistake } from '../study/notes';
import { titleOf } from '../study/parts';
import { rowsWhole } from '../study/rows';
import { sentencesOf } from '../study/sentences';
import { withoutSpeakers } from '../study/spoken';
import { isWhole } from '../study/statements';
import { withoutAsides } from '../study/told';
import type { Asked, Known } from './known';
import { COUNTS, ledLines } from './leads';
import { lettersIn } from './question';

/** Something that a learner's texts say, with all that tells what it is said of. */
export type Passage = {
  title: string;
  /** What it says itself, and as it is shown, with what it stands under. */
  said: string;
  text: string;
  /**
   * Where it tells what it is about, the surest first: its own words, the headings above it, its document and the
   * folder of that. In small letters; what is one for many passages is made so once.
   */
  places: string[];
  /** What it says something of, in letters alone: the front of a card or the name before a colon, and its heading. */
  names: string[];
  /** It is a heading with all that stands below. */
  isList: boolean;
  /** It only answers a question of its own, as one in a paper or on a card. */
  isAnswer?: boolean;
  /** It says only what is wrong, as a statement that isn't true does in a paper. */
  isDenial?: boolean;
  /** It only says what is still to be learnt. */
  isToDo?: boolean;
  /** The learner wrote or chose the text themselves. */
  isOwn: boolean;
};

/** Texts are read once for all that is asked of them. */
const MOST_KEPT = 2_000_000;
const kept = new Map<string, Passage[]>();

export function passagesOf({ title, text, within = '', asked, isOwn = false }: Known): Passage[] {
  const far = `${title} ${within}`.toLowerCase();
  if (asked) return passagesBy(asked, title, far);
  const key = `${isOwn}${far}\n${text}`;
  const paper = kept.has(key) ? [] : answeredIn(text);
  const passages =
    kept.get(key) ??
    (paper.length ? passagesBy(paper, title, far) : passagesIn(text, title, far)).map((one) => ({
      ...one,
      isOwn,
    }));
  kept.delete(key);
  kept.set(key, passages);
  let size = 0;
  for (const one of [...kept.keys()].reverse()) {
    size += one.length;
    if (size > MOST_KEPT) kept.delete(one);
  }
  return passages;
}

const passagesBy = (asked: Asked[], title: string, far: string) =>
  asked.flatMap((one): Passage[] => {
    const text = toldBy(one);
    const places = [`${one.question}\n${text}`.toLowerCase(), '', far];
    return text
      ? [
          {
            title,
            said: text,
            text,
            places,
            names: [lettersIn(one.question)],
            isAnswer: true,
            isDenial: isDenial(one),
            isList: false,
            isOwn: false,
          },
        ]
      : [];
  });

const [LONGEST_LINE, LONGEST_NAME, LONGEST_HEADING] = [120, 20, 40];
/** Of a list so much is looked at, and shown; of each in it at least this. */
const [LONGEST_READ, LONGEST_LIST, LEAST_SHOWN] = [1000, 300, 12];
/** "2.24 L 氧气的物质的量是____ mol" only asks. */
const BLANK = /[_＿]{2,}/;
/** "教唆犯：…。…" tells of one thing. */
const LABELLED = /^[^，。]{1,20}：/;
/** "Fe3+检验 KSCN→变红   Fe2+检验：…": what stands apart in a line tells of something else, unless it says nothing alone. */
function apartIn(said: string) {
  const parts = said.split(/\s{2,}/);
  return parts.every((part) => /\S[\s：:→=]\S/.test(part)) ? parts : [said];
}
/** "还没背：尿浓缩机制，周末补", "问一下老李 罐车的检验几年": its writer is still to learn it, or to find it out. */
const UNLEARNT = /todo|(?:还没|没来得及|有待|待)(?:[背抄看学听记补]|整理)/i;
const TO_ASK = /^(?:\p{Script=Han}{2})?[再去要]?问(?:一?下|[问老同]|学[姐长])/u;
const isToDo = ({ text }: Line) =>
  UNLEARNT.test(withoutAsides(text)) || (TO_ASK.test(text) && (ASKS.test(text) || /[?？]$/.test(text)));
const DATE_OR_ARTICLE = /\d\.\d|条/;

/** "1842.8 《南京条约》" */
const DATED = /^\d{3,4}[\d.年月日—~-]*\s*(?=\S*\p{Script=Han})/u;
const nameIn = (said: string) =>
  said
    .replace(DATED, '')
    .slice(0, LONGEST_HEADING)
    .split(/[：:=→]|\s|是|指/)[0] ?? '';

function passagesIn(text: string, title: string, far: string): Passage[] {
  const written = withoutSpeakers(text);
  // Who speaks next tells nothing of what was said last, unless that asked for it.
  const isChat = written.length < text.length;
  // What they doubt is told with their doubt: "前囟1~1.5岁闭合（书上说2岁??）".
  const lines = allOf(ledLines(rowsWhole(written))).filter(
    (line) => !isMistake(line) && !BLANK.test(line.text),
  );
  return lines.flatMap((line) => {
    const over = headingsOver(line).filter(({ text }) => !isChat || ASKS.test(text));
    const head = over.findLast(({ text, isTitle }) => !isTitle && !/[。！]$/.test(text))?.text ?? '';
    const above = over
      .map(({ text }) => text)
      .join('\n')
      .toLowerCase();
    // "29.12 古田会议" has a date where others have a number, and an article is asked for by its own.
    const whole = DATE_OR_ARTICLE.test(line.number) ? titleOf(line) : line.text;
    // A document says much that is by the way.
    // What else stands below a list is no part of it.
    const isOfItems = (line.isTitle && OF_NOTES.test(line.text)) || !!line.below[0]?.isItem;
    const below = line.below.filter(({ isItem }) => isItem || !isOfItems);
    const told = (said: string, lead = '', shown = said, before = ''): Passage => ({
      title,
      said,
      text:
        head && head.length < LONGEST_HEADING && !said.includes(head)
          ? withAnswer(head.replace(ASKED, ''), shown)
          : shown,
      places: [(lead || said).toLowerCase(), `${above}\n${before.toLowerCase()}`, far],
      names: [nameIn(said), head].map(lettersIn),
      isList: !!lead,
      isToDo: isToDo(line),
      isOwn: false,
    });
    const words = whole.replace(ANSWER, '');
    const parts = LABELLED.test(words) && words.length < LONGEST_LINE ? [words] : joined(sentencesOf(words));
    const clauses = parts.flatMap((shown) => apartIn(shown).map((said) => ({ said, shown })));
    const first = clauses[0]?.said;
    const heads =
      line.isTitle || (line.below.length > 0 && (whole.length < LONGEST_NAME || /[：:？?]$/.test(whole)));
    return [
      ...(below.length > 1 || below[0]?.below.length
        ? [told(listOf(whole, below, LONGEST_READ), whole, listOf(whole, below, LONGEST_LIST))]
        : []),
      ...(clauses.length > 1 && words.length < LONGEST_LIST ? [told(words, first)] : []),
      // "记忆分三种。" says nothing without them.
      ...(heads ? [] : clauses.slice(Number(clauses.length > 1 && COUNTS.test(first ?? '')))).map(
        ({ said, shown }) => told(said, '', shown, said === first || saysAlike(said, first) ? '' : first),
      ),
    ];
  });
}

/** Sentences, each with those after it that say nothing alone. */
function joined(sentences: string[]) {
  const all: string[] = [];
  for (const one of sentences) {
    const last = all.at(-1);
    const goesOn = last && !isWhole(one) && last.length + one.length < LONGEST_LINE;
    all.push(goesOn ? `${all.pop()}${one}` : one);
  }
  return all;
}

const inOne = (line: Line) =>
  allOf([line])
    .map(({ text }) => text)
    .join('；');
/** "缓刑：适用于同时符合两个条件的人：（1）有悔罪表现（2）没有再犯罪的危险" */
function listOf(head: string, below: Line[], room: number): string {
  const name = withAnswer(head.replace(ASKED, '').replace(/[：:。]$/, ''), '');
  const [only, ...others] = below;
  if (only && !others.length)
    return name + (only.below.length ? listOf(only.text, only.below, room) : only.text.replace(ANSWER, ''));
  const told = below.map((line) => inOne(line).replace(name, ''));
  // Each of them is told, however long they are.
  const most =
    sum(told.map(({ length }) => length)) > room ? Math.max(LEAST_SHOWN, room / told.length) : room;
  return (
    name + clip(told.map((text, place) => `（${place + 1}）${clip(text, most, '…')}`).join(''), room, '…')
  );
}
