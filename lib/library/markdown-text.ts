import { BOLD, headOf, outsidePrograms } from '@/lib/markdown';
import { withMarkedTitles } from './underlined';
import { unwrapped } from './unwrapped';
import { withoutTags } from './without-tags';

/** What programs that publish a text are told at its beginning: its title, its author, its tags. */
const ABOUT =
  /^\s*---[^\S\n]*\n((?:(?:[\w-]{1,40}:|[^\S\n]|- |#).*\n|\n){1,100})(?:---|\.\.\.)[^\S\n]*(?:\n|$)/;
const TITLE = /^title:[^\S\n]*(["']?)(.+)\1[^\S\n]*$/m;

function withTitle(text: string) {
  const [all = '', about = ''] = ABOUT.exec(text) ?? [];
  const title = TITLE.exec(about)?.[2];
  const rest = text.slice(all.length);
  return title && !/^# /m.test(rest) ? `# ${title}\n\n${rest}` : rest;
}

const NAME = '\\[((?:`[^`\\n]{1,300}`|[^[\\]`]){0,300})\\]';
/** "[主页]: https://a.cn", which links of that name lead to. */
const ADDRESS = new RegExp(
  `^ {0,3}${NAME}:[^\\S\\n]*<?(?:[a-z]+:|[!-~]*[/#]|[!-~]+\\.(?:md|html?)\\b)[!-~]*(?:[^\\S\\n]+["'(].*)?\\s*$`,
  'gim',
);
/** "[主页][home]", "[主页][]", "[主页]"; and code, which may look like them. */
const LINK = new RegExp(`\`[^\`\\n]+\`|${NAME}(?:${NAME}|(?![[(]))`, 'g');
/** May stand in place of a link's words. */
const PICTURE = new RegExp(`!${NAME}(?:${NAME})?(?!\\()`, 'g');
const nameOf = (words: string) => words.replace(/\s+/g, ' ').trim().toLowerCase();

/** Links as words, where their addresses stand elsewhere in the text. */
function withoutAddresses(text: string) {
  const names = new Set<string>();
  const rest = outsidePrograms(text, (part) =>
    part.replace(ADDRESS, (_, name) => {
      names.add(nameOf(name));
      return '';
    }),
  );
  const leads = (words: string, name?: string) => names.has(nameOf(name || words));
  return outsidePrograms(rest, (part) =>
    part
      .replace(PICTURE, (picture, words, name) => (leads(words, name) ? '' : picture))
      .replace(LINK, (link, words, name) => (words !== undefined && leads(words, name) ? words : link)),
  );
}

const NOTE = /^\[(\^[^\]\s]{1,50})\]:[^\S\n]*/gm;
const MARK_OF_NOTE = /\[(\^[^\]\s]{1,50})\]/g;

/** Footnotes as a list. */
function withNotes(text: string) {
  const names = new Set(Array.from(text.matchAll(NOTE), ([, name]) => name));
  return outsidePrograms(text, (part) =>
    part.replace(NOTE, '- ').replace(MARK_OF_NOTE, (mark, name) => (names.has(name) ? '' : mark)),
  );
}

/** "术语" above ":   解释". */
const TERM = /^(?![ \t:])(.{1,100})\n(?:[^\S\n]*\n)? {0,3}:[^\S\n]+(?=\S)/gm;
const MORE = /^ {0,3}:[^\S\n]+(?=\S)/gm;

/** Terms head their explanations. */
const withTerms = (text: string) =>
  outsidePrograms(text, (part) =>
    part
      .replace(TERM, (_, term) => `${headOf([term]) ? BOLD + headOf([term]) + BOLD : term}\n`)
      .replace(MORE, ''),
  );

/** A backslash that only ends its line. */
const withoutBreaks = (text: string) => outsidePrograms(text, (part) => part.replace(/(?<!\\)\\$/gm, ''));

/** What a text in Markdown says, with a line for each paragraph. */
export function markdownText(text: string) {
  const marked = withTerms(withNotes(withMarkedTitles(withTitle(text.replaceAll('\r\n', '\n')))));
  // Links and tags make lines full, and go last.
  return withoutTags(withoutAddresses(withoutBreaks(unwrapped(marked))));
}
