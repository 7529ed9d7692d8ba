import { inquiry, type Telling } from './inquiry';
import { wordsOf } from './study/words';

/** Something of the learner's that a question may be about. */
export type Known = {
  title: string;
  text: string;
  /** The folder or the subject that it belongs to. */
  within?: string;
  /** What its cards or its questions ask, which say more than its text. */
  asked?: Asked[];
};
export type Asked = { question: string; answer: string; why: string };

/** What speaks of less of a question is about something else; of a long one, so many letters are enough. */
const LEAST = 0.6;
const ENOUGH = 12;
/** How surely a sentence is about what its heading and its document name. */
const UNDER_HEADING = 0.6;
const IN_DOCUMENT = 0.4;

export const tellsOf = (topic: string, text: string) =>
  text.includes(topic) || inquiry(topic).shareIn([[text, 1]]) >= LEAST;

const ASKS_WHAT = /什么是|是什么|什么叫|指什么|定义|含义|解释/;

/** What the learner's own texts say of something, the closest first, each once. */
export function sentencesOn(asked: string, known: Known[], leastShare = LEAST) {
  const { isEmpty, letters, subject, touches, shareIn } = inquiry(asked);
  if (isEmpty) return [];
  const least = Math.min(leastShare, ENOUGH / letters);
  /** "要约是…" tells what it is, and what stands under 要约 better than whatever else speaks of it. */
  function definition(heading: string, sentence: string) {
    if (!ASKS_WHAT.test(asked)) return;
    return sentence.startsWith(subject) ? 3 : heading.endsWith(subject) ? 2 : undefined;
  }
  /** What is short is soon part of another word: 民法 of 人民法院. */
  const isMeant = (text: string) => !text.includes(subject) || subject.length > 2 || standsIn(text, subject);
  const found = known
    .filter(({ title, text }) => touches(`${title}\n${text}`))
    .flatMap(({ title, text }) =>
      sentencesIn(text)
        .filter(({ heading, sentence }) => touches(`${heading}\n${sentence}`))
        .map(({ heading, sentence }) => {
          const texts: Telling[] = [
            [sentence, 1],
            [heading, UNDER_HEADING],
            [title, IN_DOCUMENT],
          ];
          return { title, sentence, share: definition(heading, sentence) ?? shareIn(texts) };
        }),
    )
    .filter(({ title, sentence, share }) => share >= least && isMeant(`${title} ${sentence}`))
    .sort((one, other) => other.share - one.share);
  return [...new Map(found.map((one) => [one.sentence, one])).values()];
}

const ITEM = /^\s*(?:[-*+•]|\d+[.、)）])\s+/;
/** "## 诉讼时效", or a short line without any stop. */
const isHeading = (line: string) =>
  /^#/.test(line) ||
  (!ITEM.test(line) && line.length <= 30 && !/[，。：；！？,:;!?]|\S[\t\u3000]+\S/.test(line));

/** The sentences of a text, with the heading that they stand under, which is none itself. */
export function sentencesIn(text: string) {
  let heading = '';
  // A question goes with its answer, as the two sides of a card do.
  const lines = text.replace(/([？?])\n+(?=[^\n#])/g, '$1').split('\n');
  return lines.flatMap((line) => {
    if (!line.trim()) return [];
    if (isHeading(line)) {
      heading = line;
      return [];
    }
    const under = heading;
    // A sentence may begin or end in the middle of what is emphasised.
    const plain = line
      .replace(ITEM, '')
      .replace(/^[>\s]+|\*\*|__/g, '')
      .replace(/(?<=\p{Script=Han}) +(?=\p{Script=Han})/gu, '');
    const isItem = ITEM.test(line);
    return plain
      .split(/(?<=[。！])/)
      .flatMap((sentence) =>
        sentence.trim() ? { heading: under, line: plain, isItem, sentence: sentence.trim() } : [],
      );
  });
}

/** Why nothing is made of a topic that none of the learner's texts tells of. */
export const untold = (topic: string) => `你的资料里还没有讲到「${topic}」，先把讲它的资料放进资料库`;

/** The neighbouring letters of a text, two by two. */
export function pairsIn(text?: string | null) {
  const letters = [...(text ?? '')];
  return new Set(letters.slice(1).map((letter, place) => letters[place] + letter));
}

export const inCommon = (sentence: string, pairs: Set<string>) =>
  [...pairsIn(sentence)].filter((pair) => pairs.has(pair)).length;

const AROUND = 6;
const MOST_PLACES = 20;

/** Whether a text has it as a word: "多数学校" says nothing of 数学. */
export function standsIn(text: string, word: string) {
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
