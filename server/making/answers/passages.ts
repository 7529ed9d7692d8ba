import { grouped } from '@/lib/grouped';
import { paperIn } from '../paper/paper';
import { ASKS } from '../study/asks';
import { allOf, headingsOver, type Line, linesOf } from '../study/lines';
import { pairsIn } from '../study/pairs';
import { titleOf } from '../study/parts';
import { rowsSaid } from '../study/rows';
import { sentencesOf } from '../study/sentences';
import { isWhole } from '../study/statements';
import type { Asked, Known } from './known';
import { lettersIn } from './question';

/** Something that a learner's texts say, with all that tells what it is said of. */
export type Passage = {
  title: string;
  /** As it is shown, and the line that it stands in. */
  text: string;
  line: string;
  /** What it says something of, in letters alone: the front of a card, the name before a colon, a list's heading. */
  names: string[];
  /**
   * Where it tells what it is about, the surest first: its own words, the headings above it, the lines beside it, its
   * document and the folder of that. In small letters; what is one for many passages is made so once.
   */
  places: string[];
  /** It is a heading with all that stands below. */
  isList: boolean;
};
type Told = Pick<Passage, 'title' | 'text'> & Partial<Passage>;
const passageOf = ({ names = [], places = [], ...told }: Told): Passage => ({
  line: told.text,
  isList: false,
  ...told,
  names: [...new Set(names.map(lettersIn))].filter((name) => name.length > 1),
  places,
});

/** Texts are read once for all that is asked of them. */
const MOST_KEPT = 2_000_000;
const kept = new Map<string, Passage[]>();

