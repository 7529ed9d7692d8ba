import { formatOf } from '@/lib/library/formats';
import { stripHtml } from '@/lib/practice/question-text';
import { firstCharacters } from '@/lib/text';
import type { Contents } from '../library/contents';
import type { Known } from '../making/known';
import type { Store, User } from '../store';

/** Of each kind; and how much of each. */
const MOST_READ = 20;
const LONGEST_READ = 100_000;

/** What the learner's documents say, and the explanations of the questions in their banks. */
export async function knownTo(
  { store, contents }: { store: Store; contents: Contents },
  user: User,
): Promise<Known[]> {
  const documents = store.contents
    .where({ user_id: user.id, deleted_at: null }, { newest: true })
    .filter(({ content_format }) => formatOf(content_format).isSource)
    .slice(0, MOST_READ);
  const banks = store.banks.where({ user_id: user.id }, { newest: true, limit: MOST_READ });
  const items = store.bankItems.where({ bank_id: banks.map(({ id }) => id) });
  const explained = banks.map(({ id, title }) => ({
    title,
    text: items
      .filter(({ bank_id }) => bank_id === id)
      .map(({ explanation }) => stripHtml(explanation))
      .join('\n'),
  }));
  const read = documents.map(async (content) => ({
    title: content.title,
    text: firstCharacters((await contents.wordsOf(content).catch(() => [])).join('\n'), LONGEST_READ),
  }));
  return [...(await Promise.all(read)), ...explained];
}
