import { type Look, rolesOf } from '../../learnt/roles';
import { typedWordsOf, type Word } from '../../making/study/words';
import { featuresOf } from '../../support/wording';
import { type Time, timesIn } from '../calendar/times';

/** After what it is said: nothing that waits, an offer for the calendar or of a plan, a question, or where plans are made. */
export const AFTER = { '': '', r: 'reminder', p: 'plan', a: 'asked', s: 'planner' } as const;
export type After = (typeof AFTER)[keyof typeof AFTER];

/** A character of a message, all that says when, or the name of something that stands in the calendar. */
export type Piece = { text: string; from: number; time?: Time; isKnown?: boolean };

export function piecesOf(said: string, names: string[] = []): Piece[] {
  const times = timesIn(said);
  const pieces: Piece[] = [];
  for (let from = 0; from < said.length; from += pieces.at(-1)?.text.length ?? 1) {
    const found = times.find(({ index }) => index === from);
    // "本周回顾" is a name, whatever it begins with.
    const name = names.find((one) => said.startsWith(one, from) && one.length > (found?.end ?? from) - from);
    const time = name ? undefined : found;
    // A picture takes two places.
    const [letter = ''] = said.slice(from, from + 2);
    pieces.push({
      text: said.slice(from, time?.end ?? from + (name ?? letter).length),
      from,
      time,
      isKnown: !!name,
    });
  }
  return pieces;
}

/** What kind of time it is; the words around it mean the same for "三点" and "四点". */
const KINDS: [sign: string, is: (time: Time) => unknown][] = [
  ['㊀', ({ every }) => every],
  ['㊁', ({ shift }) => shift],
  ['㊂', ({ lasts, day }) => lasts && !day],
  ['㊃', ({ minutes }) => minutes],
  ['㊄', ({ clock }) => clock !== undefined],
  ['㊅', ({ day }) => day !== undefined],
];
/** Whatever it is called, something that stands there is spoken of in the same words. */
const KNOWN = '㊇';
/** It parts what stands before it from the rest, as a comma does. */
const PICTURE = /\p{Extended_Pictographic}/u;
const signOf = ({ text, time, isKnown }: Piece) =>
  time
    ? (KINDS.find(([, is]) => is(time))?.[0] ?? '㊆')
    : isKnown
      ? KNOWN
      : text.toLowerCase().replace(PICTURE, '，');

/** What is spoken of, what it is called now, when it is to be, when it is now or isn't to be, until when, and nothing of this. */
export const ROLES = rolesOf('TWDNUX');

/** How a character follows one of the same word. */
const INSIDE = '.';
const BREAK = /[\s，,。；;！!？?、：:]/;

/** Then all of it tells more than its parts. */
const SHORT = 8;

/** What can be seen of a whole message. */
export function lookOf(said: string, after: After, names?: string[]): Look {
  const signs = piecesOf(said, names).map(signOf).join('');
  const words = typedWordsOf(signs).map(({ word }) => word);
  return {
    words: [
      '',
      `@${after}`,
      ...featuresOf(signs).keys(),
      ...words.map((word) => `w${word}`),
      ...words.slice(1).map((word, place) => `b${words[place]}${word}`),
      ...(after ? words.map((word) => `${after}${word}`) : []),
      `${after}=${signs.length < SHORT ? signs : ''}`,
      `^${words[0]}`,
      `$${words.at(-1)}`,
    ],
    after: '',
  };
}

const IS_TIME = /[㊀-㊆]/;
/** What can be seen of each piece, and around it, where it is known what the whole message wants. */
export function looksOf(pieces: Piece[], after: After, wish: string): Look[] {
  const signs = pieces.map(signOf);
  const words = typedWordsOf(signs.join(''));
  const own = words.flatMap(({ word, tag }, index) =>
    Array.from(word, (_, place) => ({
      word,
      tag: tag[0],
      index,
      place: word.length === 1 ? 'S' : place === 0 ? 'B' : place === word.length - 1 ? 'E' : 'I',
    })),
  );
  const clauses = signs.join('').split(BREAK);
  const timesIn = (clause = '') => clause.replace(/[^㊀-㊆]/g, '').slice(0, 2);
  const kindAt = (at: number) => words[at]?.tag[0] ?? '$';
  let clause = 0;
  // "周二值班，别排" tells what a day is for.
  const wordsIn = clauses.map((text) => typedWordsOf(text).map(({ word }) => word));
  const aroundTime = (clause: number) => [
    ...(wordsIn[clause] ?? []).flatMap((word) => [`=${word}`, `=${wish}${word}`]),
    ...(wordsIn[clause + 1] ?? []).map((word) => `+${word}`),
  ];
  return pieces.map((_, at) => {
    const around = (from: number, to = from) =>
      Array.from({ length: to - from + 1 }, (_, by) => signs[at + from + by] ?? '$').join('');
    const { word = '', tag = '', index = 0, place = '' } = own[at] ?? {};
    const wordAt = (by: number): Partial<Word> => words[index + by] ?? { word: '$', tag: '$' };
    const tagAt = (by: number) => wordAt(by).tag?.[0];
    if (BREAK.test(signs[at] ?? '')) clause++;
    const [last = '', mine = '', next = ''] = [clauses[clause - 1], clauses[clause], clauses[clause + 1]];
    const looks = {
      a: around(0),
      b: around(1),
      c: around(2),
      d: around(-1),
      e: around(-2),
      f: around(-1, 0),
      g: around(0, 1),
      h: around(-2, -1),
      i: around(1, 2),
      j: around(-2, 0),
      k: around(-1, 1),
      l: around(0, 2),
      m: around(-3, -1),
      n: place + word,
      o: place + tag,
      p: place + wordAt(-1).word,
      q: place + wordAt(1).word,
      r: `${place}${tagAt(-1)}${tag}`,
      s: `${place}${tag}${tagAt(1)}`,
      t: `${place}${tagAt(-1)}${tag}${tagAt(1)}`,
      u: `${place}${wordAt(-2).word}${wordAt(-1).word}`,
      A: after,
      B: after + word,
      C: after + timesIn(mine),
      D: wish,
      E: wish + around(-1),
      F: wish + tag,
      G: wish + word,
      H: wish + timesIn(mine),
      I: wish + mine.slice(0, 2),
      J: mine.slice(0, 2),
      K: mine.slice(-2),
      L: mine.slice(0, 1),
      M: next.slice(0, 2),
      N: last.slice(-2),
      O: last.slice(0, 2),
      P: timesIn(mine),
      Q: `${timesIn(last)}-${timesIn(next)}`,
      R: timesIn(mine) + tag,
    };
    return {
      words: [
        '',
        ...Object.entries(looks).map(([name, look]) => name + look),
        ...(IS_TIME.test(signs[at] ?? '') ? aroundTime(clause) : []),
        ...words.slice(0, index).map(({ word }) => `<${word}`),
        ...words.slice(index + 1).map(({ word }) => `>${word}`),
        ...words.map(({ word }, at) =>
          at === index ? '' : `${at < index ? '{' : '}'}${word}${kindAt(at + 1)}${kindAt(at + 2)}`,
        ),
      ],
      after: BREAK.test(around(-1)) ? '^' : /[BS]/.test(place) ? '|' : INSIDE,
    };
  });
}
