import { htmlOf } from '../banks/html';
import type { QuestionDraft } from '../banks/records';
import { isNumber, isStatement, sentencesOf, termFinder } from './sentences';

export type QuestionWish = {
  count: number;
  /** Without one the questions are of mixed types, and the last is answered in words. */
  question_type?: string;
  difficulty?: string;
  topic?: string;
};

const MIX = ['single_choice', 'true_false', 'single_choice', 'multiple_choice'];
const LABELS = ['A', 'B', 'C', 'D'];
const TRUE_OR_FALSE = [
  { label: 'A', text: '正确' },
  { label: 'B', text: '错误' },
];
/** Later terms of a sentence rarely carry a question. */
const TERMS_ASKED = 4;

type Fact = { sentence: string; terms: string[] };
type Made = Pick<QuestionDraft, 'question' | 'options' | 'answer' | 'explanation'>;
/** A question that turns on one term of a fact, or none where the text gives too little for it. */
type Maker = (fact: Fact, term: string, facts: Fact[]) => Made | undefined;

/**
 * Questions that can be answered from the text alone: terms taken out or exchanged, statements to be judged.
 * What a short text can't give is asked about how to learn its topic.
 */
export function makeQuestions(text: string, { count, question_type, difficulty, topic }: QuestionWish) {
  const facts = factsOf(text);
  const chances = [
    ...chancesIn(facts, ({ sentence }) => isStatement(sentence)),
    ...chancesIn(facts, ({ sentence }) => !isStatement(sentence)),
    ...chancesIn(factsOfLearning(topic || '这部分内容')),
  ];
  const typeAt = (place: number) =>
    question_type || (place > 0 && place === count - 1 ? 'open_ended' : (MIX[place % MIX.length] ?? ''));

  const drafts: QuestionDraft[] = [];
  while (drafts.length < count && chances.length) {
    const type = typeAt(drafts.length);
    const made = firstOf(chances, makers[type] ?? fromMaterial);
    if (!made) break;
    const tags = topic ? [topic] : [];
    drafts.push({ ...made, question_type: type, difficulty: difficulty || 'medium', tags });
  }
  return drafts;
}

type Chance = { fact: Fact; term: string; facts: Fact[] };

/** Each fact with its weightiest term, then each with its second, and so on; long texts are asked all over. */
function chancesIn(facts: Fact[], isWanted = (_: Fact) => true): Chance[] {
  const anyOrder = shuffled(facts.filter(isWanted));
  return Array.from({ length: TERMS_ASKED }, (_, place) => place).flatMap((place) =>
    anyOrder.flatMap((fact) => {
      const term = fact.terms[place];
      return term ? [{ fact, term, facts }] : [];
    }),
  );
}

/** Takes the first chance that gives a question, and leaves the others for the next ones. */
function firstOf(chances: Chance[], make: Maker) {
  for (const [place, { fact, term, facts }] of chances.entries()) {
    const made = make(fact, term, facts);
    if (!made) continue;
    chances.splice(place, 1);
    return made;
  }
}

function factsOf(text: string): Fact[] {
  const sentences = sentencesOf(text);
  const termsOf = termFinder(sentences);
  return sentences.map((sentence) => ({ sentence, terms: termsOf(sentence) }));
}

const without = ({ sentence }: Fact, term: string, instead = '＿＿＿＿') =>
  sentence.replaceAll(term, instead);
/** How an explanation leads to the sentence that a question was made from. */
export const CITED = '依据：';
const cited = ({ sentence }: Fact) => `${CITED}“${htmlOf(sentence)}”`;

const makers: Record<string, Maker> = {
  single_choice: fillByChoice,
  true_false(fact, term, facts) {
    const [other] = likeTerms(fact, term, facts);
    const isTrue = !other || Math.random() < 0.5;
    return {
      question: htmlOf(isTrue ? fact.sentence : without(fact, term, other)),
      options: TRUE_OR_FALSE,
      answer: isTrue ? 'A' : 'B',
      explanation: isTrue ? cited(fact) : `“${htmlOf(other)}”应为“${htmlOf(term)}”。${cited(fact)}`,
    };
  },
  multiple_choice(fact, term, facts) {
    const others = shuffled(facts.filter((other) => other !== fact && other.terms[0])).slice(0, 3);
    if (others.length < 3) return;
    const changed = others.slice(0, 1 + Math.floor(Math.random() * 2));
    const statements = shuffled([fact, ...others]).map((statement, place) => {
      const label = LABELS[place] ?? '';
      const right = statement.terms[0] ?? '';
      const wrong = changed.includes(statement) ? likeTerms(statement, right, facts)[0] : undefined;
      return { label, right, wrong, text: wrong ? without(statement, right, wrong) : statement.sentence };
    });
    return {
      question: `关于“${htmlOf(term)}”及相关内容，下列说法正确的有：`,
      options: statements.map(({ label, text }) => ({ label, text })),
      answer: statements.flatMap(({ label, wrong }) => (wrong ? [] : label)).join(','),
      explanation: statements
        .map(({ label, right, wrong }) =>
          wrong ? `${label} 项的“${htmlOf(wrong)}”应为“${htmlOf(right)}”。` : '',
        )
        .join(''),
    };
  },
  fill_blank: (fact, term) => ({
    question: htmlOf(without(fact, term)),
    answer: htmlOf(term),
    explanation: cited(fact),
  }),
  open_ended: (_, term, facts) => ({
    question: `请简要说明你对“${htmlOf(term)}”的理解。`,
    answer: facts
      .filter(({ sentence }) => sentence.includes(term))
      .slice(0, 4)
      .map(({ sentence }) => htmlOf(sentence))
      .join('<br>'),
    explanation: '答出要点即可，不必与参考答案一字不差。',
  }),
};

