import { htmlOf } from '../banks/html';
import type { QuestionDraft } from '../banks/records';
import { CITED } from './cited';
import { shuffled } from './shuffled';
import { changed, falsehoodIn, oppositeIn } from './study/falsehoods';
import { nameOf } from './study/sections';
import { lengthOf, passagesOf } from './study/sentences';
import type { Fact, Study } from './study/study';
import type { Term } from './study/terms';
import type { About, Maker } from './turns';

/** A question with the facts and terms that it asks about. */
type Made = Pick<QuestionDraft, 'question' | 'options' | 'answer' | 'explanation'> & { about: About };

const LABELS = ['A', 'B', 'C', 'D'];
const TRUE_OR_FALSE = [
  { label: 'A', text: '正确' },
  { label: 'B', text: '错误' },
];
const GAP = '＿＿＿＿';

/** Long sentences tire before they ask. */
const burden = ({ text }: Fact) => Math.max(0, lengthOf(text) - 50) / 6;
const termWorth = (fact: Fact) => (fact.terms[0]?.weight ?? 0) - burden(fact);

const cited = ({ text }: Fact) => `${CITED}“${htmlOf(text)}”`;
const withGap = ({ text }: Fact, { at, text: term }: { at: number; text: string }) =>
  htmlOf(text.slice(0, at) + GAP + text.slice(at + term.length));
const labelled = (texts: string[]) => texts.map((text, place) => ({ label: LABELS[place] ?? '', text }));

function choice(fact: Fact, terms: Term[], { rivalsOf }: Study): Made | undefined {
  for (const term of terms) {
    const others = rivalsOf(fact, term, 3);
    if (others.length < 3) continue;
    const options = labelled(shuffled([term.text, ...others]));
    return {
      question: `填入横线处最恰当的一项是：<br>${withGap(fact, term)}`,
      options,
      answer: options.find(({ text }) => text === term.text)?.label ?? '',
      explanation: cited(fact),
      about: { facts: [fact], term: term.text },
    };
  }
}

const makers: Record<string, Maker<Made>> = {
  single_choice: { worth: termWorth, make: choice },
  true_false: {
    worth: (fact) => (oppositeIn(fact) ? 20 : 10) - burden(fact) - termWorth(fact) / 4,
    make(fact, _, known) {
      const change = Math.random() < 0.6 ? falsehoodIn(fact, known) : undefined;
      const correction = change && `“${htmlOf(change.wrong)}”应为“${htmlOf(change.right)}”。`;
      return {
        question: htmlOf(change ? changed(fact, change) : fact.text),
        options: TRUE_OR_FALSE,
        answer: change ? 'B' : 'A',
        explanation: `${correction ?? ''}${cited(fact)}`,
        about: { facts: [fact] },
      };
    },
  },
  multiple_choice: {
    worth: (fact) => (wholeRow(fact) ? 20 : 10) - burden(fact),
    make: (fact, _terms, known) => choiceOfRow(fact, known) ?? choiceOfStatements(fact, known),
  },
  fill_blank: {
    worth: termWorth,
    make(fact, [term]) {
      if (!term) return;
      const answer = htmlOf(term.text);
      return {
        question: withGap(fact, term),
        answer,
        explanation: cited(fact),
        about: { facts: [fact], term: term.text },
      };
    },
  },
  open_ended: {
    worth: ({ section, terms: [term] }) =>
      (term?.weight ?? 0) +
      (ASKS.test(section.title) ? 50 : 0) +
      (term?.isExplained ? 40 : 0) +
      (term?.at === 0 && /^n(?![rs])/.test(term.tag) ? 10 : 0),
    make: (fact, terms, known) => openOnSection(fact, known) ?? openOnTerm(fact, terms, known),
  },
};

/** Headings that promise several points: "细胞膜的功能". */
const ASKS =
  /(?:功能|作用|特点|特征|特性|成分|组成|结构|意义|影响|原因|条件|要件|措施|过程|分类|类型|区别|关系|原则|性质|方法|步骤|职能|阶段|缺陷|弊端|背景|途径|创立|建立|兴起|形成|演变|改革|变法|交流|交往|衰亡|灭亡)$/;
const MOST_POINTS = 6;
const IN_OWN_WORDS = '答出要点即可，不必与参考答案一字不差。';

