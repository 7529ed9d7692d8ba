import { countsOf } from '@/lib/counts';
import { grouped } from '@/lib/grouped';
import { type Look, rolesOf, stepOf } from '../../../learnt/roles';
import type { Line } from '../lines';
import { wordsOf } from '../words';

/** What a word belongs to: a name of which something is told, what is told of it, or neither. */
export const ROLES = rolesOf('NFXD');

/** A word of a line; signs stand between them. */
export type Piece = { text: string; tag: string; line: Line; from: number; to: number };

/** "问：", "A.": who speaks, and nothing of what is said. */
const SPEAKS = /^(?:问|答案?|[QA]\d*)\s*[：:.]\s*/i;
/** "git init", "預ける", "127.0.0.1": no dictionary knows where these end, as it does of "B超". */
const [KANA, LETTER, SIGN] = [
  String.raw`[\p{Script=Hiragana}\p{Script=Katakana}ー]`,
  String.raw`(?!\p{Script=Han})[\p{L}\p{M}²³]`,
  String.raw`(?!\p{Script=Han})[\p{L}\p{M}\p{N}]`,
];
const WORD = `(?![A-Z]\\p{Script=Han})${LETTER}(?:[-_.'’/&:~]?${SIGN})*[+#]*`;
/** "F=ma G=mg": a formula begins anew. */
const FORMULA = String.raw`\p{Lu}?\p{L}\d*\s?[=＝≡]`;
/** "adj.", "vt." */
const KIND = String.raw`(?:n|v[ti]?|adj?|a|adv|prep|conj|pron|num|int|aux|phr)\.`;
/** "1911年10月10日", "1953—1956年" */
const DATE = String.raw`(?:公元前\d{1,4}|(?<!\d)[12]\d{3}(?:[-—–~～至][12]\d{3})?)年(?:\d{1,2}月(?:\d{1,2}日)?)?`;
const FOREIGN = new RegExp(
  String.raw`${DATE}|\p{Script=Han}*${KANA}(?:${KANA}|\p{Script=Han})*|${KIND}|${WORD}(?: (?!${KIND}|${FORMULA})${WORD})*|\d(?:[.,:/]?\d)*[%％‰]|\d(?:[.,:/]?\d)+`,
  'gu',
);

function wordsWithin(text: string, start: number): { word: string; tag: string; from: number }[] {
  let from = start;
  const words: { word: string; tag: string; from: number }[] = [];
  const known = (end: number) => {
    let at = from;
    for (const { word, tag } of wordsOf(text.slice(from, end))) {
      at = text.indexOf(word, at);
      words.push({ word, tag, from: at });
      at += word.length;
    }
  };
  for (const { 0: word, index } of text.slice(start).matchAll(FOREIGN)) {
    const at = index + start;
    known(at);
    const isDate = /^(?:公元前)?\d+年/.test(word);
    words.push({ word, tag: isDate ? 'date' : /\p{L}/u.test(word) ? 'eng' : 'm', from: at });
    from = at + word.length;
  }
  known(text.length);
  return words;
}

/** The words of each line. "①" is none. */
export const piecesOf = (lines: Line[]): Piece[] =>
  lines.flatMap((line) =>
    wordsWithin(line.text, SPEAKS.exec(line.text)?.[0].length ?? 0).flatMap(({ word, tag, from }) =>
      /[\p{L}\p{Nd}]/u.test(word) ? { text: word, tag, line, from, to: from + word.length } : [],
    ),
  );

const LENGTHS = [2, 4, 7, 12, 20, 35, 60];
/** "床前明月光", "麻黄汤中用桂枝，杏仁甘草四般施。" */
const VERSE = /^(?:\p{Script=Han}{5}[，。；]?)+$|^(?:\p{Script=Han}{7}[，。；]?)+$/u;

/** "78℃，乙醚": they belong to the number before them. */
const UNITS = /[℃℉°\u3371-\u33df]+/g;
/** "，" "：" "(" …: what stands between two words. */
function signBetween(piece?: Piece, last?: Piece) {
  const { text = '' } = (piece ?? last)?.line ?? {};
  const between = text.slice(last?.to ?? 0, piece?.from ?? text.length).replace(UNITS, '');
  const sign = (/\S/.exec(between) ? between.replace(/\s+/g, '') : between)
    .normalize('NFKC')
    .replace(/\d+/g, '#')
    .slice(0, 3);
  // "all, everything" are told of together, whatever the sentence is written in.
  return sign === ',' && last?.tag === 'eng' && piece?.tag === 'eng' ? '、' : sign;
}
/** "甲", "小林": nobody in particular, of whom an example tells. */
const ANYBODY =
  /^(?:[甲乙丙丁]向?|某[某人]|[小老阿][王李张刘陈杨赵黄周吴徐孙胡朱高林何郭马罗明红美刚强丽华芳军兰])$/;
const kindOf = ({ text, tag }: Piece) =>
  ANYBODY.test(text)
    ? 'P'
    : /^[\d.]+[%％‰]?$/.test(text)
      ? '9'
      : tag === 'eng'
        ? /\p{Script=Latin}/u.test(text)
          ? 'w'
          : 'k'
        : tag.slice(0, 2);
const markOf = ({ isTitle, isHeading, isItem, hasMark, number }: Line) =>
  isTitle ? 'T' : isHeading ? 'H' : isItem ? (number ? '1' : '-') : hasMark ? 'M' : '.';

