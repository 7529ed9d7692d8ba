import type { ClozeItem, Flashcard } from './records';

/** Cards and gaps before they belong to a content. */
export type ClozeDraft = Omit<ClozeItem, 'id' | 'content_id'>;

export type CardDraft = Pick<Flashcard, 'front' | 'back'> &
  Partial<Pick<Flashcard, 'hint' | 'explanation' | 'tags'>>;
/** Cards that belong together; a deck without chapters is one without a title. */
export type DeckChapter = { title: string | null; cards: CardDraft[] };