function fillByChoice(fact: Fact, term: string, facts: Fact[]): Made {
  const others = likeTerms(fact, term, facts).slice(0, 3);
  const options = shuffled([term, ...others]).map((text, place) => ({ label: LABELS[place] ?? '', text }));
  return {
    question: `填入横线处最恰当的一项是：<br>${htmlOf(without(fact, term))}`,
    options,
    answer: options.find(({ text }) => text === term)?.label ?? '',
    explanation: cited(fact),
  };
}

/** Cases, scenarios and the like: a choice below the lines that stand around the fact. */
function fromMaterial(fact: Fact, term: string, facts: Fact[]): Made {
  const place = facts.indexOf(fact);
  const around = facts.slice(Math.max(0, place - 2), place + 3).filter((other) => other !== fact);
  const material = around.map(({ sentence }) => htmlOf(sentence)).join('');
  const made = fillByChoice(fact, term, facts);
  const question = `<div class="qb-question">${made.question}</div>`;
  return { ...made, question: material ? `<div class="qb-material">${material}</div>${question}` : question };
}

/** What could stand in the place of a term: others of the same text, those as long as it first. */
function likeTerms({ sentence }: Fact, term: string, facts: Fact[]) {
  const terms = [...new Set(facts.flatMap((fact) => fact.terms))];
  const likely = isNumber(term) ? numbersNear(term, terms) : wordsLike(term, terms);
  return likely.filter((other) => !sentence.includes(other) && !other.includes(term));
}

function numbersNear(term: string, terms: string[]) {
  const unit = term.replace(/^[\d.,]+/, '');
  const value = Number.parseFloat(term.replaceAll(',', ''));
  const step = value >= 1000 ? 7 : Math.max(1, Math.round(value / 5));
  const made = [1, 2, 3, 4].map((steps) => `${+(value + steps * step).toFixed(2)}${unit}`);
  const others = terms.filter((other) => isNumber(other) && other.replace(/^[\d.,]+/, '') === unit);
  return [...new Set([...shuffled(others), ...made])];
}

function wordsLike(term: string, terms: string[]) {
  const isLatin = /^\w/.test(term);
  const difference = (other: string) => Math.abs(other.length - term.length);
  const others = shuffled(terms)
    .filter((other) => !isNumber(other) && /^\w/.test(other) === isLatin)
    .sort((one, other) => difference(one) - difference(other));
  return [...new Set([...others, ...shuffled(LEARNING_TERMS)])];
}

export const shuffled = <Entry>(list: Entry[]) =>
  list
    .map((entry) => ({ entry, at: Math.random() }))
    .sort((one, other) => one.at - other.at)
    .map(({ entry }) => entry);

/** True of any topic; the terms to ask for stand in brackets. */
const LEARNING = `
应先弄清[基本概念]，再练习[典型例题]。
隔天[回顾]，比一次看完更容易形成[长期记忆]。
把要点[讲给别人听]，可以发现自己的[知识漏洞]。
整理错题时，要写明[错误原因]，而不只是抄写[正确答案]。
画一张[思维导图]，可以看清各个要点之间的[联系]。
做完练习以后，先独立[检查步骤]，再核对[参考解析]。
遇到新题型，先读清[已知条件]，再选择[解题方法]。
考试前一周，应以[错题和笔记]为主，少做[偏题怪题]。
每次专心学习[25分钟]后休息[5分钟]，注意力更容易保持。
预习时标出[疑问]，上课时带着[问题]听讲。
`
  .trim()
  .split('\n');
const bracketed = (line: string) => [...line.matchAll(/\[(.+?)\]/g)].map(([, term = '']) => term);
const LEARNING_TERMS = LEARNING.flatMap(bracketed).filter((term) => !isNumber(term));

const factsOfLearning = (topic: string): Fact[] =>
  LEARNING.map((line) => ({
    sentence: `学习「${topic}」时，${line.replace(/[[\]]/g, '')}`,
    terms: bracketed(line),
  }));
