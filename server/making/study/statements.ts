import type { Section } from './sections';
import { lengthOf, type Passage, passagesOf, sentencesOf } from './sentences';
import type { Word } from './word';
import { isEnglish, wordsOf } from './words';

/** A sentence that states something. Only some are true by themselves, wherever they are read. */
export type Statement = { text: string; words: Word[]; section: Section; standsAlone: boolean };

/** Sentences that lead elsewhere, ask for something, or quote what is wrong. */
const ELSEWHERE = new RegExp(
  [
    '[?？＿]|_{2,}|[（(][\\s　]*[）)]|\\.{3}$|…$|[：:]$',
    '[如见由据][图表](?:\\s?\\d|[可所中，])|[图表]\\s?\\d|[上下右左][图表](?!面)',
    '\\b(?:you|your|figure|table|following|above|below)\\b',
    '本法|本条例|下列|下面|上述|如上|前面|后面|我们(?!把|将|称)|同学|你|谈谈',
    '^整个(?:过程|实验|反应)|^[前后][两二三四五六几][种个者项类]',
    '^(?:注意?|图|表|附|陷阱|误区|错误?|易错|提示|口诀|记法|记一句话|比如|例如|检查)\\s*\\d*\\s*[：:.、．\\s]',
  ].join('|'),
  'i',
);
/** A worked example, which is about nothing but itself. */
const EXAMPLE = /^[【(（]?(?:例题?|解|解析|分析|答|思路)\s*[\d一二三四五]*\s*[】)）：:.、．\s]/;
const LEAST = 9;
const LEAST_NOTED = 5;
const MOST = 110;
const ENDED = /[。！.;；]$/;

/** What sections state. Notes do so in lines that end without a stop. */
export function statementsIn(sections: Section[], areNotes = false): Statement[] {
  const seen = new Set<string>();
  return sections.flatMap((section) =>
    statedIn(section.text, areNotes).flatMap((text) => {
      if (seen.has(text)) return [];
      seen.add(text);
      const words = wordsOf(text);
      return [{ text, words, section, standsAlone: standsAlone(words) }];
    }),
  );
}

const CONNECTIVE =
  /^(?:但是|但|然而|不过|此外|另外|同时|因此|所以|因而|总之|可见|其实|事实上|当然|例如|比如)，?(?=.{6})|^(?:however|moreover|therefore|furthermore|in addition), */i;

/** Each line by itself, and rows of a table as what their first cell is about: "春节：the Spring Festival". */
const linesOf = (notes: string) =>
  notes
    .replace(/^([^\t　,：。]{1,40}?)(?:[\t　]+|,(?=\S))/gm, '$1：')
    .replace(/[\t　]+/g, '，')
    .replace(/\n/g, '\n\n');

/** "第十条　建立劳动关系，应当订立书面劳动合同。" */
const ARTICLE = /^\**第[\d一二三四五六七八九十百千零]+条(?:之[一二三四五六七八九十]+)?\**[ 　]+/gm;

function statedIn(section: string, areNotes: boolean) {
  const text = section.replace(ARTICLE, '');
  return passagesOf(areNotes ? linesOf(text) : text)
    .flatMap((passage) => (isList(passage) && !areNotes ? [passage.text] : [passage.text, ...passage.items]))
    .filter((paragraph) => !EXAMPLE.test(paragraph))
    .flatMap(saidIn)
    .filter((sentence) => (areNotes || ENDED.test(sentence)) && !ELSEWHERE.test(sentence))
    .map((sentence) => sentence.replace(CONNECTIVE, ''))
    .map((sentence) => sentence.replace(/^[a-z](?=[a-z]* )/, (letter) => letter.toUpperCase()))
    .filter(
      (sentence) => lengthOf(sentence) >= (areNotes ? LEAST_NOTED : LEAST) && lengthOf(sentence) <= MOST,
    );
}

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
    if (before.endsWith('；') && before.length < MOST && COUNTING.test(before))
      led[led.length - 1] = before + sentence;
    else led.push(sentence.includes('：') ? sentence : lead + sentence);
    lead = sentence.endsWith('；') ? lead || (/^[^，：]{2,20}：/.exec(sentence)?.[0] ?? '') : '';
  }
  return led;
}

/** "有下列情形之一的，权利消灭：" and its like: the items are nothing without that line. */
export const isList = ({ text, items }: Passage) =>
  (items.length > 1 && /[：:]$/.test(text) && /下列|之一|条件|情形/.test(text)) ||
  items.some((item) => !/[。！.？?]$/.test(item));

/** Words for what was said before, or for the book itself. */
const POINTER =
  /^(?:这|那|该$|此$|它|他|她|其$|其中|前者|后者|两者|二者|同年|同月|次年|翌年|还$|本$|本[章节书课讲题文]$)/;
const isNominal = ({ tag, word }: Word) =>
  /^(?:[nljtsbirmzgfa]|eng|vn)/.test(tag) || (tag === 'x' && /\p{L}{2}/u.test(word)) || /^[“《]$/.test(word);
const isPredicate = ({ tag }: Word) => /^(?:[vapdz]|i$|l$)/.test(tag);
/** What opens a clause that leads to the one with the subject, or tells in the same one where something is. */
const LEADING =
  /^(?:当|如果|若|只要|只有|除|除了|随着|由于|因为|虽然|尽管|即使|在|从|到|为了|自|根据|按照|依照|通过|基于|经过|凡)$/;
const PLACING = /^(?:在|除|除了|根据|按照|依照|通过|基于|经过|凡|自)$/;

const ENGLISH_POINTER =
  /^(?:this|these|that|those|it|its|he|his|she|her|they|their|such|but|and|so|also|another|instead|here|there)$/i;

/** Says who or what it speaks of, and points to nothing before it. */
function standsAlone(words: Word[]) {
  if (words[0] && isEnglish(words[0].word)) return !ENGLISH_POINTER.test(words[0].word);
  const clauses: Word[][] = [[]];
  for (const word of words) {
    if (/^[，,：:]$/.test(word.word)) clauses.push([]);
    else clauses[clauses.length - 1]?.push(word);
  }
  const [first = []] = clauses;
  if (first.some(({ word }, at) => POINTER.test(word) && !isExplained(first, at))) return false;
  // Also what the dictionary takes for something done can be explained: "学习迁移是指…"
  if (/^.{2,10}?(?:是指|指的是|是一种)/.test(first.map(({ word }) => word).join(''))) return true;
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
    if (!isNominal(opening)) {
      if (isLed) continue;
      return place === 0 && hasLongSubject(clause);
    }
    if (clause.some(isPredicate) || (place > 0 && clause.length > 1) || !isSetting(clause)) return true;
  }
  return false;
}

/** "由其法定代理人代理" after the person, "物体间的这一对力" */
const isExplained = (clause: Word[], at: number) =>
  (/^(?:其|它)/.test(clause[at]?.word ?? '') && at > 1) || clause[at - 1]?.tag === 'uj';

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
