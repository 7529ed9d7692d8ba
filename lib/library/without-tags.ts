/** Code, and comments, which may hold some; one without an end is none. */
const CODE = /(```[\s\S]*?```|`[^`\n]*`|<!--[\s\S]*?(?:-->|$))/;
const COMMENT = /^<!--[\s\S]*-->$/;
const HEADING = /^[ \t]*<h([1-6])(?=[\s>])/gim;
/** "a < b" is none, nor is "a<b and c>d". */
const TAG = /<\/?[a-z][a-z\d]*(?:\s+[\w:-]+\s*=\s*(?:"[^"<>]*"|'[^'<>]*'|[^\s"'<>]+))*\s*\/?>/gi;

/** A text in Markdown without the tags that some hold for their looks. Code keeps its own. */
export const withoutTags = (markdown: string) =>
  markdown
    .split(CODE)
    .map((part, place) =>
      place % 2
        ? part.replace(COMMENT, '')
        : part.replace(HEADING, (tag, rank) => `${'#'.repeat(Number(rank))} ${tag}`).replace(TAG, ''),
    )
    .join('');
