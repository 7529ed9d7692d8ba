import { BOLD } from '@/lib/markdown';

const TAG = /<[^<>]*>/g;
const OPTION = /(?:^|[>\s\u2003])[(（]?B\s*[.．、)）]/g;
function isPaper(document: string) {
  const text = document.replace(TAG, ' ');
  return (text.match(OPTION)?.length ?? 0) > 1 || /填空|试[题卷]|答案/.test(text);
}

/** What "B. 北京" has in common with "D. 广州". */
const beginningOf = (line: string) =>
  line
    .replace(TAG, '')
    .trim()
    .replace(/\p{Script=Han}+/gu, '字')
    .replace(/[\d①-⑳]+/g, '0')
    .replace(/[A-Z]/g, 'A')
    .slice(0, 2);

/** What so much of the lines wears that begin alike stresses none of their words. */
const USUAL = 0.8;
const WORDS = /(?<=<(?!\/w:|w:(?!t\b))[^<>]*>)[^<>]+/g;
/** One word may stand in several parts. */
const WITHIN = /\*\*((?:<[^<>]*>)+)\*\*/g;
const [UNDERLINED, BLANKS] = [/<(?:w:)?u\b/i, /^(?:\s|&nbsp;){2,}$/];

/**
 * Papers show the right option, or what fills a gap, in another colour, in bold or underlined. Such words are marked as
 * bold ones are in Markdown, and underlined blanks become the lines that they are.
 */
function withMarked(text: string, lineEnd: RegExp, part: RegExp, lookOf: (part: string) => string) {
  const lines = text.split(lineEnd).map((line) => ({ line, beginning: beginningOf(line) }));
  const lengths = new Map<string, number>();
  const lengthOf = (name: string) => lengths.get(name) ?? 0;
  const count = (name: string, words: string) =>
    lengths.set(name, lengthOf(name) + words.replace(/<[^<>]*>|\s/g, '').length);
  for (const { line, beginning } of lines) {
    count(beginning, line);
    for (const [one] of line.matchAll(part)) count(beginning + lookOf(one), one);
  }
  const marked = (one: string, beginning: string) => {
    const look = lookOf(one);
    if (!look) return one;
    const isUsual = lengthOf(beginning + look) > USUAL * lengthOf(beginning);
    return one.replace(WORDS, (words) => {
      if (BLANKS.test(words)) return UNDERLINED.test(look) ? '____' : words;
      return isUsual ? words : words.replaceAll(BOLD, '').replace(/\S(?:.*\S)?/s, `${BOLD}$&${BOLD}`);
    });
  };
  return lines
    .map(({ line, beginning }) => line.replace(part, (one) => marked(one, beginning)).replace(WITHIN, '$1'))
    .join('');
}

const RUN = /<w:r(?:\s[^<>]*)?>(?:(?!<\/?w:r[\s>])[\s\S])*<\/w:r>/g;
const STANDS_OUT = /<w:(?:highlight|color|u) w:val="(?!none|auto)\w+/gi;
/** So are remarks, and what isn't quite black. */
function isGrey(look: string) {
  const shades = /color.*"(..)(..)(..)$/.exec(look)?.slice(1) ?? [];
  const [least = 0, , most = 255] = shades
    .map((shade) => Number.parseInt(shade, 16))
    .sort((one, other) => one - other);
  return most - least < 48;
}

/** A Word document with these words marked. */
export const withMarkedRuns = (xml: string) =>
  isPaper(xml)
    ? withMarked(xml, /(?<=<\/w:p>)/, RUN, (run) =>
        (run.match(STANDS_OUT) ?? []).filter((look) => !isGrey(look)).join(),
      )
    : xml;

const ELEMENTS = ['span', 'font', 'em', 'mark', 'u', 'strong', 'b'].map(
  (name) => new RegExp(`<${name}(?:\\s[^<>]*)?>(?:(?!<\\/?${name}[\\s>])[\\s\\S])+(?=<\\/${name}>)`, 'gi'),
);
const SHOWS =
  /^<(?!font|span)|^[^>]*(?:color\s*[:=]\s*["']?\s*(?!#?(?:000|333|666|999|black|gr[ae]y|inherit))|background)/i;

/** The same of a web page, where one may stand in another. */
export const withMarkedElements = (html: string) =>
  (isPaper(html) ? ELEMENTS : []).reduce(
    (marked, element) =>
      withMarked(marked, /(?<=<\/(?:p|li|div|t[dr]|h\d)>|<br\s*\/?>)/i, element, (one) =>
        SHOWS.test(one) ? (one.match(TAG)?.[0] ?? '') : '',
      ),
    html,
  );
