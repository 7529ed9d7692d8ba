import { BOLD, headOf } from '@/lib/markdown';
import { withRaisedDigits } from '@/lib/practice/raised';
import { TAG } from '@/lib/tags';

/** Code, and comments, which may hold some; one without an end is none. */
const CODE = /(```[\s\S]*?```|`[^`\n]*`|<!--[\s\S]*?(?:-->|$))/;
const COMMENT = /^<!--[\s\S]*-->$/;
const HEADING = /^[ \t]*<h([1-6])(?=[\s>])/gim;
/** Terms that share an explanation, which follows. */
const TERMS = /(?:<dt(?:\s[^<>]{0,300})?>(?:(?!<\/?d[dt])[\s\S]){1,300}<\/dt>\s{0,300}){1,9}(?=<dd[\s>])/gi;
const BREAK = /<br\s*\/?>/gi;

const PICTURE = /!\[[^[\]]{0,300}\]\([^()\s]{0,2000}\)/g;
/** The address alone goes, and with it what only leads to a place in the same text: "[⬆](#top)". */
const LINK = /\[([^[\]]{0,300})\]\((#?)[^()]{0,2000}\)/g;

const LINKED_CODE = /\[(`[^`\n]{1,300}`)\]\([^()\s]{0,2000}\)/g;

/** What tags leave behind. */
const EMPTY_LINES = /\n(?:[^\S\n]*\n){2,}/g;

function headed(terms: string) {
  const words = terms.split(/<\/dt>/i).flatMap((term) => term.replace(TAG, '').trim() || []);
  const head = headOf(words);
  return head ? `\n\n${BOLD}${head}${BOLD}\n` : `\n\n${words.join('\n')}\n`;
}

const withoutLinks = (text: string) =>
  text
    .replace(PICTURE, '')
    .replace(LINK, (_, words, isWithin) => (isWithin && !/[\p{L}\p{N}]/u.test(words) ? '' : words));

/** A text in Markdown without the tags that some hold for their looks, and its links as words. Code keeps its own. */
export const withoutTags = (markdown: string) =>
  markdown
    .replace(LINKED_CODE, '$1')
    .split(CODE)
    .map((part, place) =>
      place % 2
        ? part.replace(COMMENT, '')
        : withoutLinks(
            withRaisedDigits(part)
              .replace(HEADING, (tag, rank) => `${'#'.repeat(Number(rank))} ${tag}`)
              .replace(BREAK, ' ')
              .replace(TERMS, headed)
              .replace(TAG, '')
              .replace(EMPTY_LINES, '\n\n')
              .replaceAll('&nbsp;', ' '),
          ),
    )
    .join('');
