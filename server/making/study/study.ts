import { grouped } from '@/lib/grouped';
import { type Fact, givesAway, type Told } from './fact';
import { isGlossary, termsOf } from './glossary';
import { kindOf } from './kind';
import { labelledIn } from './labels';
import { announcedBy, rowsIn } from './lists';
import { statedBy, withOthers } from './prose';
import type { Section } from './section';
import { aboveOf, isAside, nameOf, sectionsOf, subjectOf, TELLS, telling } from './sections';
import {
  allIn,
  isHeadline,
  listsIn,
  type Passage,
  passagesOf,
  sentencesOf,
  withoutRemarks,
} from './sentences';
import { isOfManual } from './statements';
import { cellsIn, rowIn } from './tables';
import { isEnglish } from './words';

/** A text as somebody knows it who has studied it. */
export type Study = {
  /** All but the exercises. */
  sections: Section[];
  facts: Fact[];
  /** It tells how a program is used. */
  isManual: boolean;
};

/** Programs and addresses are in English everywhere. */
const NO_WORDS = /```[^`]*```|[:/@\\_=][!-~]+/g;

/** Why a text is of no use "出题", and what is. */
export function whyNothing({ sections, isManual }: Study, what: string) {
  const text = sections.map((section) => section.text.replace(NO_WORDS, '')).join('');
  const isForeign =
    (text.match(/\p{Script=Han}/gu)?.length ?? 0) < (text.match(/[A-Za-zÀ-ɏ]{2,}/g)?.length ?? 0);
  const reason = isForeign ? '里中文很少，' : isManual ? '讲的多是软件，' : '里';
  return `这份资料${reason}没找到有把握${what}的内容。最有把握的是概念的定义、小表格和单词表`;
}

/** "工业革命的影响：", but not "他的影响包括：" */
function headIn(lead: string) {
  const head = withoutRemarks(lead).replace(/（[^（）]*）|[：:]$/g, '');
  return isHeadline(head) && !isAside(head) && !/(?:有|是|为|括|下|如|于|注意|其中)$/.test(head)
    ? nameOf(head.replace(/[【】]/g, ''))
    : '';
}

/** What only shows how something is done is nothing to learn by heart. */
const EXAMPLES = /^(?:示例|举例|例子)[：:]?$/;

/** Whoever has to name more at once learns none. */
const MOST_POINTS = 8;

/** So much fits on a card. */
const LONGEST = 300;

/** A line of notes, and no sentence of a book. */
const LONGEST_NOTE = 25;

/** It asks, tells its reader what to do and when, leads elsewhere, or speaks of the document itself. */
const NO_POINT =
  /[?？您你咱]|我(?!国)|^(?:周|星期|[今明后]天)|[：:]$|\w\.\w+\/|@|^[图表]\s?[\dA-Z]|[见阅](?:第|图|表|附录)|[下如]图|^(?:这是|以下是|举个例|\d+\.\d)|本(?:文|书|手册|文档|教程|指南)(?!字|化|法)/;

/** All that is said below a heading. */
function saidOn(title: string, whole: string, passages: Passage[]): Told[] {
  const subject = withoutRemarks(title);
  const items = passages
    .flatMap(allIn)
    .flatMap(({ text, isItem }) => (isItem ? (rowIn(text) ?? text) : sentencesOf(text)));
  // "文件名 描述" heads a table.
  const isNamed =
    isHeadline(subject) && /^(?!.*\p{Script=Han}\s+\p{Script=Han}).*\p{Script=Han}{2}/u.test(subject);
  if (
    !isNamed ||
    items.length < 2 ||
    items.length > MOST_POINTS ||
    items.join('').length > LONGEST ||
    items.some((item) => NO_POINT.test(item) || !/\p{Script=Han}/u.test(item)) ||
    // What is asked one by one isn't asked as a whole.
    labelledIn(passages, subject, 'notes').length
  )
    return [];
  const isPlain = !isHeadline(whole) || subject.includes(whole);
  // What several lines say is known by its heading only where that tells what to name.
  const isTold =
    TELLS.test(subject) || passages.every(({ text, isItem }) => isItem || text.length <= LONGEST_NOTE);
  if (!isTold) return [];
  const question = `简述${isPlain ? '' : `“${whole}”的`}“${subject}”${TELLS.test(subject) ? '' : '的要点'}。`;
  return [{ text: subject, question, items, isPart: true }];
}

/** The same of a whole section, or of each line that heads others in notes: "串联". */
function partsIn(section: Section, sections: Section[], passages: Passage[]): Told[] {
  const heads = passages.filter(({ text, below }) => below.length > 1 && headIn(text));
  if (heads.length) return heads.flatMap(({ text, below }) => saidOn(headIn(text), '', below));
  // What stands before the first part of a chapter only leads to it.
  if ((sections[sections.indexOf(section) + 1]?.level ?? 0) > section.level) return [];
  const above = aboveOf(section, sections);
  return saidOn(
    subjectOf(section, sections) ?? '',
    nameOf((above && subjectOf(above, sections)) ?? ''),
    passages,
  );
}

export function study(pages: string[], firstPage = 1): Study {
  const sections = telling(sectionsOf(pages, firstPage));
  const read = sections
    .filter(({ isMistaken }) => !isMistaken)
    .map((section) => ({ section, passages: passagesOf(section.text) }));
  const { trust, isManual } = kindOf(read.flatMap(({ passages }) => passages.flatMap(allIn)));
  const terms = termsOf(sections);
  const seen = new Set<string>();
  const isNew = (about: string) => !seen.has(about) && !!seen.add(about);
  const facts = read
    .flatMap(({ section, passages }): (Told & { section: Section })[] => {
      const term = terms.get(section);
      if (term) return [{ ...term, section }];
      const lists = listsIn(passages);
      const glossary = section.isOpening ? (aboveOf(section, sections)?.title ?? '') : '';
      const subject = subjectOf(section, sections) ?? (isGlossary(glossary) ? glossary : '');
      const rows = lists.flatMap(({ items, lead }) => {
        if (EXAMPLES.test(lead)) return [];
        const head = headIn(lead) || subject;
        return [...cellsIn(items, head), ...rowsIn(items, head, trust)];
      });
      const told = [
        ...rows,
        ...passages.flatMap(allIn).flatMap(announcedBy),
        ...lists.flatMap((list) => list.items.flatMap((passage) => statedBy(passage, list))),
        ...(rows.some(({ items }) => !items) ? [] : partsIn(section, sections, passages)),
      ];
      return told.map((fact) => ({ ...fact, section }));
    })
    .filter(({ text, definition }) => isNew(definition?.name ?? text));
  const asked = grouped(facts, ({ question }) => question);
  const isSure = ({ text, question, definition, isAlone }: Told) =>
    // What is said of a program holds for what its reader is doing, but for what its words mean.
    (isManual ? isAlone && definition?.isSure : trust !== 'book' || !isOfManual(text)) &&
    // "悬念点" is said something else of in each of several parts.
    (!question || asked.get(question)?.length === 1);
  return {
    sections,
    isManual,
    facts: withOthers(facts).map((fact, place) => ({
      ...(isSure(fact) ? withoutHelp(fact) : { text: fact.text, section: fact.section }),
      place,
    })),
  };
}

/** "…叫做惯性，牛顿第一定律也叫做惯性定律", "杜甫与李白合称李杜": what the rest names is no longer asked for. */
function withoutHelp<Fact extends Told>({ answer, ...fact }: Fact) {
  const { text = '', at = 0 } = answer ?? {};
  const rest = fact.text.slice(0, at) + fact.text.slice(at + text.length);
  const isTold = isEnglish(text)
    ? givesAway(rest, text)
    : rest.includes(text.slice(0, 2)) || [...text].every((letter) => rest.includes(letter));
  return isTold ? fact : { ...fact, answer };
}
