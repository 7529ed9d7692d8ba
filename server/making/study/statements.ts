import { type Definition, definitionIn } from './definitions';
import type { Section } from './sections';
import { lengthOf, type Passage, passagesOf, sentencesOf, withoutNumbers } from './sentences';
import type { Word } from './word';
import { isEnglish, wordsOf } from './words';

/** A sentence that states something. Only some are true by themselves, wherever they are read. */
export type Statement = {
  text: string;
  words: Word[];
  section: Section;
  definition?: Definition;
  standsAlone: boolean;
};

/** Sentences that lead elsewhere, ask for something, or quote what is wrong. */
const ELSEWHERE = new RegExp(
  [
    '[?？＿]|_{2,}|[（(][\\s　]*[）)]|\\.{3}$|…$|[：:]$',
    '[如见由据][图表](?:\\s?\\d|[可所中，])|[图表]\\s?\\d|[上下右左][图表](?!面)',
    '\\b(?:you|your|figure|table|following|above|below)\\b',
    '本法|本条例|本款|前[款条项述]|下列|下面|上述|如上|前面|后面|我们(?!把|将|称)|同学|你|谈谈',
    '^整个(?:过程|实验|反应)|^[前后][两二三四五六几]|^[两三四五六七八]个(?!月|[^，。]*：)|^(?:其他|其余|否则|反之)',
    '^(?:一般|通常|主要|大多)[为是由在按]|^但.*除外|^法律另有规定',
    // Advice is no fact.
    '不要|不必|不用|务必|^(?:首?先|再|然后|接着|最后|其次)[看问想写说]',
    // What an exam paper says of itself.
    '，试?求[^，]*。$|答题卡|本[大小]?题|本试卷|每小?题|^(?:结合|阅读)材料|共\\s?\\d+\\s?(?:分|小题)',
    '^(?:注意?|图|表|附|陷阱|误区|错误?|易错|提示|作业|预习|口诀|记法|记一句话|比如|例如|检查)\\s*\\d*\\s*[：:.、．\\s]',
  ].join('|'),
  'i',
);
/** A worked example, which is about nothing but itself. */
const EXAMPLE = /^例题|^[【(（]?(?:例|案例|练习|解|解析|分析|答|思路)\s*[\d一二三四五]*\s*[】)）：:.、．\s]/;
const LEAST = 9;
const LEAST_NOTED = 5;
const MOST = 110;
const ENDED = /[。！.;；]$/;

/** What sections state. Notes do so in lines that end without a stop. */
export function statementsIn(sections: Section[], areNotes = false): Statement[] {
  const stated = sections.flatMap((section) =>
    statedIn(section.text, areNotes).map((said) => ({ ...said, section })),
  );
  const names = new Set(stated.flatMap(({ definition }) => definition?.name ?? []));
  const seen = new Set<string>();
  const isFirst = (said?: string) => !!said && !seen.has(said) && !!seen.add(said);
  return stated
    .filter(({ text }) => isFirst(text))
    .flatMap(({ definition, ...said }) => {
      const words = wordsOf(said.text);
      if (areNotes && !saysSomething(words)) return [];
      // What something is, is told once; a second sentence only says more of it.
      const own = isFirst(definition?.name) ? definition : undefined;
      const isNamed = !!own || (areNotes && LABELLED.test(said.text));
      return { ...said, words, definition: own, standsAlone: isNamed || standsAlone(words, names) };
    });
}

/** "预防死锁：破坏四个必要条件中的一个" */
const LABELLED = /^[^，。：这那它其]{2,12}：/;
/** A note may be a mere heading: "产生的四个必要条件". */
const saysSomething = (words: Word[]) =>
  words.some(
    ({ word, tag }, at) =>
      /^[：:，,；→=≠]$/.test(word) ||
      (tag === 'v' && words.slice(0, at).some(isNominal) && !/^(?:uj)?$/.test(words[at + 1]?.tag ?? '')),
  );

