import { type Definition, definitionIn } from './definitions';
import { hasLabel, type IsTerm, tellsOfLabel } from './labels';
import { isAspect, isName, isOfArt } from './naming';
import { isOfSchool } from './parts';
import type { Section } from './section';
import { nameOf } from './sections';
import { lengthOf, type Passage, passagesOf, sentencesOf } from './sentences';
import type { Word } from './word';
import { isEnglish, leastRarity, rarityOf, stopOf, wordsOf } from './words';

/** A sentence that states something. Only some are true by themselves, wherever they are read. */
export type Statement = {
  text: string;
  words: Word[];
  section: Section;
  /** Its place among those of the section. */
  paragraph: number;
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
    '^整个(?:过程|实验|反应)|^[前后][两二三四五六几]|^[两三四五六七八]个(?!月|[^，。]*：)|^会[后上前]，|^(?:其他|其余|否则|反之)',
    '^(?:一般|通常|主要|大多)[为是由在按]|^但.*除外|^[^，]+的除外|^法律另有规定',
    // "当事人应当在五日内提出。": what, stands before.
    '^[^，由把将对]{0,6}[人者](?![^，]*[由把将对就])[^，]*(?:提出|作出|申请|办理)。$',
    // Advice is no fact.
    '^(?:例如|比如|譬如)|不妨|不要|不必|不用|务必|^(?:首?先|再|然后|接着|最后|其次)[看问想写说记背]',
    // What an exam paper says of itself.
    '，试?求[^，]*。$|答题卡|本[大小]?题|本试卷|每小?题|^(?:结合|阅读)材料|共\\s?\\d+\\s?(?:分|小题)',
    '^[^：]*的?例[句子词][：是为]|^(?:注意?|图|表|附|陷阱|误区|错误?|易错|提示|作业|预习|口诀|记法|记一句话|比如|例如|检查)\\s*\\d*\\s*[：:.、．\\s]',
  ].join('|'),
  'i',
);
const LEAST = 9;
const LEAST_NOTED = 5;
const MOST = 110;
const ENDED = /[。！.;；]$/;

/** What sections state. */
export function statementsIn(sections: Section[]): Statement[] {
  const whole = sections.map(({ title, text }) => `${title}\n${text}`).join('\n');
  const isTerm = (name: string) =>
    !isOfSchool(name) &&
    (isOfArt(name) ||
      (rarityOf(name) >= leastRarity(name, 'n') && whole.indexOf(name, whole.indexOf(name) + 1) > 0));
  const stated = sections.flatMap((section) =>
    section.isMistaken ? [] : statedIn(ofSubject(section), isTerm).map((said) => ({ ...said, section })),
  );
  const names = new Set(stated.flatMap(({ definition }) => definition?.name ?? []));
  const seen = new Set<string>();
  const isFirst = (said?: string) => !!said && !seen.has(said) && !!seen.add(said);
  return stated
    .filter(({ text }) => isFirst(text))
    .map(({ definition, ...said }) => {
      const words = wordsOf(said.text);
      // What something is, is told once; a second sentence only says more of it.
      const own = isFirst(definition?.name) ? definition : undefined;
      const isClear = hasLabel(said.text) ? tellsOfLabel(said.text, isTerm) : standsAlone(words, names);
      return { ...said, words, definition: own, standsAlone: !!own || isClear };
    });
}

/** "定义：…" tells what the heading names, "物质的概念：…" what stands before. */
function ofSubject({ title, text }: Section) {
  const name = nameOf(title);
  const told = text.replace(
    /^([-*•\d.、\s]*(?!基本|核心|主要|重要|相关)\p{L}[^，。：\n]{1,13}?)的?(?:定义|概念|含义)：/gmu,
    '$1：',
  );
  return isName(name) ? told.replace(/^([-*•\d.、\s]*)(?:定义|概念|含义)：/gm, `$1${name}：`) : told;
}

const IS = /^([^，]{2,14}?)是(?=[^，]{4,}$)/;
/** A line without a stop may be anything: only of these forms it surely states something. */
const isStated = (line: string, isTerm: IsTerm) =>
  !!definitionIn(line, isTerm) ||
  isDated(line) ||
  (hasLabel(line) ? tellsOfLabel(line, isTerm) : isName(IS.exec(line)?.[1] ?? ''));

const DATE = /^(?:公元前)?\d{1,4}年(?:\d+月)?(?:\d+日)?，?/;
/** "1905年同盟会在东京成立", but not "1894年爆发" */
function isDated(line: string) {
  const [opening, ...words] = DATE.test(line) ? wordsOf(line.replace(DATE, '')) : [];
  return !!opening && isNominal(opening) && words.some(({ tag }) => tag === 'v');
}

const CONNECTIVE =
  /^(?:但是|但|然而|不过|此外|另外|同时|因此|所以|因而|总之|可见|其实|事实上|当然)，?(?=.{6})|^(?:however|moreover|therefore|furthermore|in addition), */i;

