import type { Slide, SlidesDeck } from '@/lib/api/library';
import { slidesOf } from './deck';
import type { SLIDE_LAYOUT_OPTIONS } from './looks';

export type FixedLayout = (typeof SLIDE_LAYOUT_OPTIONS)[number]['key'];

/** What the fields of a layout hold at first. */
const BLANK: Record<FixedLayout, Partial<Slide>> = {
  cover: { title: '', subtitle: '' },
  bullets: { title: '', bullets: [''] },
  'two-column': { title: '', left: [''], right: [''] },
  quote: { quote: '', cite: '' },
  summary: { title: '', bullets: ['', ''] },
};

const idAt = (place: number) => `s${place + 1}`;

export const blankSlide = (layout: FixedLayout, place: number): Slide => ({
  id: idAt(place),
  layout,
  ...BLANK[layout],
  notes: '',
});

/** A stored deck as it is edited, and saved again. */
export const editable = (deck: SlidesDeck): SlidesDeck => ({
  version: 1,
  theme: deck.theme || 'minimal-light',
  slides: slidesOf(deck).map((slide, place) => ({ ...slide, id: slide.id || idAt(place) })),
});

/** Of a text with one item on each line. */
export const itemsIn = (text: string) =>
  text
    .split('\n')
    .map((line) => line.trim())
    .filter(Boolean);
