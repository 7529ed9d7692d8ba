import { clip, firstCharacters } from '@/lib/text';
import { type Known, sentencesOn } from './known';

/** What stands on one card of a picture; without words the learner has room to write some. */
export type Point = { heading: string; words: string };
export type Picture = { title: string; points: Point[]; sources: string[] };

const MOST_POINTS = 6;
const LONGEST_TITLE = 60;
const LONGEST_HEADING = 40;
const LONGEST_WORDS = 90;
/** A heading says nothing of what it heads. */
const WHOLE_SENTENCE = /[。！？；.]$/;
/** What to ask of anything of which nothing is known yet. */
const QUESTIONS = ['它是什么？', '为什么会这样？', '怎样用它解题？'];

/** What a picture says: the prompt in its parts, and what the learner's own texts know of them. */
export function pictureOf(prompt: string, known: Known[]): Picture {
  const [title = prompt, ...asked] = prompt
    .split(/[，。、；：？！,;:?!\n]+/)
    .flatMap((part) => part.trim() || []);
  const told = new Map<string, string>();
  const tell = (about: string) => {
    const found = sentencesOn(about, known).find(
      ({ sentence }) => !told.has(sentence) && WHOLE_SENTENCE.test(sentence),
    );
    if (found) told.set(found.sentence, found.title);
    return clip(found?.sentence.replace(/[*`]+/g, '') ?? '', LONGEST_WORDS, '…');
  };

  const shown = asked.slice(0, MOST_POINTS);
  const rest = asked.slice(MOST_POINTS - 1).join('、');
  if (asked.length > MOST_POINTS) shown[MOST_POINTS - 1] = rest;
  let points = shown.map((heading) => ({
    heading: clip(heading, LONGEST_HEADING, '…'),
    words: tell(heading),
  }));
  if (!points.length)
    points = Array.from({ length: 4 }, () => ({ heading: '', words: tell(title) })).filter(
      ({ words }) => words,
    );
  if (!points.length) points = QUESTIONS.map((heading) => ({ heading, words: '' }));
  return { title: firstCharacters(title, LONGEST_TITLE), points, sources: [...new Set(told.values())] };
}
