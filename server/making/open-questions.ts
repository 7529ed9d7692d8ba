import { htmlOf } from '../banks/html';
import type { Fact } from './study/fact';
import { subjectOf } from './study/sections';
import { passagesOf } from './study/sentences';
import type { Study } from './study/study';
import { NUMBER, type Term } from './study/terms';
import type { About, IsNew, Maker } from './turns';

type OpenQuestion = { question: string; answer: string; explanation: string; about: About };
/** The same in plain text, with what to say one by one. */
type CoreQuestion = { question: string; points: string[]; about: About };

/** Headings that promise several points: "细胞膜的功能". */
const ASKS =
  /(?:功能|作用|特点|特征|特性|成分|组成|结构|意义|影响|原因|条件|要件|措施|过程|分类|类型|区别|关系|原则|性质|方法|步骤|职能|阶段|缺陷|弊端|背景|途径|创立|建立|兴起|形成|演变|改革|变法|交流|交往|衰亡|灭亡)$/;
const MOST_POINTS = 6;
const IN_OWN_WORDS = '答出要点即可，不必与参考答案一字不差。';

/** Questions to answer in one's own words: about a section, or a term that is explained. */
export const coreQuestions: Maker<CoreQuestion> = {
  worth: ({ text, section, terms: [term] }) =>
    (term?.weight ?? 0) +
    (ASKS.test(section.title) ? 50 : 0) +
    // "矢量性：…" tells only what it means just there.
    (term?.isExplained && !text.startsWith(`${term.text}：`) ? 40 : 0) +
    (term?.at === 0 && /^n(?![rs])/.test(term.tag) ? 10 : 0),
  make: (fact, terms, known, isNew) => onSection(fact, terms, known, isNew) ?? onTerm(fact, terms, known),
};

/** As a bank keeps them. */
export const openQuestions: Maker<OpenQuestion> = {
  worth: coreQuestions.worth,
  make(...known) {
    const made = coreQuestions.make(...known);
    return (
      made && {
        question: htmlOf(made.question),
        answer: made.points.map(htmlOf).join('<br>'),
        explanation: IN_OWN_WORDS,
        about: made.about,
      }
    );
  },
};

function onSection({ section }: Fact, [term]: Term[], { facts, sections }: Study, isNew: IsNew) {
  const asks = ASKS.test(section.title);
  const next = sections[sections.indexOf(section) + 1];
  const subject = subjectOf(section);
  const isIntroduction = next && next.level > section.level;
  if (!subject || isIntroduction || (term?.isExplained && !asks)) return;
  const points = passagesOf(section.text).flatMap(({ text, items }) => [text, ...items].filter(Boolean));
  const about = { facts: facts.filter((fact) => fact.section === section), term: section.title };
  if (!points.length || about.facts.length < 2 || !isNew(about)) return;
  return {
    question: asks ? `简述${subject}。` : `简要说明“${subject}”的要点。`,
    points: points.slice(0, MOST_POINTS),
    about,
  };
}

function onTerm(fact: Fact, terms: Term[], { facts }: Study) {
  const { section } = fact;
  const isUntitled = section.isOpening || !section.text;
  const term = terms.find(({ tag, isExplained }) => isExplained || (isUntitled && tag !== NUMBER));
  if (!term) return;
  const tells = (other: Fact) =>
    other.section === section && other !== fact && other.nouns.some(({ text }) => text === term.text);
  const told = [fact, ...facts.filter(tells).slice(0, 3)];
  const name = `“${term.text}”`;
  return {
    question: term.isExplained ? `什么是${name}？请简要说明。` : `请简要说明你对${name}的理解。`,
    points: told.map(({ text }) => text),
    about: { facts: told, term: term.text },
  };
}