export function passagesOf({ title, text, within = '', asked }: Known): Passage[] {
  const far = `${title} ${within}`.toLowerCase();
  if (asked) return passagesBy(asked, title, far);
  const key = `${far}\n${text}`;
  const paper = kept.has(key) ? [] : printedIn(text);
  const passages =
    kept.get(key) ?? (paper.length ? passagesBy(paper, title, far) : passagesIn(text, title, far));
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
  asked.flatMap((one) => {
    const told = toldBy(one);
    const places = [`${one.question}\n${told}`.toLowerCase(), '', '', far];
    return told ? passageOf({ title, text: told, names: [one.question], places }) : [];
  });

/** "A. 亚洲", "…（ ）" */
const OF_PAPER = /^\s*A\s*[.．、]|[（(]\s*[）)]/gm;
const LEAST_OF_PAPER = 2;
/** A paper tells what answers its questions, and not what they say themselves: half of its statements are false. */
function printedIn(text: string): Asked[] {
  if (text.length > LONGEST_NOTES || (text.match(OF_PAPER)?.length ?? 0) < LEAST_OF_PAPER) return [];
  const { isPaper, questions } = paperIn(text);
  return (isPaper ? questions : []).map(({ question, options, answer, explanation }) => ({
    question,
    answer: options.length
      ? options.flatMap(({ label, text }) => (answer.split(',').includes(label) && text) || []).join('、')
      : answer,
    why: explanation,
  }));
}

const MOST_LISTED = 8;
const MOST_ABOVE = 3;
const LONGEST_LINE = 120;
const LONGEST_NAME = 20;
/** The names in longer texts aren't worth the time that they take to be found. */
const LONGEST_NOTES = 20_000;
/** "教唆犯：…。…" tells of one thing. */
const LABELLED = /^[^，。]{1,20}：/;
export const MISTAKES = /误会|误区|错误|陷阱|误解|谣言/;
/** "三大规律" over what these are says nothing itself. */
const SAYS = /[，。：:=→；]\s*\S|\S\s+\S/;

/** "所以阴天的晚上更暖和" is told with its reason, which stands before it. */
const FOLLOWS = /^(?:所以|因此|因而|于是)/;
/** "为什么不是两次：…" is about what the line before tells of. */
const LEANS = /^(?:为什么|为啥|原因|注意|其中|例外)/;
const COUNTED = /([二两三四五六七八2-8])(?:大?[种类个点条型步项]|大?(?:方面|阶段|因素|原则|部分))[。：:]?$/;
/** "记忆分三种" counts the lines that come next, though nothing marks them. */
function countedIn({ text, above }: Line, next: Line[]) {
  const [, count = ''] = COUNTED.exec(text) ?? [];
  const lines = next.slice(0, Number(count) || '  二三四五六七八'.indexOf(count.replace('两', '二')));
  return lines.every((line) => line.above === above && !line.below.length) ? lines : [];
}

function passagesIn(text: string, title: string, far: string): Passage[] {
  const pairs = grouped(text.length < LONGEST_NOTES ? pairsIn([text]) : [], ({ line }) => line.text);
  let name: Line | undefined;
  return allOf(linesOf(rowsSaid(text))).flatMap((line, place, all) => {
    const { above, isTitle, isItem } = line;
    const below = line.below.length ? line.below : countedIn(line, all.slice(place + 1));
    const last = all[place - 1];
    if (above && isPair(above)) return [];
    // "辛亥革命（1911年）" names what the next lines tell of, though nothing marks it.
    if (line.text.length < LONGEST_NAME && !below.length && !isItem && !SAYS.test(line.text)) name = line;
    else if (name?.above !== above) name = undefined;
    // "29.12 古田会议" has a date where others have a number.
    const whole = /\d\.\d/.test(line.number) ? titleOf(line) : line.text;
    const told = pairs.get(line.text) ?? [];
    const leans = last && last.above === above && LEANS.test(line.text);
    const headings = [
      ...headingsOver(line),
      ...(name && name !== line ? [name] : []),
      ...(leans ? [last] : []),
    ]
      .slice(-MOST_ABOVE)
      .map((one) => one.text)
      .join('\n')
      .toLowerCase();
    const around = whole.toLowerCase();
    const heads = below.length > 0 && (line.isHeading || isTitle || ASKS.test(whole) || !SAYS.test(whole));
    const isOfOne = LABELLED.test(whole) && whole.length < LONGEST_LINE;
    const parts = isOfOne ? [whole] : joined(sentencesOf(whole));
    const own = (heads || /[：:]$/.test(whole) ? [] : parts).map((said) =>
      passageOf({
        title,
        text:
          above && MISTAKES.test(above.text)
            ? `「${above.text}」之一：${said}`
            : last && last.above === above && FOLLOWS.test(said)
              ? `${last.text.replace(/[。；]$/, '')}，${said}`
              : said,
        line: whole,
        names: told.flatMap(({ text, name, front }) =>
          text.includes(said) || said.includes(text) ? [name, front] : [],
        ),
        places: [said.toLowerCase(), headings, around, far],
      }),
    );
    if (!below.length) return own;
    const names = [whole, ...told.flatMap(({ name, front }) => [name, front])];
    const list = listOf({ ...line, below });
    // A document says little by its title, and much that is by the way.
    const isList = !isPair({ ...line, below });
    const listed = list.toLowerCase();
    const said = isList ? around : listed;
    const places = isTitle ? ['', around, '', far] : [said, headings, listed, far];
    return /[：:？?]$/.test(list) ? own : [...own, passageOf({ title, text: list, names, places, isList })];
  });
}

/** "增三和弦" over "两个大三度，向外扩张" */
const isPair = ({ below: [only, ...others], isTitle }: Line) =>
  !!only && !others.length && !isTitle && !only.below.length && only.text.length < LONGEST_LINE;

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

/** "缓刑：适用于同时符合两个条件的人：（1）有悔罪表现（2）没有再犯罪的危险" */
function listOf({ text, below, isTitle }: Line): string {
  const [only, ...others] = below;
  const head = /[？?：:]$/.test(text) ? text : `${text.replace(/。$/, '')}：`;
  if (only && !others.length) return head + (only.below.length ? listOf(only) : only.text);
  const marked = below.filter(({ isItem, isHeading }) => isItem || isHeading);
  // "判断句：…", "被动句：…" below "特殊句式"
  const named = below.filter(({ text }) => LABELLED.test(text));
  const shown = !isTitle ? below : marked.length ? marked : named;
  const parts = shown.slice(0, MOST_LISTED).map((one) => {
    const whole = [one.text, ...allOf(one.below).map(({ text }) => text)].join('；');
    return !isTitle && whole.length < LONGEST_LINE ? whole : one.text;
  });
  return head + parts.map((one, place) => `（${place + 1}）${one}`).join('');
}

const BLANK = /[（(]\s*[）)]|[＿_]{2,}/;
const WRONG = /^(?:错误?|×|F|false)$/i;
const RIGHT = /^(?:正确|对|√|T|true)$/i;
/** Where a law is named and nothing told of it. */
const CITATION = /^(?:依据：)?(?:《[^》]+》)?第[\d一二三四五六七八九十百千]+条(?:第.款)?(?:[。；]|$)/;

/** The back of a card on a gap says what belongs there, and then the whole sentence. */
function filled(question: string, answer: string) {
  const [word = '', ...rest] = answer.split(/\s*\n\s*/);
  const sentence = question.replace(BLANK, () => word);
  return rest.join('\n').includes(sentence) ? sentence : question.replace(BLANK, () => answer);
}

/** A question as the statement that it asks for, with its explanation. */
function toldBy({ question, answer, why }: Asked) {
  const reason = why.replace(CITATION, '');
  const statement = question.replace(BLANK, '').trim();
  if (WRONG.test(answer) && !reason) return `“${statement.replace(/。$/, '')}”是错误的说法。`;
  if (WRONG.test(answer) || (reason && /^下列不|不正确|错误的/.test(question))) return reason;
  if (RIGHT.test(answer)) return statement + reason;
  const name = question.replace(/^简述|[。.]$/g, '');
  const told = BLANK.test(question)
    ? filled(question.replace(/^下列/, ''), answer)
    : `${name}${/[？?：:]$/.test(name) ? '' : '：'}${answer}`;
  return (told.replace(/(?<![。！？])$/, '。') + reason).replace(/\s*\n\s*/g, ' ');
}
