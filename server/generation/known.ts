import { formatOf } from '@/lib/library/formats';
import { stripHtml } from '@/lib/practice/question-text';
import { firstCharacters } from '@/lib/text';
import type { Contents } from '../library/contents';
import type { Known } from '../making/known';
import type { Store, User } from '../store';

/** Of each kind; and how much of each. */
const MOST_READ = 20;
const LONGEST_READ = 100_000;

/** What the learner's documents and cards say, and the explanations of the questions in their banks. */
export async function knownTo(
  { store, contents }: { store: Store; contents: Contents },
  user: User,
): Promise<Known[]> {
  const documents = store.contents
    .where({ user_id: user.id, deleted_at: null }, { newest: true })
    .filter(({ content_format }) => formatOf(content_format).isSource)
    .slice(0, MOST_READ);
  const decks = store.contents.where(
    { user_id: user.id, deleted_at: null, content_format: 'flashcard' },
    { newest: true, limit: MOST_READ },
  );
  const cards = store.flashcards.where({ content_id: decks.map(({ id }) => id) });
  const asked = decks.map(({ id, title }) => ({
    title,
    text: cards
      .filter(({ content_id }) => content_id === id)
      .map(toldByCard)
      .join('\n'),
  }));
  const banks = store.banks
    .where({ user_id: user.id }, { newest: true })
    .filter(({ content_id }) => !content_id || contents.isOpen(user, content_id))
    .slice(0, MOST_READ);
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
  return [...(await Promise.all(read)), ...asked, ...explained];
}

/** "什么是死锁？" with its answer tells what it is; other cards say most behind. */
function toldByCard({ front, back }: { front: string; back: string }) {
  const [, name] = /^什么是“?(.+?)”?[？?]?$/.exec(front.trim()) ?? [];
  return (name ? `${name}：${back}` : `${front}\n${back}`).replace(/(?<![。！？\n])$/, '。');
}
