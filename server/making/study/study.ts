import type { Fact } from './fact';
import { announcedBy, itemsOf, rowsIn } from './lists';
import { statedBy, withOthers } from './prose';
import type { Section } from './section';
import { asksForPoints, sectionsOf, subjectOf, telling } from './sections';
import { allIn, listsIn, passagesOf, sentencesOf } from './sentences';
import { isGuiding, isOfProgram } from './statements';
import { cellsIn } from './tables';

/** A text as somebody knows it who has studied it. */
export type Study = {
  /** All but the exercises. */
  sections: Section[];
  facts: Fact[];
  /** It tells its reader what to do, and little that is to be learnt. */
  isGuide: boolean;
};

/** Why nothing can be made of a text, as "能出题". */
export const whyNothing = ({ isGuide }: Study, wish: string) =>
  isGuide
    ? `这份资料主要在教人怎么操作，没有${wish}的定义或表格`
    : `资料里的完整句子太少，没有${wish}的定义、数据或表格`;

/** A guide speaks to its reader in so many of its sentences, and what it says holds for what they are doing. */
const GUIDING = { least: 3, share: 0.02 };
/** Where so many are of a program's own words, all is about how to use it. */
const OF_PROGRAM = 0.08;

export function study(pages: string[], firstPage = 1): Study {
  const sections = telling(sectionsOf(pages, firstPage));
  const read = sections
    .filter(({ isMistaken }) => !isMistaken)
    .map((section) => ({ section, passages: passagesOf(section.text) }));
  const sentences = read
    .flatMap(({ passages }) => passages.flatMap(allIn))
    .flatMap(({ text }) => sentencesOf(text));
  const guiding = sentences.filter(isGuiding).length;
  const isGuide =
    guiding >= Math.max(GUIDING.least, GUIDING.share * sentences.length) ||
    sentences.filter(isOfProgram).length > OF_PROGRAM * sentences.length;
  const seen = new Set<string>();
  const isNew = (about: string) => !seen.has(about) && !!seen.add(about);
  const facts = read
    .flatMap(({ section, passages }) => {
      const lists = listsIn(passages);
      const subject = subjectOf(section, sections) ?? '';
      const listed = [
        ...lists.flatMap(({ items }) => rowsIn(items, subject)),
        ...passages.flatMap(allIn).flatMap(announcedBy),
        // "细胞膜的功能" above nothing but a list
        ...(asksForPoints(section.title) ? itemsOf(subject, passages) : []),
      ];
      const told = [
        ...cellsIn(passages),
        ...(isGuide ? [] : listed),
        ...lists.flatMap((list) => list.items.flatMap((passage) => statedBy(passage, list, isGuide))),
      ];
      return told.map((fact) => ({ ...fact, section }));
    })
    .filter(({ text, definition }) => isNew(definition?.name ?? text));
  return { sections, isGuide, facts: withOthers(facts).map((fact, place) => ({ ...fact, place })) };
}
