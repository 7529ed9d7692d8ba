import type { Fact } from './study/fact';
import type { Study } from './study/study';
import type { Term } from './study/terms';

/** What something is about: one term of a fact, or all that some facts say. */
export type About = { facts: Fact[]; term?: string };
export type IsNew = (about: About) => boolean;
type Made = { about: About };
export type Maker<Thing extends Made> = {
  /** How well a fact suits it. */
  worth: (fact: Fact) => number;
  /** The terms stand in the order in which to ask for them. */
  make: (fact: Fact, terms: Term[], known: Study, isNew: IsNew) => Thing | undefined;
};

/** What was asked about has to wait until others had their turn: so much is taken off its worth. */
const WAIT = { term: 14, section: 2 };
const MOST_PER_TERM = 2;
/** Where so many good facts give nothing of a kind, the others hardly will. */
const MOST_TRIED = 100;
/** What is made twice from one text should differ. */
const CHANCE = 4;

/** What every other sentence names is easily guessed: so much of its weight is taken off. */
const EASE = 24;
const harder = (fact: Fact): Fact => ({
  ...fact,
  terms: fact.terms
    .map((term) => ({ ...term, weight: term.weight - EASE * (term.share ?? 0) }))
    .sort((one, other) => other.weight - one.weight),
});

/** Goes through the facts of a text, the best first, and yet all over it. */
export function turnsIn(text: Study) {
  const known = { ...text, facts: text.facts.map(harder) };
  const times = new Map<unknown, number>();
  const timesOf = (about: unknown) => times.get(about) ?? 0;
  const chances = new Map<unknown, { fact: Fact; worth: number }[]>();

  function chancesFor<Thing extends Made>(maker: Maker<Thing>) {
    const found =
      chances.get(maker) ??
      known.facts.map((fact) => ({
        fact,
        worth: maker.worth(fact) + Math.random() * CHANCE,
      }));
    chances.set(maker, found);
    return found;
  }
  /** Nothing is asked twice, in whatever words. */
  const isNew: IsNew = ({ facts }) => !facts.some(timesOf);
  const termsLeft = (fact: Fact) =>
    fact.terms
      .filter(({ text }) => timesOf(text) < MOST_PER_TERM)
      .map((term) => ({ ...term, weight: term.weight - WAIT.term * timesOf(term.text) }))
      .sort((one, other) => other.weight - one.weight);
  const waitOf = (fact: Fact) =>
    WAIT.section * timesOf(fact.section) + WAIT.term * timesOf(fact.terms[0]?.text);

  function note({ facts, term }: About) {
    const add = (about: unknown) => times.set(about, timesOf(about) + 1);
    for (const fact of facts) {
      add(fact);
      add(fact.section);
    }
    if (term) add(term);
  }

  /** The best thing that can still be made. */
  return function next<Thing extends Made>(maker: Maker<Thing>): Thing | undefined {
    const left = chancesFor(maker)
      .filter(({ fact }) => !timesOf(fact))
      .map(({ fact, worth }) => ({ fact, worth: worth - waitOf(fact) }))
      .sort((one, other) => other.worth - one.worth)
      .slice(0, MOST_TRIED);
    for (const { fact } of left) {
      const made = maker.make(fact, termsLeft(fact), known, isNew);
      if (!made) continue;
      note(made.about);
      return made;
    }
  };
}
