import { clip } from '@/lib/text';
import { isForeign, wordsOf } from '../study/words';
import { namesIn } from './question';

/** Something of the learner's that a question may be about. */
export type Known = {
  title: string;
  /** None where it consists of cards or questions. */
  text: string;
  /** The folder or the subject that it belongs to. */
  within?: string;
  /** They have it from nobody here: what they brought along is meant first. */
  isOwn?: boolean;
  /** What its cards or its questions ask. */
  asked?: Asked[];
};
/** What one of their texts says. */
export type Answer = { title: string; sentence: string };
export type Asked = { question: string; answer: string; why: string };

/** What stands between the names of several topics. */
const BETWEEN = /[,，;；、]+/;

/** Tells whether texts name a topic, or one of several: every word of it, however they are put together. */
export function tellerOf(topic: string) {
  const topics = topic.split(BETWEEN).map(namesIn);
  return (text: string) =>
    topics.some((names) => names.length > 0 && names.every((name) => standsIn(text.toLowerCase(), name)));
}
export const tellsOf = (topic: string, text: string) => tellerOf(topic)(text);

const LONGEST_TOPIC = 12;
/** Why nothing is made of a topic that none of the learner's texts tells of. */
export const untold = (topic: string) =>
  `你的资料里还没有专门讲「${clip(topic, LONGEST_TOPIC, '…')}」的内容，先把讲它的资料放进资料库`;

const AROUND = 6;
const MOST_PLACES = 20;

/** Whether a text has these letters, and foreign ones whole: "arp" isn't in "rarp", nor "o2" in "na2o2". */
export function has(text: string, word: string) {
  if (!text.includes(word) || !isForeign(word)) return text.includes(word);
  const name = word.replace(/[^\p{L}\p{N}]/gu, '\\$&');
  return new RegExp(`(?<![a-z]\\d*)${name}s?(?![a-z\\d])`).test(text);
}

/** Whether a text has it as a word: "多数学校" says nothing of 数学. */
export function standsIn(text: string, word: string) {
  if (isForeign(word)) return has(text, word);
  let place = text.indexOf(word);
  for (let turn = 0; place >= 0 && turn < MOST_PLACES; turn++) {
    const end = place + word.length;
    let at = Math.max(0, place - AROUND);
    for (const found of wordsOf(text.slice(at, end + AROUND))) {
      const start = text.indexOf(found.word, at);
      at = start + found.word.length;
      if (start === place || (at === end && word.length > 1)) return true;
    }
    place = text.indexOf(word, place + 1);
  }
  return false;
}

/** Before what may answer a question, and may not. */
export const CLOSEST = '没有找到能肯定的答案，你的资料里最接近的是：';
