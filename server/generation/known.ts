import { isGuideCourse } from '@/lib/courses/types';
import { formatOf } from '@/lib/library/formats';
import { stripHtml } from '@/lib/practice/question-text';
import { normalizeAnswer, splitLabels } from '@/lib/practice/questions';
import { firstCharacters } from '@/lib/text';
import type { Item } from '../banks/records';
import type { Contents } from '../library/contents';
import type { Content } from '../library/records';
import { isMade } from '../making/cited';
import type { Asked, Known } from '../making/known';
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
  const folders = new Map(store.folders.where({ user_id: user.id }).map(({ id, title }) => [id, title]));
  const within = (folder_id: number | null) => folders.get(folder_id ?? 0);
  const asked = decks.map(({ id, title, folder_id }) => {
    const inside = cards.filter(({ content_id }) => content_id === id);
    return {
      title,
      within: within(folder_id),
      text: inside.map(toldByCard).join('\n'),
      asked: inside.map(({ front, back, explanation }) => ({
        question: front,
        answer: back,
        why: explanation,
      })),
    };
  });
  const banks = store.banks
    .where({ user_id: user.id }, { newest: true })
    .filter(({ content_id }) => !content_id || contents.isOpen(user, content_id))
    .slice(0, MOST_READ);
  const items = store.bankItems.where({ bank_id: banks.map(({ id }) => id) });
  const explained = banks.map(({ id, title, category_name }) => {
    const inside = items.filter(({ bank_id, explanation }) => bank_id === id && !isMade(explanation));
    return {
      title,
      within: category_name,
      text: inside.map(({ explanation }) => stripHtml(explanation)).join('\n'),
      asked: inside.map(answered),
    };
  });
  return [...(await readAll(contents, documents, within)), ...asked, ...explained];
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

type Within = (folder_id: number | null) => string | undefined;
const readAll = (contents: Contents, list: Content[], within?: Within) =>
  Promise.all(
    list.map(async (content) => ({
      title: content.title,
      within: within?.(content.folder_id),
      text: firstCharacters((await contents.wordsOf(content).catch(() => [])).join('\n'), LONGEST_READ),
    })),
  );

/** "什么是死锁？" with its answer tells what it is. */
function toldByCard({ front, back }: { front: string; back: string }) {
  const name = /^什么是“?(.+?)”?[？?]?$/.exec(front.trim())?.[1] ?? front.trim();
  return `${name}${/[？?：:]$/.test(name) ? '' : '：'}${back}`.replace(/(?<![。！？\n])$/, '。');
}

/** A question with the words of its right answer in place of their letters. */
function answered({ question, options, answer, explanation }: Item): Asked {
  const labels = splitLabels(answer);
  const right = options.filter(({ label }) => labels.has(normalizeAnswer(label)));
  return {
    question: stripHtml(question),
    answer: right.map(({ text }) => text).join('、') || stripHtml(answer),
    why: stripHtml(explanation),
  };
}
