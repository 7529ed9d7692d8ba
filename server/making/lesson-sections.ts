import { inPieces, openingWords } from './pieces';
import type { Section } from './study/section';
import { sectionsOf } from './study/sections';
import { lengthOf } from './study/sentences';

/** Where lessons would be longer than this, the sections within have their own. */
export const LONG = 2400;
const CONTENTS = /^(?:目\s*[录次]|[图表]\S{0,2}目录|(?:table of )?contents|list of (?:tables|figures))$/i;
const PAGE_NUMBER = /^[ivxl]+$/;
/** Longer than any entry, or a sentence. */
const PROSE = /^(?!.*(?:[.…] ?){4})(?:.{120}|.{60,}[.!?]$|.{30,}[。！？]$)/;

/** All that a document says, without its list of contents, in sections of which none is too long for a lesson. */
export function lessonSections(pages: string[]) {
  const told = withoutEntries(together(sectionsOf(pages)).map(withoutContents));
  const sections = told.flatMap((section) => cut(section, pages));
  return sections.length > 1 ? sections.map(withOpening) : sections;
}

/** A text without headings comes in short stretches, of which a lesson takes several. */
function together(sections: Section[]) {
  const joined: Section[] = [];
  for (const section of sections) {
    const last = joined.at(-1);
    if (last?.isOpening && section.isOpening)
      joined[joined.length - 1] = { ...last, text: `${last.text}\n${section.text}` };
    else joined.push(section);
  }
  return joined;
}

const withOpening = (section: Section) =>
  section.isOpening ? { ...section, title: openingWords(section.text) } : section;

const wordsIn = (title: string) => title.replace(/[^\p{L}\p{N}]/gu, '');

/** What has nothing below it and stands again elsewhere is of a list of contents, or heads a page. */
function withoutEntries(sections: Section[]) {
  const told = new Set(sections.flatMap(({ title, text }) => (text ? wordsIn(title) : [])));
  return sections.filter(({ title, text, level }, place) => {
    const isLast = (sections[place + 1]?.level ?? 0) <= level;
    const words = wordsIn(title);
    return text || !isLast || !(told.has(words) || told.has(words.replace(/\d+$/, '')));
  });
}

/** Of a list of contents only what is said below its entries is left, and the number of a page names nothing. */
function withoutContents(section: Section): Section {
  if (PAGE_NUMBER.test(section.title)) return { ...section, title: '' };
  if (!CONTENTS.test(section.title)) return section;
  const lines = section.text.split('\n');
  const end = lines.findIndex((line) => PROSE.test(line));
  return { ...section, title: '', text: end < 0 ? '' : lines.slice(end).join('\n') };
}

/** A section that is far too long for one lesson goes on in others without a heading, below it. */
function cut(section: Section, pages: string[]): Section[] {
  const count = Math.ceil(lengthOf(section.text) / LONG - 0.3);
  if (count < 2) return [section];
  let { page } = section;
  let from = 0;
  return inPieces(section.text, count).map(({ begin, text }, order) => {
    if (!order) return { ...section, text };
    for (let place = page; place <= pages.length; place++) {
      const at = pages[place - 1]?.indexOf(begin, place === page ? from : 0) ?? -1;
      if (at < 0) continue;
      [page, from] = [place, at];
      break;
    }
    return { ...section, title: '', level: section.level + Number(!section.isOpening), page, text };
  });
}

/** On which page each section ends. */
export const lastPagesOf = (sections: Section[], pages: string[]) =>
  new Map(sections.map((section, place) => [section, lastPage(sections[place + 1], pages)]));

/** Where a section ends that comes before this one, which may begin at the top of its page. */
function lastPage(next: Section | undefined, pages: string[]) {
  if (!next) return pages.length;
  const [line = ''] = (pages[next.page - 1] ?? '').trimStart().split('\n', 1);
  const isAtTop = (next.title && !next.isOpening && line.includes(next.title)) || next.text.startsWith(line);
  return isAtTop ? next.page - 1 : next.page;
}
