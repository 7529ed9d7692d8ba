const ENTITIES = [
  ['&nbsp;', ' '],
  ['&amp;', '&'],
  ['&lt;', '<'],
  ['&gt;', '>'],
  ['&quot;', '"'],
] as const;

/** As far as each tag that begins has an end: there a pattern for whole tags never searches the rest in vain. */
export const withWholeTags = (html: string) => html.slice(0, html.lastIndexOf('>') + 1);

function replaceTags(html: string, tags: RegExp, by: string) {
  const whole = withWholeTags(html);
  return whole.replace(tags, by) + html.slice(whole.length);
}

/** A question's HTML as one line of plain text, for lists, previews and reading aloud. */
export function stripHtmlForPreview(html?: string | null) {
  let text = replaceTags(html ?? '', /<\/?(p|div|br|li)\b[^>]*>/gi, ' ');
  text = replaceTags(text, /<[^>]*>/g, '');
  for (const [entity, character] of ENTITIES) text = text.replaceAll(entity, character);
  return text.replace(/\s+/g, ' ').trim();
}
