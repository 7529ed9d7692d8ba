const ENTITIES = [
  ['&nbsp;', ' '],
  ['&amp;', '&'],
  ['&lt;', '<'],
  ['&gt;', '>'],
  ['&quot;', '"'],
] as const;

function replaceTags(html: string, tags: RegExp, by: string) {
  // As far as each tag that begins has an end: there a pattern for whole tags never searches the rest in vain.
  const whole = html.slice(0, html.lastIndexOf('>') + 1);
  return whole.replace(tags, by) + html.slice(whole.length);
}

/** As in HTML, a wide blank stays: an answer is to be written there. */
const SPACES = /[ \t\r\n\f]+/g;

function linesOf(html?: string | null) {
  const text = (html ?? '').replace(SPACES, ' ');
  return replaceTags(text, /<\/?(p|div|br|li)\b[^>]*>/gi, '\n')
    .split('\n')
    .map(withoutMarks)
    .filter(Boolean);
}

function withoutMarks(line: string) {
  let text = replaceTags(line, /<[^>]*>/g, '');
  for (const [entity, character] of ENTITIES) text = text.replaceAll(entity, character);
  return text.replace(SPACES, ' ').trim();
}

/** A question's HTML as one line of plain text, for lists, previews and reading aloud. */
export const stripHtmlForPreview = (html?: string | null) => linesOf(html).join(' ');