function openOnSection({ section }: Fact, { facts }: Study): Made | undefined {
  const points = passagesOf(section.text).flatMap(({ text, items }) => [text, ...items].filter(Boolean));
  if (!ASKS.test(section.title) || points.length < 2) return;
  return {
    question: `简述${htmlOf(nameOf(section.title))}。`,
    answer: points.slice(0, MOST_POINTS).map(htmlOf).join('<br>'),
    explanation: IN_OWN_WORDS,
    about: { facts: facts.filter((fact) => fact.section === section) },
  };
}

function openOnTerm(fact: Fact, [term]: Term[], { facts }: Study): Made | undefined {
  if (!term) return;
  const told = facts.filter((other) => other !== fact && other.text.includes(term.text)).slice(0, 3);
  const name = `“${htmlOf(term.text)}”`;
  return {
    question: term.isExplained ? `什么是${name}？请简要说明。` : `请简要说明你对${name}的理解。`,
    answer: [fact, ...told].map(({ text }) => htmlOf(text)).join('<br>'),
    explanation: IN_OWN_WORDS,
    about: { facts: [fact], term: term.text },
  };
}

/** What a sentence lists, where the rest of it tells enough to know them by. */
const wholeRow = (fact: Fact) =>
  fact.rows.find(
    ({ text, members }) =>
      fact.text.length - text.length > 10 &&
      members.every((member) => member.text.length > 1 && member.text.length < 9),
  );

/** Several of what a sentence lists, among others: "细胞核由＿＿＿＿等结构组成。" */
function choiceOfRow(fact: Fact, known: Study): Made | undefined {
  const row = wholeRow(fact);
  if (!row) return;
  const members = row.members.slice(0, 3);
  const right = members.map(({ text }) => text);
  const wrong = [...new Set(members.flatMap((member) => known.rivalsOf(fact, member, 2)))].slice(
    0,
    4 - right.length,
  );
  if (right.length + wrong.length < 4) return;
  const options = labelled(shuffled([...right, ...wrong]));
  return {
    question: `下列各项中，应填入横线处的有：<br>${withGap(fact, row)}`,
    options,
    answer: options.flatMap(({ label, text }) => (right.includes(text) ? label : [])).join(','),
    explanation: cited(fact),
    about: { facts: [fact] },
  };
}

const SHORT = 60;

/** Statements from one section, some of them changed. */
function choiceOfStatements(fact: Fact, known: Study): Made | undefined {
  const near = known.facts.filter(({ section, text }) => section === fact.section && lengthOf(text) <= SHORT);
  if (near.length < 4 || lengthOf(fact.text) > SHORT) return;
  const others = shuffled(near.filter((other) => other !== fact)).slice(0, 3);
  const wrong = new Map(
    shuffled([fact, ...others])
      .flatMap((one) => {
        const change = falsehoodIn(one, known);
        return change ? [[one, change] as const] : [];
      })
      .slice(0, 1 + Math.floor(Math.random() * 2)),
  );
  const statements = shuffled([fact, ...others]).map((one, place) => ({
    label: LABELS[place] ?? '',
    change: wrong.get(one),
    one,
  }));
  return {
    question: `${fact.section.isOpening ? '根据资料' : `关于“${htmlOf(nameOf(fact.section.title))}”`}，下列说法正确的有：`,
    options: statements.map(({ label, change, one }) => ({
      label,
      text: change ? changed(one, change) : one.text,
    })),
    answer: statements.flatMap(({ label, change }) => (change ? [] : label)).join(','),
    explanation:
      statements
        .map(({ label, change }) =>
          change ? `${label} 项的“${htmlOf(change.wrong)}”应为“${htmlOf(change.right)}”。` : '',
        )
        .join('') || '四项都符合原文。',
    about: { facts: [fact, ...others] },
  };
}

/** Cases, scenarios and the like: a choice below the lines that stand around the fact. */
const fromMaterial: Maker<Made> = {
  worth: termWorth,
  make(fact, terms, known) {
    const made = choice(fact, terms, known);
    if (!made) return;
    const place = known.facts.indexOf(fact);
    const around = known.facts.slice(Math.max(0, place - 2), place + 3).filter((other) => other !== fact);
    const material = around.map(({ text }) => htmlOf(text)).join('');
    const question = `<div class="qb-question">${made.question}</div>`;
    return {
      ...made,
      question: material ? `<div class="qb-material">${material}</div>${question}` : question,
    };
  },
};

export const makerOf = (type: string) => (Object.hasOwn(makers, type) && makers[type]) || fromMaterial;