const CONNECTIVE =
  /^(?:但是|但|然而|不过|此外|另外|同时|因此|所以|因而|总之|可见|其实|事实上|当然|例如|比如)，?(?=.{6})|^(?:however|moreover|therefore|furthermore|in addition), */i;

/** Each line by itself, and rows of a table as what their first cell is about: "春节：the Spring Festival". */
export const linesOf = (notes: string) =>
  withoutNumbers(notes)
    .replace(/^([^\t　,：。]{1,40}?)(?:[\t　]+|,(?=\S))/gm, '$1：')
    .replace(/[\t　]+/g, '，')
    .replace(/\n/g, '\n\n');

function statedIn(section: string, areNotes: boolean) {
  return passagesOf(section)
    .flatMap((passage) =>
      isLed(passage) || (!areNotes && isList(passage)) ? [passage.text] : [passage.text, ...passage.items],
    )
    .filter((paragraph) => !isExample(paragraph))
    .flatMap((paragraph) =>
      saidIn(paragraph)
        .filter((sentence) => (areNotes || ENDED.test(sentence)) && !ELSEWHERE.test(sentence))
        .map((sentence) => sentence.replace(CONNECTIVE, ''))
        .map((sentence) => sentence.replace(/^[a-z](?=[a-z]* )/, (letter) => letter.toUpperCase()))
        .map((text) => ({ text, definition: definedIn(text, paragraph) })),
    )
    .filter(({ text }) => lengthOf(text) >= (areNotes ? LEAST_NOTED : LEAST) && lengthOf(text) <= MOST);
}

/** "低血糖。多见于老年人。" only heads its sentence: with a colon it would look explained. */
const definedIn = (sentence: string, paragraph: string) =>
  sentence.includes('：') && !paragraph.startsWith(sentence.slice(0, -1))
    ? undefined
    : definitionIn(sentence);

/** "甲向乙发出要约", "某县发展旅游" */
const isExample = (paragraph: string) =>
  EXAMPLE.test(paragraph) ||
  (/[甲乙丙丁某]/.test(paragraph) &&
    wordsOf(paragraph).some(({ word }) => /^(?:[甲乙丙丁]|.?某|某[^种些个一])$/.test(word)));

/** The sentences of a paragraph, each with the words that it needs to be understood. */
export const saidIn = (paragraph: string) =>
  withLead(sentencesOf(withSubject(paragraph))).map((sentence) => sentence.replace(/[；;]$/, '。'));

/** "1. 低血糖。多见于…": the first words are what the others speak of. */
const withSubject = (paragraph: string) =>
  paragraph.replace(/^([^，。]{2,14})。(?=.)/, (opening, subject: string) =>
    wordsOf(subject).every(({ tag }) => /^(?:n|x|b|l|j|m|k|g|eng|uj)/.test(tag)) ? `${subject}：` : opening,
  );

/** How a line announces that its parts belong together: "条件有两个：" */
const COUNTING = /(?:[两二三四五六七八几].{0,3}|包括|分为|如下|有)：/;

/** "条约规定：割让香港岛；赔款2100万银元。": no part says much without the words that lead to it. */
function withLead(sentences: string[]) {
  const led: string[] = [];
  let lead = '';
  for (const sentence of sentences) {
    const before = led.at(-1) ?? '';
    const belongs = COUNTING.test(before) || /^(?:但|否则|反之)/.test(sentence);
    if (before.endsWith('；') && before.length < MOST && belongs) led[led.length - 1] = before + sentence;
    else led.push(sentence.includes('：') ? sentence : lead + sentence);
    lead = sentence.endsWith('；') ? lead || (/^[^，：]{2,20}：/.exec(sentence)?.[0] ?? '') : '';
  }
  return led;
}

/** "有下列情形之一的，权利消灭：" and its like: the items are nothing without that line. */
const isLed = ({ text, items }: Passage) =>
  items.length > 1 && /[：:]$/.test(text) && /下列|之一|条件|情形/.test(text);
const isList = ({ items }: Passage) => items.some((item) => !/[。！.？?]$/.test(item));

