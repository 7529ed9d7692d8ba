import { without } from '../shown';
import type { Store } from '../store';
import type { Contents } from './contents';
import type { DeckChapter } from './drafts';
import type { Content } from './records';

export type Flashcards = ReturnType<typeof openFlashcards>;

/** The cards of decks, which are contents of the format "flashcard". */
export function openFlashcards({ flashcards, flashcardGroups, together }: Store, contents: Contents) {
  const fill = ({ id: content_id }: Content, chapters: DeckChapter[]) =>
    together(() => {
      let sort_order = 0;
      // Beside chapters, cards that stand in none would never be found.
      const isParted = chapters.some(({ title }) => title !== null);
      for (const { title, cards } of chapters) {
        const group_id = isParted ? flashcardGroups.add({ content_id, title: title ?? '引言' }).id : null;
        for (const card of cards) flashcards.add({ ...card, content_id, group_id, sort_order: sort_order++ });
      }
    });

  function of({ id: content_id }: Content) {
    const cards = flashcards.where({ content_id }).map((card) => without(card, 'content_id'));
    const counts = flashcards.countBy('group_id', { content_id });
    const groups = flashcardGroups
      .where({ content_id })
      .map(({ id, title }) => ({ id, title, card_count: counts.get(id) ?? 0 }));
    return { cards, groups, total_count: cards.length };
  }

  /** As `fill` takes them. */
  function chaptersOf(deck: Content): DeckChapter[] {
    const { cards, groups } = of(deck);
    const inGroup = (id: number | null) =>
      cards
        .filter(({ group_id }) => group_id === id)
        .map((card) => without(card, 'id', 'group_id', 'sort_order'));
    return [
      { title: null, cards: inGroup(null) },
      ...groups.map(({ id, title }) => ({ title, cards: inGroup(id) })),
    ].filter((chapter) => chapter.cards.length);
  }

  contents.owns({
    copy: (from, to) => fill(to, chaptersOf(from)),
    remove(content_id) {
      flashcards.removeWhere({ content_id });
      flashcardGroups.removeWhere({ content_id });
    },
  });

  return { fill, of, chaptersOf };
}
