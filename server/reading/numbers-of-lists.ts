/*
 * Computes the numbers of list paragraphs and puts them into the document's XML as ordinary text.
 * The numbering part gives the lists and their levels, the styles part tells which styles bring a
 * list with them, and then the paragraphs are gone through in document order, since each number
 * depends on those before it. Counts are kept by the definition that lists share, not by the list.
 * A paragraph that receives its number as text is taken out of its list, so that it isn't numbered
 * twice.
 */
import { strFromU8, strToU8, type Unzipped } from 'fflate';
import { DomUtils, parseDocument } from 'htmlparser2';
import { runOf } from './formulas';
import { numberAs } from './number-as';
import { CODE_STYLE } from './program';

/** How one level of a list counts: "第%1章", in Chinese, from 1. A legal one has digits alone, a style may belong to it. */
type Level = { text: string; format: string; start: number; style?: string; isLegal: boolean };
/** `from`: where the levels begin that begin anew. */
type List = { id: string; levels: Level[]; from: Map<number, number> };
type Place = { list: string; level: number };

type Element = ReturnType<typeof DomUtils.getElementsByTagName>[number];
const all = (name: string, within: Element | Element[]) => DomUtils.getElementsByTagName(name, within);
/**
 * The first such element at any depth counts; without one this is undefined, and callers supply
 * their own default.
 */
const valueIn = (name: string, within: Element) => all(name, within)[0]?.attribs['w:val'];

/**
 * Writes the numbers that a Word document counts by itself before the words of its paragraphs: "第一章", "（2）", "B.".
 * What reads it begins each list with 1, and gives headings none.
 */
export function writeNumbers(parts: Unzipped) {
  const [numbering, styling, text] = ['numbering', 'styles', 'document'].map(
    (name) => parts[`word/${name}.xml`],
  );
  if (!numbering || !text) return;
  const lists = listsIn(strFromU8(numbering));
  const styles = stylesIn(styling ? strFromU8(styling) : '', lists);
  // Kept by the id of the definition, so two lists with the same one go on counting together,
  // while `begun` holds the ids of the lists themselves.
  const counts = new Map<string, number[]>();
  const begun = new Set<string>();

  /** What the next paragraph there begins with. */
  function next({ list: name, level }: Place) {
    const list = lists.get(name);
    const { format, text = '', isLegal } = list?.levels[level] ?? {};
    // What stands below a mark is left to what reads it, which shows it further in.
    const isMarked = list?.levels.slice(0, level + 1).some((one) => one.format === 'bullet');
    // Returns before anything is counted, so bullets and levels without a number leave the counts
    // as they were.
    if (!list || !text || isMarked || format === 'none') return;
    const count = counts.get(list.id) ?? [];
    // A list with starts of its own cuts the shared counts back when it first appears, and not
    // again, or each of its paragraphs would restart it.
    if (!begun.has(name)) for (const anew of list.from.keys()) count.length = Math.min(count.length, anew);
    begun.add(name);
    const startOf = (at: number) => list.from.get(at) ?? list.levels[at]?.start ?? 1;
    // Forgets the deeper levels: after 1.2, a new chapter turns [1, 2] into [2], and the next
    // section is 2.1.
    count.length = Math.min(count.length, level + 1);
    // A paragraph may lie deeper than any before it; the levels skipped above it take their
    // starts, so that "%1.%2" has both numbers.
    for (let at = 0; at < level; at++) count[at] ??= startOf(at);
    count[level] = count[level] === undefined ? startOf(level) : count[level] + 1;
    counts.set(list.id, count);
    // Places in the text count from 1, levels from 0: "%2" reads `count[1]`, in the format of that
    // level unless this one is legal.
    return text.replace(/%(\d)/g, (_, at) =>
      numberAs(count[at - 1] ?? 1, isLegal ? '' : list.levels[at - 1]?.format),
    );
  }

  // An earlier state of the settings is kept within them and has a `w:pPr` of its own, whose end
  // would cut the match below short.
  const xml = strFromU8(text).replace(/<w:pPrChange[\s>][\s\S]*?<\/w:pPrChange>/g, '');
  const told = xml.replace(/<w:pPr>([\s\S]*?)<\/w:pPr>/g, (settings, within: string, at: number) => {
    const setting = (name: string) => new RegExp(`<w:${name} w:val="([^"]*)"`).exec(within)?.[1];
    const usual = styles.get(setting('pStyle') ?? '');
    // What the paragraph says itself goes before its style. A list "0" is truthy too, so it
    // overrides the style's list.
    const list = setting('numId') ?? usual?.list;
    const end = xml.indexOf('</w:p>', at);
    // Paragraphs without any text are passed over before counting, so they use up no number.
    if (!list || !/<w:t[\s>]/.test(xml.slice(at, end))) return settings;
    // Counting comes before the test for code: a paragraph in a code style moves the count on
    // though its number isn't written.
    const number = next({ list, level: Number(setting('ilvl') ?? usual?.level ?? 0) });
    if (!number || CODE_STYLE.test(setting('pStyle') ?? '')) return settings;
    const others = within.replace(/<w:numPr>[\s\S]*?<\/w:numPr>/, '');
    // Removing the list would not be enough where the style brings one; list 0 says outright that
    // there is none.
    const none = '<w:numPr><w:ilvl w:val="0"/><w:numId w:val="0"/></w:numPr>';
    // Full-width marks bring their own room, so "A．" is joined to the words while "1.1" gets a
    // space.
    return `<w:pPr>${others}${none}</w:pPr>${runOf(/[、）．]$/.test(number) ? number : `${number} `)}`;
  });
  parts['word/document.xml'] = strToU8(told);
}

function listsIn(numbering: string) {
  const { children } = parseDocument(numbering, { xmlMode: true });
  const root = children as Element[];
  // Levels are found by their position here, so they have to stand in the order of their depth.
  const kinds = new Map(
    all('w:abstractNum', root).map((kind) => [
      kind.attribs['w:abstractNumId'],
      all('w:lvl', kind).map((level) => ({
        text: valueIn('w:lvlText', level) ?? '',
        format: valueIn('w:numFmt', level) ?? 'decimal',
        start: Number(valueIn('w:start', level) ?? 1),
        style: valueIn('w:pStyle', level),
        isLegal: all('w:isLgl', level).length > 0,
      })),
    ]),
  );
  return new Map<string, List>(
    all('w:num', root).map((list) => {
      const id = valueIn('w:abstractNumId', list) ?? '';
      const from = all('w:lvlOverride', list).flatMap((level): [number, number][] => {
        const start = valueIn('w:startOverride', level);
        // The start is still a string here, so an override of "0" counts as one.
        return start ? [[Number(level.attribs['w:ilvl']), Number(start)]] : [];
      });
      return [list.attribs['w:numId'] ?? '', { id, levels: kinds.get(id) ?? [], from: new Map(from) }];
    }),
  );
}

/** The places in lists that come with a style. */
function stylesIn(styling: string, lists: Map<string, List>) {
  const places = new Map<string, Place>();
  for (const style of all('w:style', parseDocument(styling, { xmlMode: true }).children as Element[])) {
    const id = style.attribs['w:styleId'] ?? '';
    const list = valueIn('w:numId', style);
    // A level that names the style goes before the level that the style names itself; 0 is the
    // last resort.
    const level = lists.get(list ?? '')?.levels.findIndex((one) => one.style === id) ?? -1;
    if (list) places.set(id, { list, level: level < 0 ? Number(valueIn('w:ilvl', style) ?? 0) : level });
  }
  return places;
}
