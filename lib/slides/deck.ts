import type { Slide, SlidesDeck } from '@/lib/api/library';
import { clip } from '@/lib/text';
import { getSlidesThemeTokens } from './looks';
import { wordsIn } from './markup';

/** The deck that a text holds, or null. What stands in its slides may be of any shape. */
export function parseSlidesDeckJson(text: string | null | undefined): SlidesDeck | null {
  try {
    const deck = JSON.parse(text ?? '');
    return deck?.version === 1 && Array.isArray(deck.slides) ? deck : null;
  } catch {
    return null;
  }
}

const TEXTS = ['id', 'title', 'subtitle', 'quote', 'cite', 'html', 'css', 'notes', 'accent'];
/** The fields of a slide that hold one item after the other. */
export const LISTS = ['bullets', 'left', 'right'];
const textOf = (value: unknown) =>
  typeof value === 'string' || typeof value === 'number' ? String(value) : '';

function asRead(field: string, value: unknown) {
  if (LISTS.includes(field)) return Array.isArray(value) ? value.map(textOf) : [];
  return TEXTS.includes(field) ? textOf(value) : value;
}

/**
 * The slides to show of a deck that was written by a machine: what is no slide is left out, and texts and lists are
 * such. Whatever else a slide carries stays with it.
 */
export const slidesOf = ({ slides }: SlidesDeck) =>
  (slides as unknown[]).flatMap((slide) =>
    slide && typeof slide === 'object' && !Array.isArray(slide)
      ? (Object.fromEntries(
          Object.entries(slide).map(([field, value]) => [field, asRead(field, value)]),
        ) as Slide)
      : [],
  );

/** What stands out on a slide: its own colour, or that of its deck's theme. */
export const accentOf = ({ accent = '' }: Slide, theme: string) =>
  /^#[\da-f]{6}$/i.test(accent) ? accent : getSlidesThemeTokens(theme).accent;

/** What stands under a slide's title where there is room for one line. */
export function slideSummaryLine({ layout, title = '', subtitle, bullets, left, quote = '', html }: Slide) {
  const first = (layout === 'two-column' ? left : bullets)?.[0] || title;
  const lines: Partial<Record<string, string>> = {
    cover: [title, subtitle].filter(Boolean).join(' · '),
    bullets: first,
    summary: first,
    'two-column': first,
    quote: clip(quote, 80, '…'),
    custom: title || clip(wordsIn(html), 80, '…'),
  };
  return lines[layout] ?? '';
}
