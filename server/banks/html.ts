import { withWholeTags } from '@/lib/practice/preview-text';

const TAG = /<\/?(p|div|br|img|strong|b|em|i|u|ul|ol|li|span|a|sub|sup)\b[^>]*>/i;

/** Plain text as the HTML of a question. */
export const htmlOf = (text: string) =>
  text
    .trim()
    .replaceAll('&', '&amp;')
    .replaceAll('<', '&lt;')
    .replaceAll('>', '&gt;')
    .replace(/\r?\n/g, '<br>');

/** What somebody typed, which may already be HTML. */
export const typedHtml = (text: string) => (TAG.test(withWholeTags(text)) ? text.trim() : htmlOf(text));
