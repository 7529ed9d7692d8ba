import { countsOf } from '@/lib/counts';
import { type Look, rolesOf, stepOf } from '../../../learnt/roles';
import { LETTERS, labelsIn, numberIn, together } from '../marks';
import type { Piece } from './pieces';

type Count = { kind: string; number: number };

const SIGNS: [RegExp, string][] = [
  [/^\n/, '^'],
  [/^[^\S\n]+/, '_'],
  [/^\d+/, '9'],
  [/^[A-O](?![A-Za-z])/, 'A'],
  [/^[a-h](?![A-Za-z])/, 'a'],
  [/^[A-O]{2,}(?![A-Za-z])/, 'AA'],
  [/^[A-Za-z'’-]+/, 'w'],
  [/^[一二三四五六七八九十]{1,3}(?=[、.)）]|$)/, '一'],
  [/^[①-⑳]/, '①'],
  [/^(?:答案|答|解析|解)(?!\p{Script=Han})/u, '答'],
  [/^\p{Script=Han}+/u, '字'],
  [/^_+/, '__'],
  [/^./su, ''],
];
/** The kinds of signs in a text, one after the other: "9", ".", "字". */
function shapeOf(text: string, most = 6) {
  const shape: string[] = [];
  for (let rest = text; rest && shape.length < most; ) {
    const [way, name] = SIGNS.find(([way]) => way.test(rest)) as [RegExp, string];
    const [sign = ''] = way.exec(rest) ?? [];
    shape.push(name || sign);
    rest = rest.slice(sign.length);
  }
  return shape;
}

/** What names an answer, its reasons, or what somebody chose, in front of a text. */
function labelOf(text: string) {
  const [label] = labelsIn(text.slice(0, 16));
  return label && !/[\p{L}\p{N}]/u.test(text.slice(0, label.from)) ? label.field : '';
}

const HEAD =
  /^[\s#>*-]*[(（【[第]?\s*(?:(\d{1,3})|([①-⑳])|([A-Oa-h])(?![A-Za-z])|([一二三四五六七八九十]{1,3})(?=\s*[、.．)）题部章]))/;
function countOf(text: string): Count | undefined {
  const [, digits, circled, letter, chinese] = HEAD.exec(text) ?? [];
  if (letter) return { kind: 'A', number: LETTERS.indexOf(letter.toUpperCase()) + 1 };
  const [kind, numeral] = [digits ? '9' : circled ? '①' : '一', digits ?? circled ?? chinese];
  return numeral ? { kind, number: numberIn(numeral) } : undefined;
}

const LENGTHS = [1, 2, 4, 8, 14, 24, 50, 120, Infinity];
const shareOf = (all: boolean[], steps = 3) =>
  Math.round((steps * all.filter(Boolean).length) / Math.max(all.length, 1));
const ASKS = /[?？]|[(（]\s*[)）]|_{2,}|＿/;
const SIGNED =
  /^[^\p{L}\d]*(?:\d{1,3}|[①-⑳]|[A-Oa-o]|[一-十]{1,3})\s*[)）】\]]?\s*题?[.．、:：]?[\s(（【[]*(?:正确)?(?:答案)?[\s:：】\]]*(?:[A-H]+|[√×对错TF]|正确|错误)(?![A-Za-z\p{Script=Han}])/u;
/** So many pieces belong to the last of a list. */
const LAST = 30;

/** What numbers that follow each other have in common: how many they are, and what stands behind them. */
function listsIn(texts: string[], counts: (Count | undefined)[], pieces: Piece[]) {
  const starting = texts.map((): string[] => []);
  const inside = texts.map(() => '');
  for (const kind of ['9^', '9', '①', '一^', 'A^', 'A']) {
    const lists: { at: number; number: number }[][] = [];
    for (const [at, count] of counts.entries()) {
      if (!count || !kind.startsWith(count.kind) || (kind.endsWith('^') && !pieces[at]?.isFirst)) continue;
      const last = lists.at(-1)?.at(-1)?.number ?? 0;
      const goesOn = count.number > last && count.number <= last + 2;
      if (goesOn && lists.length) lists.at(-1)?.push({ at, number: count.number });
      else lists.push([{ at, number: count.number }]);
    }
    const seen = new Set<number>();
    for (const list of lists) {
      const items = list.map(({ at }, place) => {
        const end = list[place + 1]?.at ?? Math.min(texts.length, at + LAST);
        const hasOptions = counts.slice(at + 1, end).some((one) => one?.kind === 'A' && one.number === 1);
        return { at, end, hasOptions, text: texts.slice(at, end).join(' ') };
      });
      const isAgain = 2 * list.filter(({ number }) => seen.has(number)).length > list.length;
      const lengths = items.map(({ text }) => text.length).sort((one, other) => one - other);
      const length = stepOf(lengths[lengths.length >> 1] ?? 0, [6, 14, 40, 100, Infinity]);
      const style = [
        shareOf(items.map(({ hasOptions }) => hasOptions)),
        shareOf(items.map(({ text }) => ASKS.test(text))),
        shareOf(items.map(({ text }) => SIGNED.test(text))),
      ].join('');
      const size = `${stepOf(list.length, [1, 2, 4, 9, Infinity])}${list[0]?.number === 1}${isAgain}`;
      for (const { at, end } of items) {
        starting[at]?.push(
          `${kind}${size}`,
          `${kind}:${style}`,
          `${kind}~${length}`,
          `${kind}${isAgain}${style}`,
        );
        if (list.length > 1 && kind !== 'A') inside.fill(`${kind}${isAgain}${style}`, at + 1, end);
      }
      for (const { number } of list) seen.add(number);
    }
  }
  return { starting, inside };
}

/** How a paper may write what it asks and answers: "（ ）", "（A）", "___", "√", "答案", "A.", "？", "几" */
const HABITS = [
  /[(（]\s*[)）]/,
  /[(（]\s*[A-H]+\s*[)）]/,
  /[_＿]{2}/,
  /[√×]/,
  /答案|answer/i,
  /(?:^|\s)[(（]?[A-H][.．、)）]/,
  /[?？]/,
  /什么|哪|几|多少|谁|怎|[吗呢]/,
];
const SHARES = [0, 0.04, 0.12, 0.3, 0.6, 1];
/** What parts a line, if anything does: "→", two blanks */
const PARTING = /(?:([^\p{L}\p{N}\s])\s?|(\s)\s)$/u;

/** How this paper is printed, since it asks and answers in the same way all along. */
function customsOf(lines: string[], areApart: boolean[]) {
  const shareOf = (has: (line: string) => boolean) => stepOf(lines.filter(has).length / lines.length, SHARES);
  // "情景1：", "情景2：", "题："
  const heads = lines.map((line) =>
    line
      .replace(/\d+/g, '0')
      .replace(/^[\s>*#-]+/, '')
      .slice(0, 2),
  );
  const times = countsOf(heads);
  // A question and its answer may stand between empty lines.
  const blocks: number[] = [];
  for (const line of lines.keys())
    if (areApart[line] || !line) blocks.push(1);
    else blocks.push((blocks.pop() ?? 0) + 1);
  const sizes = countsOf(blocks);
  const places = blocks.flatMap((size) => {
    const isUsual = blocks.length > 2 && 2 * (sizes.get(size) ?? 0) > blocks.length;
    return Array.from({ length: size }, (_, at) => `${Math.min(at, 5)}/${Math.min(size, 7)}${isUsual}`);
  });
  const parting = new Map<string, number>();
  const widths = lines.map(({ length }) => length).sort((one, other) => one - other);
  const width = widths[Math.floor(0.9 * widths.length)] ?? 0;
  return {
    /** What is as long as most long lines may go on below. */
    isFull: (line: number) => 1.15 * (lines[line]?.length ?? 0) > width,
    habits: HABITS.map((way) => shareOf((line) => way.test(line))),
    headOf: (line: number) => Math.min(4, times.get(heads[line] ?? '') ?? 0),
    placeOf: (line: number) => places[line] ?? '',
    partingOf(text: string) {
      const [, sign, blank] = PARTING.exec(text) ?? [];
      const own = sign ?? (blank && '  ');
      if (!own) return '';
      const share = parting.get(own) ?? shareOf((line) => line.includes(own));
      parting.set(own, share);
      return `${own}${share}`;
    },
  };
}

/** What can be seen at first sight. */
export function looksOf(pieces: Piece[]): Look[] {
  // Code and tables below it tell nothing of what a piece is.
  const texts = pieces.map(({ text }) =>
    together((text.split('\n', 1)[0] ?? '').replace(/[！-～]/g, (sign) => sign.normalize('NFKC')).trim()),
  );
  const shapes = texts.map((text) => shapeOf(text));
  const ends = texts.map((text) => shapeOf(text.slice(-6)).slice(-2).join(''));
  const counts = pieces.map(({ text }) => countOf(text));
  const lists = listsIn(texts, counts, pieces);
  const whole = pieces.map(({ isFirst }, at) => (isFirst && at ? '\n' : '') + texts[at]).join('');
  const lines = whole.split('\n');
  // What stands again and again, a website prints with each question.
  const times = countsOf(lines.map((own) => own.replace(/\d+/g, '0')));
  const lineShapes = lines.map((line) => shapeOf(line).slice(0, 3).join(''));
  const customs = customsOf(
    lines,
    pieces.filter(({ isFirst }) => isFirst).map(({ isApart }) => isApart),
  );
  const last = new Map<string, number>();
  const seen = new Set<string>();
  let [line, from] = [-1, 0];
  /** What was told since the last number in front of a line: below an answer, letters are no options. */
  let since = '';
  return pieces.map(({ isFirst, isApart }, at) => {
    if (isFirst) line++;
    if (isFirst && at) from++;
    const [text = '', shape = [], count] = [texts[at], shapes[at], counts[at]];
    const start = isFirst ? '^' : '';
    const ahead = whole.slice(from, from + 24);
    const behind = whole.slice(Math.max(0, from - 4), from);
    from += text.length;
    const own = lines[line] ?? '';
    const words = ['', `I${start}${lists.inside[at]}`, `J${lists.inside[at]}${shape.slice(0, 2).join('')}`];
    const add = (name: string, ...values: unknown[]) =>
      words.push(`${name}${start}${values.join('')}`.replaceAll('\n', '¶'));
    for (const one of lists.starting[at] ?? []) add('R', one);
    for (let length = 1; length < 6; length++) add('s', shape.slice(0, length).join(''));
    const next = shapeOf(ahead);
    for (const length of [3, 4, 5, 6]) add('h', next.slice(0, length).join(''));
    const label = labelOf(ahead);
    if (label || (isFirst && count && count.kind !== 'A')) since = label;
    add('T', label);
    add('v', since);
    add('V', since, shape.slice(0, 2).join(''));
    add('U', labelOf(own), labelOf(lines[line + 1] ?? ''));
    const said = ahead.replace(/^[^\p{L}\p{N}]+/u, '');
    for (const length of [1, 2, 3, 4]) add('w', said.slice(0, length));
    for (const length of [1, 2, 4]) add('b', behind.slice(-length));
    for (const length of [1, 2, 3]) add('z', text.slice(-length));
    if (text.length <= 6) add('t', text);
    add('e', ends[at]);
    add('n', stepOf(text.length, LENGTHS));
    add('N', stepOf(own.length, LENGTHS));
    add('g', Math.min(4, times.get(own.replace(/\d+/g, '0')) ?? 0), stepOf(own.length, LENGTHS));
    add('E', shapeOf(own.slice(-4)).slice(-2).join(''));
    add('p', (shapes[at - 1] ?? ['$']).slice(0, 3).join(''));
    add('P', ends[at - 1] ?? '$', shape.slice(0, 2).join(''));
    add('f', pieces[at + 1]?.isFirst, (shapes[at + 1] ?? ['$']).slice(0, 3).join(''));
    add(
      'F',
      pieces[at + 1]?.isFirst,
      shape.slice(0, 2).join(''),
      (shapes[at + 1] ?? ['$']).slice(0, 2).join(''),
    );
    for (const [way, often] of customs.habits.entries()) add('H', way, often, shape.slice(0, 2).join(''));
    add('B', customs.headOf(line), customs.headOf(line + 1));
    if (isFirst) add('M', customs.isFull(line - 1), shape[0]);
    add('K', customs.placeOf(line));
    add('D', customs.partingOf(behind), '|', customs.partingOf(text));
    add('W', customs.partingOf(behind), shape[0]);
    for (const [name, other] of [
      ['a', lineShapes[line + 1]],
      ['u', lineShapes[line - 1]],
    ]) {
      add(name ?? '', other);
      if (isFirst) add(`${name}s`, shape.slice(0, 2).join(''), other);
    }
    add('@', stepOf(at / pieces.length, [0.02, 0.1, 0.3, 0.6, 0.8, 0.95, 1]));
    if (isFirst) add('?', ASKS.test(own), ASKS.test(lines[line + 1] ?? ''));
    // What a short line speaks of
    if (isFirst && own.length < 40)
      for (const { 1: two } of own.matchAll(/(?=(\p{Script=Han}{2}))/gu)) add('d', two);
    // What a piece begins with tells how it may follow the one before.
    let begin = shape[0] ?? '';
    if (count) {
      const kind = count.kind + start;
      const before = last.get(kind) ?? 0;
      const order = ['back', 'same', 'next', 'on'][Math.max(0, Math.min(3, count.number - before + 1))];
      const turn = `${count.kind}${count.number === 1 ? 'one' : order}`;
      begin = turn;
      add('x', turn, since);
      const letters = counts.slice(at + 1, at + 25).find((one) => one?.kind === 'A');
      const goesOn = count.kind === 'A' && letters?.number === count.number + 1;
      add('c', turn);
      add('C', turn, seen.has(`${kind}${count.number}`));
      add('k', turn, shape.slice(0, 4).join(''));
      add('l', turn, goesOn, letters?.number === 1);
      add('L', turn, goesOn, letters?.number === 1, shape.slice(0, 2).join(''));
      last.set(kind, count.number);
      seen.add(`${kind}${count.number}`);
    }
    const after = `>${isFirst ? (isApart ? 2 : 1) : 0}${begin}`;
    return { words, after };
  });
}

/**
 * A heading, a text that questions are about, a question, an option, an answer, the sign of a right option, the reasons for an
 * answer, an entry of a key, notes, or nothing of this.
 */
export const ROLES = rolesOf('HTQOAREKNX');
