const [PLAIN, RAISED, LOWERED] = ['0123456789+-=()n', '⁰¹²³⁴⁵⁶⁷⁸⁹⁺⁻⁼⁽⁾ⁿ', '₀₁₂₃₄₅₆₇₈₉₊₋₌₍₎ₙ'];

/** Digits have raised forms of their own, so that 10² reads right also where it is copied to. */
export function raisedDigits(text: string, to: 'sup' | 'sub') {
  const forms = to === 'sup' ? RAISED : LOWERED;
  // A minus is typed in many ways.
  const letters = [...text.replace(/[−–—]/g, '-')];
  return letters.every((letter) => PLAIN.includes(letter))
    ? letters.map((letter) => forms[PLAIN.indexOf(letter)]).join('')
    : undefined;
}

const TAGGED = /<(sup|sub)>([^<>]{1,20})<\/\1>/gi;
/** "2¹⁰" for "2<sup>10</sup>", which would be 210 without its tags. */
export const withRaisedDigits = (html: string) =>
  html.replace(TAGGED, (_, to, words) => raisedDigits(words, to.toLowerCase()) ?? words);
