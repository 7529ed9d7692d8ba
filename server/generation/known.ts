import { isGuideCourse } from '@/lib/courses/types';
import { formatOf } from '@/lib/library/formats';
import { stripHtml } from '@/lib/practice/question-text';
import { firstCharacters } from '@/lib/text';
import type { Contents } from '../library/contents';
import type { Content } from '../library/records';
import type { Known } from '../making/known';
import type { Store, User } from '../store';

/** Of each kind; and how much of each. */
const MOST_READ = 20;
const LONGEST_READ = 100_000;
const MOST_LESSONS = 200;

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
  return [...(await readAll(contents, documents)), ...asked, ...explained];
}

/** What the lessons of their courses say. It isn't theirs to make anything of that others see. */
export function taughtTo({ store, contents }: { store: Store; contents: Contents }, { id: user_id }: User) {
  const courses = store.courses
    .where({ user_id }, { newest: true })
    .filter((course) => !isGuideCourse(course));
  const course_id = courses.slice(0, MOST_READ).map(({ id }) => id);
  const node_id = store.courseNodes.where({ course_id }, { limit: MOST_LESSONS }).map(({ id }) => id);
  const texts = store.nodeItems.where({ node_id, item_type: 'text' });
  const id = texts.flatMap(({ content_id }) => content_id ?? []);
  return readAll(contents, store.contents.where({ id, deleted_at: null }));
}

const readAll = (contents: Contents, list: Content[]) =>
  Promise.all(
    list.map(async (content) => ({
      title: content.title,
      text: firstCharacters((await contents.wordsOf(content).catch(() => [])).join('\n'), LONGEST_READ),
    })),
  );

/** "什么是死锁？" with its answer tells what it is; other cards say most behind. */
function toldByCard({ front, back }: { front: string; back: string }) {
  const [, name] = /^什么是“?(.+?)”?[？?]?$/.exec(front.trim()) ?? [];
  return (name ? `${name}：${back}` : `${front}\n${back}`).replace(/(?<![。！？\n])$/, '。');
}
