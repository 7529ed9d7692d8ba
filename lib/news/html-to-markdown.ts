/**
 * Rewrites HTML by a chain of regular expressions, each working on what the one before left.
 * Patterns made here capture the name first and the content second, which the replacements count
 * on; a match ends at the first closing tag of the same name.
 */
const element = (names: string) =>
  new RegExp(`<\\s*(${names})(?:\\s[^>]*)?>([\\s\\S]*?)<\\s*/\\s*\\1\\s*>`, 'gi');
const tag = (names: string) => new RegExp(`<\\s*/?\\s*(?:${names})(?:\\s[^>]*)?/?\\s*>`, 'gi');

const ENTITIES: [RegExp, string][] = [
  [/&nbsp;/g, ' '],
  [/&lt;/g, '<'],
  [/&gt;/g, '>'],
  [/&quot;/g, '"'],
  [/&#39;/g, "'"],
  // Last, so that what was written as text stays text.
  [/&amp;/g, '&'],
];

/** An article's HTML in the Markdown that the app draws: links and pictures become words. */
export function htmlToMarkdown(html: string) {
  // Order matters: `pre` drops its inner `code` tags before those would get backticks, pictures
  // with an alt go before the rest, and unknown tags are stripped last.
  const markdown = html
    .replace(element('pre'), (_, __, code: string) => `\n\`\`\`\n${code.replace(tag('code'), '')}\n\`\`\`\n`)
    .replace(tag('br'), '\n')
    .replace(/<\s*\/\s*p\s*>/gi, '\n\n')
    .replace(/<\s*\/\s*div\s*>/gi, '\n')
    .replace(element('h[1-6]'), (_, name: string, text: string) => {
      const level = Math.min(3, Number(name.slice(1)));
      return `\n${'#'.repeat(level)} ${text}\n\n`;
    })
    .replace(element('li'), '- $2\n')
    .replace(tag('ul|ol'), '\n')
    .replace(element('strong|b'), '**$2**')
    .replace(element('em|i'), '*$2*')
    .replace(element('code'), '`$2`')
    .replace(/<\s*a\s[^>]*?href\s*=\s*"([^"]*)"[^>]*>([\s\S]*?)<\s*\/\s*a\s*>/gi, '$2（$1）')
    .replace(/<\s*img\s[^>]*?alt\s*=\s*"([^"]*)"[^>]*>/gi, '\n[图片：$1]\n')
    .replace(tag('img'), '\n[图片]\n')
    .replace(/<[^>]*>/g, '');
  // Entities wait until the tags are gone, or a written `&lt;b&gt;` would be stripped as one.
  return ENTITIES.reduce((text, [entity, character]) => text.replace(entity, character), markdown)
    .replace(/\n{3,}/g, '\n\n')
    .trim();
}