/**
 * What is seen together, a letter each:
 *
 *   the word (w), its last character (y), its kind (k, t); the words and kinds before (p, P) and after it (n, h, N, O)
 *   the signs next to it (s, a), the one that begins its clause (c), the next (e) and how far that is (f), whether any came
 *   before (g), and those left in its line (r)
 *   how often these signs stand in its line (q, v), which says all that it puts side by side in one way, and whether the word is
 *   of the kind that the line begins with (i)
 *   the kinds of words in its clause so far (b), how many these are (d), and how the clause ends (l)
 *   whether a condition is still to come in its sentence: "…的，" (x)
 *   how its line is marked (m), and how long that is (z)
 */
const TOGETHER = [
  'w k kc cd ckm a ak p Pk PkN n kN wN Pw O rc rm bk bkNc dkf ef efgm egkc zg wa pk tc ya yc h kNO PkNO',
  'sq skq evsq i ik is iqs l lk lc lx xc xk xP',
].flatMap((names) => names.split(' '));

type Words = { line: Line; pieces: Piece[]; signs: string[]; shape: string };

/** The signs of a line, which all lines of a list have alike. */
function wordsIn(line: Line, pieces: Piece[]): Words {
  const signs = [...pieces, undefined].map((piece, at) => signBetween(piece, pieces[at - 1]));
  const shown = signs.map((sign, at) => {
    const kind = pieces[at] ? kindOf(pieces[at] as Piece) : '';
    return (sign.trim() || (sign ? '_' : '')) + (/^[9w]/.test(kind) ? kind : '');
  });
  return {
    line,
    pieces,
    signs,
    shape:
      markOf(line) +
      shown
        .join('')
        .replace(/(.)\1+/g, '$1')
        .slice(0, 8),
  };
}

/** "当事人受胁迫，自胁迫行为终止之日起一年内没有行使撤销权的，…" */
const HOLDS_WHEN = /^[^。；]*?([的时后])，/;
const LONGEST_CONDITION = 80;

/** Whether an empty line stands between two. */
const gapBetween = (one?: Words, other?: Words) =>
  !one || !other || other.line.at - one.line.at > 1 ? '|' : '';

/** What can be seen of each word and around it. */
export function looksOf(pieces: Piece[]): Look[] {
  const lines = [...grouped(pieces, ({ line }) => line)].map(([line, own]) => wordsIn(line, own));
  const shapes = new Map(lines.map(({ line, shape }) => [line, shape]));
  return lines.flatMap(({ line, pieces, signs, shape }, number) => {
    const [before, next] = [lines[number - 1], lines[number + 1]];
    const m = markOf(line);
    const z = stepOf(line.text.length, LENGTHS);
    // Headings stand alone, or begin what a gap parts from the rest.
    const gaps = `${gapBetween(before, lines[number])}/${gapBetween(lines[number], next)}`;
    const around = [
      `m${m}`,
      `s${shape}`,
      `z${m}${z}${VERSE.test(line.text) ? 'v' : ''}`,
      `b${m}${Math.min(2, line.below.length)}`,
      `B${shapes.get(line.below[0] ?? line)}`,
      `n${m}${next?.shape.slice(0, 4)}`,
      `p${m}${before?.shape.slice(0, 4)}`,
      `o${line.above ? markOf(line.above) : ''}${m}`,
      `g${m}${gaps}`,
      `G${gaps}${shape}`,
      `e${line.text.slice(-1)}`,
      `E${line.text.slice(-2)}`,
    ];
    const often = countsOf(signs);
    let [c, since] = ['^', [] as string[]];
    return pieces.map((piece, at): Look => {
      const [s = '', a = ''] = signs.slice(at);
      const [last, follows, third] = [pieces[at - 1], pieces[at + 1], pieces[at + 2]];
      const [k, P, N, O] = [piece, last, follows, third].map((one) => (one ? kindOf(one) : '$'));
      if (at && s) [c, since] = [s, []];
      const end = signs.findIndex((sign, place) => place > at && sign);
      const seen: Record<string, unknown> = {
        w: piece.text,
        k,
        t: piece.tag,
        y: piece.text.slice(-1),
        p: last?.text,
        P,
        n: follows?.text,
        N,
        O,
        h: third?.text,
        s,
        a,
        c,
        b: since.slice(0, 4).join(''),
        d: Math.min(3, since.length),
        e: signs[end],
        f: stepOf(end - at, [1, 2, 3, 5, 8]),
        g: signs.slice(1, at + 1).some(Boolean),
        r: signs
          .slice(at + 1)
          .join('')
          .slice(0, 3),
        q: s && Math.min(3, often.get(s) ?? 0),
        v: Math.min(3, often.get(signs[end] ?? '') ?? 0),
        i: k?.[0] === (pieces[0] && kindOf(pieces[0])[0]),
        l: pieces[end - 1]?.text.slice(-1),
        x: HOLDS_WHEN.exec(line.text.slice(piece.to, piece.to + LONGEST_CONDITION))?.[1],
        m,
        z,
      };
      const place = !at ? '^' : s ? '|' : '';
      const words = TOGETHER.map(
        (names) => `${names}${place}${Array.from(names, (name) => seen[name]).join(' ')}`,
      );
      words.push(...(place ? around : around.slice(0, 3)).map((one) => `:${place}${one}`));
      since.push(k?.slice(0, 1) ?? '');
      return {
        words,
        after: `>${!at ? (line.above === before?.line ? 'v' : '^') : s}`,
      };
    });
  });
}
