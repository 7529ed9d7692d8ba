import type { FlashcardAnswerRecord } from '@/lib/api/study-records';
import { percent } from '@/lib/percent';
import { clip } from '@/lib/text';
import { newUser } from '../accounts';
import { daysAgo } from '../clock';
import type { Context } from '../context';
import type { Store } from '../store';

const PHONE = '13700000001';
const HOUR = 3600_000;
/** When the learner has studied a deck. */
const DAYS_AGO = [13, 12, 10, 8, 7, 5, 4, 2, 1, 0];

/** Somebody who has been here for two weeks; anybody can sign in as them with the number. */
export async function seedLearner({ store, folders, courses }: Context) {
  const learner = newUser(store, PHONE, { nickname: '小满', user_desc: '在职备考，每天一小时。' });
  folders.giveStarters(learner);
  courses.giveGuide(learner);
  for (const folder of store.folders.where({ is_public: true })) await folders.claim(folder, learner);
  // All of it was there from the first day; what was studied since stands above it.
  const [own, first] = [{ user_id: learner.id }, { created_at: daysAgo(14) }];
  for (const { id } of store.courses.where(own)) store.courses.change(id, first);
  for (const { id } of store.folders.where(own)) store.folders.change(id, first);
  for (const { id } of store.contents.where(own)) store.contents.change(id, first);
  for (const { id } of store.banks.where(own)) store.banks.change(id, first);
}

export function learnerOf(store: Store) {
  const learner = store.users.first({ phone: PHONE });
  if (!learner) throw new Error('The learner has not been planted');
  return learner;
}

export function seedCardRounds({ store, study }: Context) {
  const learner = learnerOf(store);
  const decks = store.contents.where({ user_id: learner.id, content_format: 'flashcard' });
  for (const [visit, daysAgo] of DAYS_AGO.entries()) {
    const content_id = decks[visit % decks.length]?.id ?? 0;
    const cards = store.flashcards.where({ content_id });
    const answers = cards.map(({ id }, card_index): FlashcardAnswerRecord => {
      const isKnown = (card_index + visit) % 4 > 0;
      return { flashcard_id: id, card_index, result: isKnown ? 'known' : 'unknown' };
    });
    const known = answers.filter(({ result }) => result === 'known').length;
    const duration_seconds = 11 * cards.length;
    const ended = Date.now() - (24 * daysAgo + 1) * HOUR;
    const completed_at = new Date(ended).toISOString();
    const round = {
      user_id: learner.id,
      content_id,
      node_id: null,
      course_id: null,
      round: null,
      session_type: 'flashcard' as const,
      session_source: 'review',
      is_completed: true,
      total_count: cards.length,
      correct_count: known,
      wrong_count: cards.length - known,
      skip_count: 0,
      score: percent(known, cards.length),
      duration_seconds,
      started_at: new Date(ended - duration_seconds * 1000).toISOString(),
      completed_at,
      created_at: completed_at,
      answers: [],
    };
    study.report(learner, round, answers);
  }
  for (const { id: content_id } of decks)
    for (const { id: item_id, front } of store.flashcards.where({ content_id }, { limit: 3 }))
      store.favorites.add({
        user_id: learner.id,
        item_type: 'flashcard',
        item_id,
        content_id,
        title: clip(front, 30),
      });
}
