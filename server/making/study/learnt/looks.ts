import { grouped } from '@/lib/grouped';
import { type Look, rolesOf } from '../../../learnt/roles';
import { partedIn } from '../borders';
import type { Line } from '../lines';
import { wordsOf } from '../words';

/** What a word belongs to: a name of which something is told, what is told of it, or neither. */
export const ROLES = rolesOf('NFXD');

/** A word of a line; signs stand between them. */
export type Piece = { text: string; tag: string; line: Line; from: number; to: number };

/** "问：", "A.": who speaks, and nothing of what is said. */
const SPEAKS = /^(?:问|答案?|[QA]\d*)\s*[：:.]\s*/i;
/** "git init", "預ける", "127.0.0.1": no dictionary knows where these end. */
const [KANA, LETTER, SIGN] = [
  String.raw`[\p{Script=Hiragana}\p{Script=Katakana}ー]`,
  String.raw`(?!\p{Script=Han})[\p{L}\p{M}²³]`,
  String.raw`(?!\p{Script=Han})[\p{L}\p{M}\p{N}]`,
];
const WORD = `${LETTER}(?:[-_.'’/&:]?${SIGN}|\\([A-Z]\\w*\\)\\d)*[+#]*`;
/** "adj.", "vt." */
const KIND = String.raw`(?:n|v[ti]?|adj?|a|adv|prep|conj|pron|num|int|aux|phr)\.`;
/** "[H]+O2→水+大量ATP", "2Na+2H2O=2NaOH+H2↑": nobody takes a reaction apart. */
const FORMULA = String.raw`[([]?[A-Z][\w₀-₉⁺⁻()[\]·]*(?:[↑↓]|\+(?=\s?\+))?`;
const PART = String.raw`(?:\d/)?\d*(?:\p{Script=Han}{1,6}(?:${FORMULA})?|${FORMULA})`;
const SIDE = String.raw`${PART}(?:\s?\+\s?${PART})*`;
/** Neither "串联U=U1+U2" nor "蓝色→绿色" */
const NO_PART = String.raw`\p{Script=Han}+(?:[A-Z([\d]|[=→]\p{Script=Han}+(?![+\p{Script=Han}]))`;
const REACTION = String.raw`(?!${NO_PART})${SIDE}[+-]?\s?(?:=\p{L}*=|=|→|⇌|-+>)\s?${SIDE}(?<=\+.*)(?<=(?:[A-Z][a-z]?[\d₀-₉]|\[H\]).*)`;
/** "3m≤基坑深度＜5m" */
const LIMITS = String.raw`\d[\d.]*[a-z%℃]*[≤<＜]\p{Script=Han}{1,9}[≤<＜]\d[\d.]*[a-z%℃]*`;
/** "宪法＞法律＞行政法规" */
const RANKED = String.raw`[^\s，。；：:、＞>≫]{1,12}`;
const RANKING = String.raw`(?<=^|[\s，。；：:、=＝→])(?:${RANKED}\s?[＞>≫]\s?){2,}${RANKED}`;
const WHOLE_RANKING = new RegExp(`^${RANKING}$`, 'u');
export const isRanking = (text: string) => WHOLE_RANKING.test(text);
const FOREIGN = new RegExp(
  String.raw`(?<reaction>${REACTION})|(?<ranking>${RANKING})|${LIMITS}|\p{Script=Han}*${KANA}(?:${KANA}|\p{Script=Han})*|公元前?\s?\d{1,4}年?|${KIND}|${WORD}(?: (?!${KIND})${WORD})*|\d(?:[.,:/]?\d)*[%％‰]|\d(?:[.,:/]?\d)+`,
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
  for (const { 0: word, index, groups } of text.slice(start).matchAll(FOREIGN)) {
    const at = index + start;
    known(at);
    const isNumber = /[\d%％‰]$/.test(word) && !/\p{L}/u.test(word);
    const [tag = isNumber ? 'm' : 'eng'] = Object.entries(groups ?? {}).find(([, found]) => found) ?? [];
    words.push({ word, tag, from: at });
    from = at + word.length;
  }
  known(text.length);
  return words;
}

/** All of a line is as long in each half: "子女对父母，有负担能力的，有赡养义务" only begins so. */
const VERSE =
  /^(?:\p{Script=Han}{5}(?=(?:[，。；]\p{Script=Han}{5})*[，。；]?$)|\p{Script=Han}{7}(?=(?:[，。；]\p{Script=Han}{7})*[，。；]?$))/u;
/** So many lines around it are such verses as well, where no signs part them: short sentences are soon as long as another. */
const LEAST_VERSES = 3;
/**
 * "床前明月光，" above "疑是地上霜。", or two such halves in a line that are longer, but not "绿茶不发酵" above "红茶全发酵":
 * halves as long that share hardly a character in its place
 */
