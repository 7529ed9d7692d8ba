const [PLAIN, RAISED, LOWERED] = ['0123456789+-=()n', '⁰¹²³⁴⁵⁶⁷⁸⁹⁺⁻⁼⁽⁾ⁿ', '₀₁₂₃₄₅₆₇₈₉₊₋₌₍₎ₙ'];

/** Digits have raised forms of their own, so that 10² reads right also where it is copied to. */
export function raisedDigits(text: string, to: 'sup' | 'sub') {
  const forms = to === 'sup' ? RAISED : LOWERED;
  const letters = [...text];
  return letters.every((letter) => PLAIN.includes(letter))
    ? letters.map((letter) => forms[PLAIN.indexOf(letter)]).join('')
    : undefined;
}
