import { setImmediate as breath } from 'node:timers/promises';
import { firstCharacters, holdsWords } from '@/lib/text';
import type { Context } from '../context';
import { closestTo, inTexts } from '../generation/closest';
import { isDocument } from '../generation/known';
import type { User } from '../store';

/** So many documents are read for one search: those that say most of what is looked for. */
const MOST_READ = 20;
const MOST_FOUND = 40;
/** How much stands before the word in the line that is shown. */
const BEFORE = 12;
const LONGEST_LINE = 80;

/** Where a text says the first of the words. */
function lineWith(text: string, wanted: string) {
  const [word = ''] = wanted.toLowerCase().split(/\s+/);
  const line = text.split('\n').find((one) => one.toLowerCase().includes(word)) ?? '';
  const from = Math.max(0, line.toLowerCase().indexOf(word) - BEFORE);
  return (from ? '…' : '') + firstCharacters(line.slice(from).trim(), LONGEST_LINE);
}

/** The learner's own contents that are called so, and the documents that say so, each with its line; the newest first. */
export async function foundBy(
  { store, contents }: Pick<Context, 'store' | 'contents'>,
  user: User,
  wanted: string,
) {
  const kept = store.contents
    .pick({ user_id: user.id, node_id: null, deleted_at: null }, [
      'title',
      'content_format',
      'file',
      'source_type',
    ])
    .sort((one, other) => other.id - one.id);
  const lines = new Map(kept.flatMap(({ id, title }) => (holdsWords(title, wanted) ? [[id, '']] : [])));
  for (const { id, title } of await closestTo(wanted, kept.filter(isDocument), MOST_READ, inTexts(store))) {
    const content = store.contents.get(id);
    const text = content ? (await contents.wordsOf(content).catch(() => [])).join('\n') : '';
    if (holdsWords(`${title}\n${text}`, wanted)) lines.set(id, lineWith(text, wanted));
    await breath();
  }
  const found = kept.filter(({ id }) => lines.has(id)).slice(0, MOST_FOUND);
  return found.flatMap(({ id }) => {
    const content = store.contents.get(id);
    return content ? [{ content, line: lines.get(id) ?? '' }] : [];
  });
}