function isVerse(text: string, beside: string[]) {
  const [own = ''] = VERSE.exec(text) ?? [];
  const goesWith = (other: string) => {
    const [verse = ''] = VERSE.exec(other) ?? [];
    return verse.length === own.length && [...own].filter((one, at) => one === verse[at]).length < 2;
  };
  if (!own) return false;
  if (own.length > 5 && goesWith(text.slice(own.length + 1))) return true;
  return beside.filter(goesWith).length >= (text.length > own.length ? 1 : LEAST_VERSES);
}

/** The words of each line. A verse is learnt as it is, and nobody takes it apart. */
export const piecesOf = (lines: Line[]): Piece[] =>
  lines.flatMap((line, at) => {
    const beside = lines
      .slice(Math.max(0, at - LEAST_VERSES), at + LEAST_VERSES + 1)
      .flatMap((one) => (one === line ? [] : one.text));
    if (isVerse(line.text, beside))
      return [{ text: 'verse', tag: 'verse', line, from: 0, to: line.text.length }];
    const start = SPEAKS.exec(line.text)?.[0].length ?? 0;
    return wordsWithin(line.text, start).flatMap(({ word, tag, from }) =>
      /[\p{L}\p{N}]/u.test(word) ? { text: word, tag, line, from, to: from + word.length } : [],
    );
  });

const stepOf = (value: number, steps: number[]) => steps.findIndex((step) => value <= step);
const LENGTHS = [2, 4, 7, 12, 20, 35, 60];

/** "，" "：" "(" …: what stands between two words. */
function signBetween(piece?: Piece, last?: Piece) {
  const { text = '' } = (piece ?? last)?.line ?? {};
  const between = text.slice(last?.to ?? 0, piece?.from ?? text.length);
  const sign = (/\S/.exec(between) ? between.replace(/\s+/g, '') : between).normalize('NFKC').slice(0, 3);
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
 *   the kinds of words in its clause so far (b), and how many these are (d)
 *   on which side it is of where the rules would part its sentence (u) and its clause (j)
 *   how its line is marked (m), and how long that is (z)
 */
const TOGETHER =
  'w k kc cd ckm a ak p Pk PkN n kN wN Pw O rc rm bk bkNc dkf ef efgm egkc zg wa pk tc ya yc h kNO PkNO u j uj uk jk jc jPk ujc'.split(
    ' ',
  );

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

/** Where the rules would part a stretch between these signs, and by what. */
function bordersIn(text: string, between: RegExp) {
  let from = 0;
  return text.split(between).flatMap((part) => {
    const begin = text.indexOf(part, from);
    from = begin + part.length;
    const parted = part.trim() && partedIn(part);
    return parted ? { by: parted.by, at: begin + parted.name.length, end: from } : [];
  });
}
const sideOf = (borders: ReturnType<typeof bordersIn>, { from, to }: Piece, last?: Piece) => {
  const border = borders.find(({ end }) => from < end);
  return border && `${border.by}${to <= border.at ? '<' : (last?.to ?? 0) <= border.at ? '|' : '>'}`;
};

/** The words of a line, parted by its signs. */
export function clausesIn(pieces: Piece[]) {
  const clauses: Piece[][] = [];
  for (const [at, piece] of pieces.entries())
    if (!at || signBetween(piece, pieces[at - 1])) clauses.push([piece]);
    else clauses.at(-1)?.push(piece);
  return clauses;
}

/** What can be seen of each word and around it. */
export function looksOf(pieces: Piece[]): Look[] {
  const lines = [...grouped(pieces, ({ line }) => line)].map(([line, own]) => wordsIn(line, own));
  const shapes = new Map(lines.map(({ line, shape }) => [line, shape]));
  return lines.flatMap(({ line, pieces, signs, shape }, number) => {
    const [before, next] = [lines[number - 1], lines[number + 1]];
    const m = markOf(line);
    const z = stepOf(line.text.length, LENGTHS);
    const around = [
      `m${m}`,
      `s${shape}`,
      `z${m}${z}`,
      `b${m}${Math.min(2, line.below.length)}`,
      `B${shapes.get(line.below[0] ?? line)}`,
      `n${m}${next?.shape.slice(0, 4)}`,
      `p${m}${before?.shape.slice(0, 4)}`,
      `o${line.above ? markOf(line.above) : ''}${m}`,
      `e${line.text.slice(-1)}`,
      `E${line.text.slice(-2)}`,
    ];
    const [sentences, clauses] = [bordersIn(line.text, /[。；;]/), bordersIn(line.text, /[。；;，,]/)];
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
        u: sideOf(sentences, piece, last),
        j: sideOf(clauses, piece, last),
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
