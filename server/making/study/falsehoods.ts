import { shuffled } from '@/lib/shuffled';
import type { Definition } from './definitions';
import type { Fact } from './fact';
import { type Change, opposedIn } from './opposites';
import { isPerson } from './people';
import { sharedEnd } from './rivals';
import type { Study } from './study';
import { NUMBER } from './terms';

/** The last word of a fact that has an opposite, and is no thing itself: "吸收面积". */
export const oppositeIn = ({ text, joints, nouns }: Fact) =>
  opposedIn(text, joints).findLast(
    ({ at, right }) => !nouns.some((noun) => noun.text.includes(right)) && !GOES_ON.test(text.slice(at)),
  );
/** "可以向生产者请求赔偿，也可以向销售者…": the other half would no longer fit. */
const GOES_ON = /[，；](?:也|但|或者)/;

/** A word of a fact with what makes the whole wrong, and yet could be believed. */
export const falsehoodIn = (fact: Fact, known: Study) =>
  fact.definition
    ? otherNameIn(fact, fact.definition, known)
    : (oppositeIn(fact) ?? otherTermIn(fact, known));

/** What one thing is, said of another that the text explains as well. */
function otherNameIn({ text, area }: Fact, own: Definition, { facts, isKin }: Study): Change | undefined {
  const { name } = own;
  const others = facts.flatMap(({ definition, ...other }) =>
    definition && other.area === area && isLike(definition, own) ? definition.name : [],
  );
  const [wrong] = shuffled(others.filter((other) => !text.includes(other) && !isKin(name, other)));
  return wrong ? { at: text.indexOf(name), right: name, wrong } : undefined;
}

/** "代位继承" and "转继承", or two that are both "…的现象": nobody takes a kind of rock for a kind of law. */
const isLike = (one: Definition, other: Definition) =>
  sharedEnd(one.name, other.name) > 0 ||
  (sharedEnd(one.meaning, other.meaning) > 1 &&
    [one, other].every(({ meaning }) => /的[^的，]{1,6}$/.test(meaning)));

/** Numbers and people leave no doubt; what stands in the place of other words may be just as true. */
function otherTermIn(fact: Fact, { rivalsOf }: Study): Change | undefined {
  for (const term of fact.terms.filter((one) => one.tag === NUMBER || isPerson(one))) {
    const [wrong] = rivalsOf(fact, term, 1);
    if (wrong) return { at: term.at, right: term.text, wrong };
  }
}

export const changed = ({ text }: Fact, { at, right, wrong }: Change) =>
  text.slice(0, at) + wrong + text.slice(at + right.length);
