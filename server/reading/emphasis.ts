/**
 * Papers show the right option, or what fills a gap, in another colour, in bold or underlined. In a paper such words
 * stand between two of these, which nobody sees.
 */
export const STRONG = '\u2060';

const OPTION = /(?:^|[>\s\u2003])[(（]?B\s*[.．、)）]/g;
const isPaper = (text: string) => (text.match(OPTION)?.length ?? 0) > 1 || /填空|试[题卷]|答案/.test(text);

/** Grey is for remarks. */
const COLOURED = /<w:(?:highlight |color w:val="(?!auto|(\w\w)\1\1))/i;
const UNDERLINED = /<w:u w:val="(?!none)/;
const RUN = /<w:r(?:\s[^<>]*)?>(?:(?!<\/?w:r>)[\s\S])*<\/w:r>/g;
const WORDS = /(<w:t(?:\s[^<>]*)?>)([^<]*)(?=<\/w:t>)/g;

/** A Word document with these words marked, and with lines for gaps, which are underlined blanks. */
export function withMarkedRuns(xml: string) {
  if (!isPaper(xml.replace(/<[^<>]*>/g, ' '))) return xml;
  return xml.replace(RUN, (run) => {
    const isUnderlined = UNDERLINED.test(run);
    if (!isUnderlined && !COLOURED.test(run)) return run;
    return run.replace(WORDS, (_, tag, words) => {
      if (words.trim()) return tag + STRONG + words + STRONG;
      return tag + (isUnderlined ? '____' : words);
    });
  });
}

const ELEMENT = /<(b|strong|u|mark|em|font|span)(\s[^<>]*)?>([^<>]+)(?=<\/\1>)/gi;
const SHOWS = /color\s*[:=]\s*["']?\s*(?!#?(?:000|333|666|999|black|gr[ae]y|inherit))|background/i;

/** The same of a web page. */
export const withMarkedElements = (html: string) =>
  isPaper(html)
    ? html.replace(ELEMENT, (all, name, attributes = '', words) =>
        !words.trim() || (/^(?:font|span)$/i.test(name) && !SHOWS.test(attributes))
          ? all
          : `<${name}${attributes}>${STRONG}${words.replaceAll(STRONG, '')}${STRONG}`,
      )
    : html;
