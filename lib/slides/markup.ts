import { Parser } from 'htmlparser2';

/** Text as it stands in a page, and between the quotes of an attribute. */
export const escapeHtml = (text: string) =>
  text
    .replaceAll('&', '&amp;')
    .replaceAll('<', '&lt;')
    .replaceAll('>', '&gt;')
    .replaceAll('"', '&quot;')
    .replaceAll("'", '&#39;');

/** What `escapeHtml` was given. */
const unescapeHtml = (text: string) =>
  text
    .replaceAll('&#39;', "'")
    .replaceAll('&quot;', '"')
    .replaceAll('&gt;', '>')
    .replaceAll('&lt;', '<')
    .replaceAll('&amp;', '&');

const BANNED = new Set('script style iframe object embed link meta form base'.split(' '));
/** They would reach beyond their slide; what stands in them is shown. */
const OUTER = new Set('html head body plaintext'.split(' '));
const EMPTY = new Set('br img hr col wbr source area input track'.split(' '));
const NAME = /^[a-z][\w:.-]*$/;
const isWritten = (tag: string) => NAME.test(tag) && !OUTER.has(tag);
const ADDRESS = /(^|:)(href|src|action|formaction|data|poster|values|from|to)$/;
const RUNS = /^(javascript|vbscript|data:text\/html)/i;
/** Blanks and control characters within a scheme make no difference to a browser. */
const runs = (address: string) => RUNS.test([...address].filter((character) => character > ' ').join(''));

/**
 * The markup of a slide that a machine wrote, without what could run or lead out of its page. It is read and written
 * anew: a tag that only comes about once another has been taken out of it stays text.
 */
export function sanitizeCustomHtml(html: string | null | undefined) {
  let clean = '';
  let banned = 0;
  const parser = new Parser({
    onopentag(tag, attributes) {
      if (BANNED.has(tag)) banned++;
      if (banned || !isWritten(tag)) return;
      const written = Object.entries(attributes)
        .filter(([name]) => NAME.test(name) && !name.startsWith('on'))
        .map(([name, value]) => ` ${name}="${escapeHtml(ADDRESS.test(name) && runs(value) ? '#' : value)}"`);
      clean += `<${tag}${written.join('')}>`;
    },
    ontext(text) {
      if (!banned) clean += escapeHtml(text);
    },
    onclosetag(tag) {
      if (BANNED.has(tag)) banned--;
      else if (!banned && isWritten(tag) && !EMPTY.has(tag)) clean += `</${tag}>`;
    },
  });
  parser.end(html ?? '');
  return clean;
}

/** The words of such markup, in one line. */
export const wordsIn = (html: string | null | undefined) =>
  unescapeHtml(sanitizeCustomHtml(html).replace(/<[^>]*>/g, ' '))
    .replace(/\s+/g, ' ')
    .trim();

const BANNED_RULES: [RegExp, string][] = [
  [/@import[^;]*;?/gi, ''],
  [/expression\s*\([^)]*\)?/gi, ''],
  [/url\(\s*(['"]\s*)?javascript:[^)]*\)?/gi, 'url(#)'],
  [/<\/\s*style[^>]*>?/gi, ''],
];
/** What is left after a removal can form a banned word again. Whoever nests them deeper than this means harm. */
const MOST_ROUNDS = 20;

/** Drops closing braces that close nothing: they would end the block around these rules. Quoted ones are text. */
function withoutStrayEnds(css: string) {
  let depth = 0;
  return css.replace(/"[^"\n]*"|'[^'\n]*'|[{}]/g, (found) => {
    if (found === '{') depth++;
    else if (found === '}') return depth && depth-- ? found : '';
    return found;
  });
}

/** The rules of such a slide, without what loads others, runs, or ends the block that holds them. */
export function sanitizeCustomCss(css: string | null | undefined) {
  let clean = css ?? '';
  for (let round = 0; round < MOST_ROUNDS; round++) {
    const before = clean;
    for (const [rule, by] of BANNED_RULES) clean = clean.replace(rule, by);
    if (clean === before) return withoutStrayEnds(clean);
  }
  return '';
}
