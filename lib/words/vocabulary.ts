import type { WordbookCard } from '@/lib/api/wordbooks';

const english = new Intl.Collator('en', { sensitivity: 'base' });

/** From A to Z; words that differ in case or accents alone keep their order. */
export const inAlphabet = (cards: WordbookCard[]) =>
  cards.toSorted((one, other) => english.compare(one.front ?? '', other.front ?? ''));

export const maskText = (visible: boolean, text: string | null | undefined) =>
  visible ? text?.trim() || '—' : '····';
