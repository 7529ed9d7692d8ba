import { likeliestOf, type Seen } from '../../learnt/weights';
import { withoutAsides } from '../study/told';
import { couplesIn, isForeign, wordsOf } from '../study/words';

/** What was learnt from printed papers: whether one text stands beside another among the options of a question. */
export const BESIDE = 'server/making/questions/learnt/beside.txt';

const IS_SIGNED = /[《“"「]/;
/** "满37周" and "满28周" differ only in their numbers. */
export const formOf = (text: string) => text.replace(/\d+(?:\.\d+)?/g, '0');
const kindOf = (text: string) => wordsOf(text).findLast(({ word }) => /[\p{L}\d]/u.test(word))?.tag[0];

/** What can be seen of two texts, against nothing at all. */
export function looksOf(one: string, other: string): Seen[] {
  const [own = [], others = []] = [one, other].map((text) => couplesIn(text.replace(/\d/g, '')));
  const differ = (is: (text: string) => boolean) => Number(is(one) !== is(other));
  const look = {
    any: 1,
    end: Number(one.at(-1) === other.at(-1)),
    kind: Number(kindOf(one) === kindOf(other)),
    common: own.filter((two) => others.includes(two)).length / (Math.min(own.length, others.length) || 1),
    form: Number(/\d/.test(one) && formOf(one) === formOf(other)),
    length: Math.abs(Math.log(one.length / other.length)),
    number: differ((text) => /\d/.test(text)),
    foreign: differ(isForeign),
    signed: differ((text) => IS_SIGNED.test(text)),
  };
  return [look, {}];
}

/** How likely somebody would offer one where the other is right: things, numbers and reasons stand among their like. */
export function likelyBeside(one: string, other: string) {
  const [own = '', another = ''] = [one, other].map((text) => withoutAsides(text) || text);
  return likeliestOf(BESIDE, looksOf(own, another))[0] ?? 0;
}
