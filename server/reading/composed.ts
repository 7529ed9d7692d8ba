/** Accents as fonts hold them, each with the one that joins its letter. */
const ACCENTS: Record<string, string> = {
  '`': '\u0300',
  '´': '\u0301',
  ˆ: '\u0302',
  '˜': '\u0303',
  '¯': '\u0304',
  '˘': '\u0306',
  '˙': '\u0307',
  '¨': '\u0308',
  '˚': '\u030a',
  '˝': '\u030b',
  ˇ: '\u030c',
  '¸': '\u0327',
  '\u20d7': '\u20d7',
};
const WITHOUT_DOT: Record<string, string> = { ı: 'i', ȷ: 'j' };

/** What is drawn over the end of a text: "´" and "e" are "é", in either order. */
export function overlaid(before: string, text: string) {
  const [last = '', [first = '']] = [before.at(-1), text];
  const [accent, letter] = first in ACCENTS ? [first, last] : [last, first];
  const joining = ACCENTS[accent];
  if (!joining || !/\p{L}/u.test(letter)) return before + text;
  const joined = ((WITHOUT_DOT[letter] ?? letter) + joining).normalize('NFC');
  return before.slice(0, -1) + joined + text.slice(1);
}

/** Signs that are set of two or more, which a space may have come between. */
const PAIRS: [RegExp, string][] = [
  [/\/\s?∈/g, '∉'],
  [/∼\s?=/g, '≅'],
  [/↦\s?−{0,9}→/g, '↦'],
  [/←−{0,9}→/g, '↔'],
  [/−{1,9}→/g, '→'],
  [/←−{1,9}/g, '←'],
  [/⇐={0,9}⇒/g, '⇔'],
  [/={1,9}⇒/g, '⇒'],
  [/⇐={1,9}/g, '⇐'],
];
/** The stroke through a sign comes before it: "̸=" is "≠". */
const STRUCK = /(\s?)\u0338(\s?)([^\s\p{L}\p{N}])/gu;

export const composed = (text: string) =>
  PAIRS.reduce(
    (words, [pair, sign]) => words.replace(pair, sign),
    text.replace(STRUCK, (_, before, after, sign) => (before || after) + `${sign}\u0338`.normalize('NFC')),
  );

/** Large brackets are set of pieces, and the topmost stands for all; old fonts have places of their own for them. */
const PIECES = /[\u239b-\u23ae\uf8eb-\uf8fe]/g;
const TOPS: Record<string, string> = {
  '⎛': '(',
  '⎞': ')',
  '⎡': '[',
  '⎤': ']',
  '⎧': '{',
  '⎫': '}',
  '\uf8eb': '(',
  '\uf8f6': ')',
  '\uf8ee': '[',
  '\uf8f9': ']',
  '\uf8f1': '{',
  '\uf8fc': '}',
};
export const withWholeBrackets = (text: string) => text.replace(PIECES, (piece) => TOPS[piece] ?? '');
