import { setImmediate as breath } from 'node:timers/promises';
import { termsIn } from '../making/answers/question';
import type { Store } from '../store';

const MOST_WORDS = 6;
const AT_ONCE = 100;
/** How much more a title tells of a text than one of its sentences. */
const IN_TITLE = 2;

type Named = { id: number; title: string };

/** How many of these words the kept texts of documents say. */
export const inTexts =
  ({ contentTexts, readings }: Store) =>
  (documents: { id: number; file: string | null }[], words: string[]) => {
    const content_id = documents.map(({ id }) => id);
    const written = contentTexts.countWords('content_id', { content_id }, words);
    const read = readings.countWords('file', { file: documents.flatMap(({ file }) => file ?? []) }, words);
    return ({ id, file }: { id: number; file: string | null }) =>
      written.get(id) ?? read.get(file ?? '') ?? 0;
  };

/**
 * Those of a learner's things whose titles, and what is `saidIn` them, tell most of a topic; of equals, those that come
 * first. Others are answered between the parts of a long list.
 */
export async function closestTo<Thing extends Named>(
  topic: string,
  things: Thing[],
  most: number,
  saidIn: (some: Thing[], words: string[]) => (thing: Thing) => number = () => () => 0,
) {
  const words = termsIn(topic)
    .map(({ word }) => word)
    .slice(0, MOST_WORDS);
  if (things.length <= most || !words.length) return things.slice(0, most);
  const found: { thing: Thing; share: number }[] = [];
  for (let place = 0; place < things.length; place += AT_ONCE) {
    const some = things.slice(place, place + AT_ONCE);
    const said = saidIn(some, words);
    for (const thing of some) {
      const title = thing.title.toLowerCase();
      const inTitle = words.filter((word) => title.includes(word)).length;
      found.push({ thing, share: IN_TITLE * inTitle + said(thing) });
    }
    await breath();
  }
  return found
    .sort((one, other) => other.share - one.share)
    .slice(0, most)
    .map(({ thing }) => thing);
}
