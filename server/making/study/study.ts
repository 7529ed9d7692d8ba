import type { Fact, Told } from './fact';
import { announcedBy, itemsOf, rowsIn } from './lists';
import { statedBy, withOthers } from './prose';
import type { Section } from './section';
import { asksForPoints, nameOf, sectionsOf, subjectOf, telling } from './sections';
import { allIn, isHeadline, listsIn, passagesOf, sentencesOf } from './sentences';
import { isOfManual } from './statements';
import { cellsIn } from './tables';
import { isEnglish } from './words';

/** A text as somebody knows it who has studied it. */
export type Study = {
  /** All but the exercises. */
  sections: Section[];
  facts: Fact[];
};

/** Why nothing is made of a text, as "出不了有把握的题目", and what of. */
export function whyNothing(pages: string[], what: string) {
  const lines = pages.flatMap((page) => page.split('\n'));
  const reason = 2 * lines.filter(isEnglish).length > lines.filter((line) => line.trim()).length;
  return `${reason ? '英文的句子' : '这份资料'}${what}。带释义的单词表、表格，和给概念下定义的中文讲义都可以`;
}

/** Where so many sentences tell how a program is used, it is what all is about. */
const OF_MANUAL = 0.08;

export function study(pages: string[], firstPage = 1): Study {
  const sections = telling(sectionsOf(pages, firstPage));
  const read = sections
    .filter(({ isMistaken }) => !isMistaken)
    .map((section) => ({ section, passages: passagesOf(section.text) }));
  const sentences = read
    .flatMap(({ passages }) => passages.flatMap(allIn))
    .flatMap(({ text }) => sentencesOf(text));
  const isManual = sentences.filter(isOfManual).length > OF_MANUAL * sentences.length;
  const seen = new Set<string>();
  const isNew = (about: string) => !seen.has(about) && !!seen.add(about);
  const facts = read
    .flatMap(({ section, passages }) => {
      const lists = listsIn(passages);
      const subject = subjectOf(section, sections) ?? '';
      const told = [
        ...cellsIn(passages),
        ...lists.flatMap(({ items, lead }) =>
          rowsIn(items, isHeadline(lead) ? nameOf(lead.replace(/[【】]/g, '')) : subject),
        ),
        ...passages.flatMap(allIn).flatMap(announcedBy),
        // "细胞膜的功能" above nothing but a list
        ...(asksForPoints(section.title) ? itemsOf(subject, passages) : []),
        ...lists.flatMap((list) => list.items.flatMap((passage) => statedBy(passage, list))),
      ];
      return told.map((fact) => ({ ...fact, section }));
    })
    .filter(({ text, definition }) => isNew(definition?.name ?? text));
  return {
    sections,
    facts: withOthers(facts).map((fact, place) => ({
      // What is said of a program holds for what its reader is doing.
      ...(isManual ? { text: fact.text, section: fact.section } : withoutHelp(fact)),
      place,
    })),
  };
}

/** "…叫做惯性，牛顿第一定律也叫做惯性定律", "杜甫与李白合称李杜": what the rest names is no longer asked for. */
function withoutHelp<Fact extends Told>({ answer, ...fact }: Fact) {
  const { text = '', at = 0 } = answer ?? {};
  const rest = fact.text.slice(0, at) + fact.text.slice(at + text.length);
  const isTold = rest.includes(text.slice(0, 2)) || [...text].every((letter) => rest.includes(letter));
  return isTold ? fact : { ...fact, answer };
}