/** Words for what was said before, or for the book itself. */
const POINTER =
  /^(?:这|那|该$|此$|它|他(?!人)|她|其$|其中|前者|后者|两者|二者|同年|同月|次年|翌年|还$|也(?!许)|却|本$|本[章节书课讲题文]$)/;
const isNominal = ({ tag, word }: Word) =>
  /^(?:[nljtsbirmzgfa]|eng|vn)/.test(tag) ||
  (tag === 'x' && /\p{L}{2}/u.test(word) && !word.endsWith('得')) ||
  /^[“《]$/.test(word);
const isPredicate = ({ tag }: Word) => /^(?:[vapdz]|i$|l$)/.test(tag);
/** What opens a clause that leads to the one with the subject, or tells in the same one where something is. */
const LEADING =
  /^(?:当|如果|若|只要|只有|除|除了|随着|由于|因为|虽然|尽管|即使|在|从|到|为了|自|根据|按照|依照|通过|基于|经过|凡)$/;
const PLACING = /^(?:在|除|除了|根据|按照|依照|通过|基于|经过|凡|自)$/;

const ENGLISH_POINTER =
  /^(?:this|these|that|those|it|its|he|his|she|her|they|their|such|but|and|so|also|another|instead|here|there)$/i;

/** Says who or what it speaks of, and points to nothing before it. */
function standsAlone(words: Word[], names: Set<string>) {
  if (words[0] && isEnglish(words[0].word)) return !ENGLISH_POINTER.test(words[0].word);
  const clauses: Word[][] = [[]];
  for (const word of words) {
    if (/^[，,：:]$/.test(word.word)) clauses.push([]);
    else clauses[clauses.length - 1]?.push(word);
  }
  const [first = []] = clauses;
  if (first.some(({ word }, at) => POINTER.test(word) && !isExplained(first, at))) return false;
  // "不满六个月的，…"
  if (clauses.length > 1 && first.at(-1)?.tag === 'uj' && !first.some(({ tag }) => /^n/.test(tag)))
    return false;
  let isLed = false;
  for (const [place, clause] of clauses.entries()) {
    const [opening] = clause;
    const before = clauses.slice(0, place);
    if (!opening || (POINTER.test(opening.word) && !before.some((one) => one.some(isPredicate))))
      return false;
    if (LEADING.test(opening.word)) {
      if (clauses.length === 1) return clause.length > 6 && PLACING.test(opening.word);
      isLed = true;
      continue;
    }
    // What the text explains is a thing, also where the dictionary takes it for something done: "承诺", "学习迁移".
    if (!isNominal(opening) && !opensWithName(clause, names)) {
      if (isLed) continue;
      return place === 0 && hasLongSubject(clause);
    }
    if (clause.some(isPredicate) || (place > 0 && clause.length > 1) || !isSetting(clause)) return true;
  }
  return false;
}

/** "由其法定代理人代理" after the person, "物体间的这一对力" */
const isExplained = (clause: Word[], at: number) =>
  (clause[at]?.word.startsWith('其') && at > 1) || clause[at - 1]?.tag === 'uj';

function opensWithName(clause: Word[], names: Set<string>) {
  let opening = '';
  return clause.some(({ word }) => {
    opening += word;
    return names.has(opening);
  });
}

/** "经济上，减轻…", but not "细胞膜、核膜等结构，共同构成…" */
function isSetting(clause: Word[]) {
  const last = clause.at(-1);
  return /^[tmqfu]/.test(last?.tag ?? '') || /^(?:时|方面|期间)$/.test(last?.word ?? '');
}

/** "吸收光能的色素分布在…", "不满八周岁的未成年人为…" */
function hasLongSubject(clause: Word[]) {
  const of = clause.findIndex(({ tag }) => tag === 'uj');
  const [noun, ...rest] = clause.slice(of + 1);
  const opensSo = /^(?:v|p)/.test(clause[0]?.tag ?? '') || /^[不未]$/.test(clause[0]?.word ?? '');
  return opensSo && of > 1 && !!noun && isNominal(noun) && rest.some(({ tag }) => /^[vpd]/.test(tag));
}
