const ENTITIES = [
  ['&nbsp;', ' '],
  ['&amp;', '&'],
  ['&lt;', '<'],
  ['&gt;', '>'],
  ['&quot;', '"'],
] as const;

/** A question's HTML as one line of plain text, for lists, previews and reading aloud. */
export function stripHtmlForPreview(html?: string | null) {
  let text = (html ?? '').replace(/<\/?(p|div|br|li)\b[^>]*>/gi, ' ').replace(/<[^>]*>/g, '');
  for (const [entity, character] of ENTITIES) text = text.replaceAll(entity, character);
  return text.replace(/\s+/g, ' ').trim();
}