const statedIn = (section: string, isTerm: IsTerm) =>
  passagesOf(section)
    .flatMap((passage, place) =>
      (isLed(passage) ? [passage.text] : [passage.text, ...passage.items]).map((said) => ({ said, place })),
    )
    .flatMap(({ said, place }) =>
      saidIn(said)
        .filter(
          (sentence) => !ELSEWHERE.test(sentence) && (ENDED.test(sentence) || isStated(sentence, isTerm)),
        )
        .map((sentence) => sentence.replace(CONNECTIVE, ''))
        .map((sentence) => sentence.replace(/^[a-z](?=[a-z]* .*\.$)/, (letter) => letter.toUpperCase()))
        .map((text) => ({ text, paragraph: place, definition: definedIn(text, said, isTerm) })),
    )
    .filter(
      ({ text }) => lengthOf(text) >= (ENDED.test(text) ? LEAST : LEAST_NOTED) && lengthOf(text) <= MOST,
    );

/** "低血糖。多见于老年人。" only heads its sentence: with a colon it would look explained. */
const definedIn = (sentence: string, paragraph: string, isTerm: IsTerm) =>
  sentence.includes('：') && !paragraph.startsWith(sentence.slice(0, -1))
    ? undefined
    : definitionIn(sentence, isTerm);

/** "小学：古义 …；今义 …": a short note is read as a whole. */
const NOTED = /^[^。.!?！？]{1,90}(?<![；;])$/;

/** The sentences of a paragraph, each with the words that it needs to be understood. */
export const saidIn = (paragraph: string) =>
  (NOTED.test(paragraph) ? [paragraph] : withLead(sentencesOf(withSubject(paragraph)))).map((sentence) =>
    sentence.replace(/[；;]$/, stopOf(sentence)),
  );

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
    // "期间届满后，…；已经履行的，…" holds for both.
    const belongs =
      COUNTING.test(before) || /^[^，]{2,20}[后时]，/.test(before) || /^(?:但|否则|反之)/.test(sentence);
    if (before.endsWith('；') && before.length < MOST && belongs) led[led.length - 1] = before + sentence;
    else led.push(sentence.includes('：') ? sentence : lead + sentence);
    lead = sentence.endsWith('；') ? lead || (/^[^，：]{2,20}：/.exec(sentence)?.[0] ?? '') : '';
  }
  return led;
}

/** "有下列情形之一的，权利消灭：" and its like: the items are nothing without that line. */
const isLed = ({ text, items }: Passage) =>
  items.length > 1 && /(?:下列|之一|条件|情形).*[：:]$|(?:包括|有|分为|是|(?<!行)为|如下)[：:]$/.test(text);

/** Words for what was said before, or for the book itself. */
const POINTER =
  /^(?:这|那|该$|此$|它|他(?!人)|她|其$|其中|前者|后者|两者|二者|同年|同月|次年|翌年|还$|也(?!许)|却|本$|本[章节书课讲题文]$)/;
/** "大会选举…为书记", "第二个方法是…": which one, or of what, stands before. */
const WHICH = /^(?:第.+|大会|会议|条约|双方|作者|文章|实验|本次)$/;
const isNominal = ({ tag, word }: Word) =>
  /^(?:[nljtsbirmzgfa]|eng|vn)/.test(tag) ||
  (tag === 'x' && /\p{L}{2}/u.test(word) && !word.endsWith('得')) ||
  /^[“《]$/.test(word);
const isPredicate = ({ tag }: Word) => /^(?:[vapdz]|i$|l$)/.test(tag);
/** What opens a clause that leads to the one with the subject, or tells in the same one where something is. */
const LEADING =
  /^(?:当|如果|若|只要|只有|除|除了|随着|由于|因为?|虽然|尽管|即使|在|从|到|为了|自|根据|按照|依照|通过|基于|经过|凡)$/;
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
  const text = words.map(({ word }) => word).join('');
  if (DATE.test(text) && !isDated(text)) return false;
  if (WHICH.test(first[0]?.word ?? '')) return false;
  if (isAspect(first[0]?.word ?? '') && !/^n/.test(first[1]?.tag ?? '')) return false;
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

/** "由其法定代理人代理" after the person, "物体间的这一对力", but not "把它叫作…" */
const isExplained = (clause: Word[], at: number) =>
  (/^[其它]/.test(clause[at]?.word ?? '') && at > 1 && !/^[把将对]$/.test(clause[at - 1]?.word ?? '')) ||
  clause[at - 1]?.tag === 'uj';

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
  const opensSo = /^[vpd]/.test(clause[0]?.tag ?? '');
  return opensSo && of > 1 && !!noun && isNominal(noun) && rest.some(({ tag }) => /^[vpd]/.test(tag));
}
