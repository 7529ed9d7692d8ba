import type { Slide, SlidesDeck } from '@/lib/api/library';
import { stripHtmlForPreview } from '@/lib/practice/preview-text';
import { clip } from '@/lib/text';

/** The deck that a text holds, or null. What stands in its slides may be of any shape. */
export function parseSlidesDeckJson(text: string | null | undefined): SlidesDeck | null {
  try {
    const deck = JSON.parse(text ?? '');
    return deck?.version === 1 && Array.isArray(deck.slides) ? deck : null;
  } catch {
    return null;
  }
}

/** One of a deck's texts, which may have been written as something else. */
export const slideText = (value: unknown) =>
  typeof value === 'string' || typeof value === 'number' ? String(value) : '';
const firstOf = (list: unknown) => slideText(Array.isArray(list) ? list[0] : '');

/** What stands under a slide's title where there is room for one line. */
export function slideSummaryLine(slide: Slide) {
  const title = slideText(slide.title);
  const first = firstOf(slide.layout === 'two-column' ? slide.left : slide.bullets) || title;
  const lines: Partial<Record<string, string>> = {
    cover: [title, slideText(slide.subtitle)].filter(Boolean).join(' · '),
    bullets: first,
    summary: first,
    'two-column': first,
    quote: clip(slideText(slide.quote), 80, '…'),
    custom: title || clip(stripHtmlForPreview(slideText(slide.html)), 80, '…'),
  };
  return lines[slide.layout] ?? '';
}
