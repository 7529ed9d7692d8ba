import { TAG } from '@/lib/tags';

/** Plain text as the HTML of a question. */
export const htmlOf = (text: string) =>
  text
    .trim()
    .replaceAll('&', '&amp;')
    .replaceAll('<', '&lt;')
    .replaceAll('>', '&gt;')
    .replace(/\r?\n/g, '<br>');

/** What somebody typed, which may already be HTML. */
export const typedHtml = (text: string) => (text.search(TAG) < 0 ? htmlOf(text) : text.trim());
