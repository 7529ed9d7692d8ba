import type { Fact } from './fact';
import { type Change, opposedIn } from './opposites';
import type { Study } from './study';
import { VAGUE } from './terms';

/** The last word of a fact that has an opposite. */
export const oppositeIn = ({ text, joints }: Fact) => opposedIn(text, joints).at(-1);

/** Lighter terms are said in passing; what stands in their place may be just as true. */
const SURE = 15;

/** A word of a fact with what makes the whole wrong, and yet could be believed. */
export function falsehoodIn(fact: Fact, { rivalsOf }: Study): Change | undefined {
  const opposite = oppositeIn(fact);
  if (opposite) return opposite;
  for (const term of fact.terms.filter(({ weight }) => weight >= SURE)) {
    const [wrong] = rivalsOf(fact, term, 1);
    if (wrong && !VAGUE.test(wrong)) return { at: term.at, right: term.text, wrong };
  }
}

export const changed = ({ text }: Fact, { at, right, wrong }: Change) =>
  text.slice(0, at) + wrong + text.slice(at + right.length);
