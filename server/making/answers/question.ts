import { sum } from '@/lib/sum';
import { isForeign, rarityOf, searchedWordsOf, wordsOf } from '../study/words';
import { type Signs, signsIn } from './signs';

/** Something that a question names, and how much it turns on it. */
export type Term = { word: string; weight: number };
export type Question = {
  asked: string;
  terms: Term[];
  letters: string[];
  /** Which of several it asks for: "F类火灾是什么". */
  signs: Signs;
  /** What was spoken of before, where it goes on from there. */
  context: Term[];
  /** How it goes on: it asks for the same of something else ("那拘役呢"), or for something else of the same. */
  goesOn?: 'alike' | 'further';
  /** "都有谁", "哪几种", "受力分析怎么做" */
  asksForAll: boolean;
  /** It wants to know something of each of them. */
  asksForEach: boolean;
  /** Whether a text has in it what answers such a question most often. */
  wanted?: (text: string) => boolean;
  /** What it wants to be told apart. */
  sides: string[];
};

/** "那会儿", "它们" */
const POINTS = /^[这那它他她我你咱]/;
/** What stands around a question. */
const AROUND = new Set(
  `做 办 弄 搞 处理 非得 请 请问 麻烦 帮 帮忙 想 给 替 想要 要 需要 可以 可不可以 能不能 根据 按照 说法 正确 错误 下列 选项 选择 判断 一共 总共 到底 居然 就行
  讲 讲讲 讲解 说 说说 解释 介绍 一下 叫 叫做 算 有没有 是不是 知道 了解 笔记 资料 讲义 意思 东西 简单 一点 一两 几 句话 一句 话 告诉
  简述 试述 论述 阐述 区别 不同 差别 一样 不一样 区分 分清 搞混 分不清`.split(/\s+/),
);

/** What is more common tells nothing, and what is rarer no more than this. */
export const [COMMON, RAREST] = [3.2, 9];
/** "SAS 多少分" is about SAS. */
const FOREIGN = 4;
const weightIn = (word: string) =>
  /^\d+$/.test(word)
    ? word.length / 2
    : Math.max(isForeign(word) && word.length > 1 ? FOREIGN : 0, Math.min(RAREST, rarityOf(word)) - COMMON);
/** A letter tells less than a word. */
const LETTER = 0.6;
/** So much is what a question is about. */
export const TELLING = 3.5;
export const lettersIn = (text: string) => text.toLowerCase().replace(/[^\p{L}\p{N}]|的/gu, '');

/** The dictionary takes them along with what stands beside them: "多厚要". */
export const ASKING =
  /(?:多少|几(?![何率乎]))个?\p{Script=Han}|多少|(?:[有的]|什么)+内容|什么|为啥|干嘛|[啥谁吗嘛呢]|咋[办样]?|怎[么样]{0,2}|哪[一几]?\p{Script=Han}?|[如为]何|多[久长大远高重厚宽深快]/gu;

/** What is longer was pasted. */
const LONGEST = 300;
/** Whoever asks names first what it is about. */
const FIRST = 1.5;

/** "能签" isn't in the dictionary, which guesses that it is one word. */
const GUESSED = /^[能会要](?=\p{Script=Han}$)/u;

/** "fe2+", "c++" */
const CHARGED = /([a-z][a-z\d]*[+-]+)(?![a-z\d])/;
export function termsIn(asked: string): Term[] {
  const text = asked.slice(0, LONGEST).toLowerCase().replace(ASKING, ' ');
  const words = text
    .split(CHARGED)
    .flatMap((part, at) =>
      at % 2
        ? part
        : searchedWordsOf(part).map(({ word, tag }) => (tag === 'x' ? word.replace(GUESSED, '') : word)),
    )
    .filter((word) => /[\p{L}\p{N}]/u.test(word) && !POINTS.test(word) && !AROUND.has(word));
  return [...new Set(words)]
    .map((word) => ({ word, weight: weightIn(word) * (word.length > 1 ? 1 : LETTER) }))
    .filter(({ weight }) => weight)
    .map(({ word, weight }, place) => ({ word, weight: place ? weight : FIRST * weight }));
}

/** What only holds a question together. */
const HOLDS = /什么|多少|非得|干嘛|[怎咋这那]么?|[几吗嘛呢哪啥是的了得有为个啊吧不要会能在我都]/g;
/** "bid", "fe2+": as short as they are, they are read as one sign. */
const FOREIGN_NAME = /[a-z](?:[a-z\d]+[+-]*|[+-]+)(?![a-z\d])/g;
/** The "里" of "ATP里的A" tells nothing of what is asked for. */
const lettersAsked = (asked: string) => [
  ...(asked.toLowerCase().match(FOREIGN_NAME) ?? []),
  ...new Set(
    wordsOf(asked)
      .flatMap(({ word, tag }) => (AROUND.has(word) || (word.length < 2 && tag === 'f') ? [] : word))
      .join('')
      .replace(HOLDS, '')
      .match(/\p{Script=Han}/gu),
  ),
];

/** The words of a topic that stand for something, each of which its texts have to say. */
export const namesIn = (topic: string) =>
  searchedWordsOf(topic)
    .filter(({ word, tag }) => /[\p{L}\p{N}]/u.test(word) && !/^[upcryefd]/.test(tag))
    .map(({ word }) => word.toLowerCase());

/** "四种", "三大类", "几期", but not "三个月" */
export const KINDS = '(?:[种类条样项步期派层]|[个点大](?!月|小时))';
/** "生产者", "行政机关", "英法联军" */
const SOMEBODY = /[者员主家帝王亲军师人]$|[皇王太]后$|机关|部门|公司/;
/** "西安事变" tells of nobody who began it. */
const EVENT = /(?:事变|革命|战争|抗战|起义|条约|运动|会议|变法)$/;
const LISTS = new RegExp(`、.+|（2）|→.+→|[两二三四五六七八九十]${KINDS}`);
/** But not that of "O2" */
const AMOUNT = /(?<![a-z])\d|[〇零一二三四五六七八九十百千万半两]/i;
const MONEY = /[\d百千万亿] *(?:[千万亿元块两倍%‰]|银元)|[百千万]分之/;
const DAY = /(?<![a-z])\d|[〇零一二三四五六七八九十][年月日号天]|[周月初][一二三四五六日末底]|星期|礼拜/i;
const DYNASTY = /[朝时]代|[夏商周秦汉晋隋唐宋辽金元明清]/;
/** What is asked for, and what its answer has in it most often. */
const WANTED: [asks: RegExp, tells: (text: string) => boolean][] = [
  [
    /谁|哪位|作者/,
    (text) =>
      wordsOf(text).some(
        ({ word, tag }) =>
          word.length > 1 && ((/^n[rzt]/.test(tag) && !EVENT.test(word)) || SOMEBODY.test(word)),
      ),
  ],
  [new RegExp(`哪[几些两三四五六七八九]|几${KINDS}|都有`), (text) => LISTS.test(text)],
  // The year of a treaty doesn't tell what was paid for it.
  [/多少[钱元块]|[赔罚]了?多少/, (text) => MONEY.test(text)],
  [/朝代/, (text) => DYNASTY.test(text)],
  [/哪一?[天月]|几[月号]/, (text) => DAY.test(text)],
  [/什么时候|哪一?年/, (text) => AMOUNT.test(text) || /[前后早晚季代]|时候/.test(text)],
  [/多少|(?<![这那前后])几(?![何率乎])|多[久长大远高重厚宽深快]/, (text) => AMOUNT.test(text)],
  [/[怎咋](?:么|样)?[计求]?算|公式|方程式/, (text) => /[=＝×÷*/+]|[乘除加减]/.test(text)],
  [/为什么|为何|为啥|原因/, (text) => /因|由于|所以|导致|为了|使|让|防止|避免|没有|→/.test(text)],
];
/** "三省各自管什么" */
const EACH = new RegExp(`各自?|分别|每${KINDS}|[列过]一?[下遍]`);
const ALL = new RegExp(
  `讲讲|说说|介绍|内容|步骤|流程|怎么[做弄]|哪[些几]|(?<!第)[几两二三四五六七八九十]${KINDS}|都[有是]?.{0,2}[啥谁什]`,
);
export const DIFFERS = /区别|不同|不一样|差别|差在|差哪|区分|分清|分不清|搞[混反]|[怎咋]么?分/;
const BETWEEN = /^(?:[和与跟同、+]|以及|还是|vs)$/i;
/** "年数总和法" is one of them. */
export const sidesIn = (asked: string) =>
  wordsOf(asked)
    .map(({ word }) => (BETWEEN.test(word) ? '\n' : word))
    .join('')
    .split('\n')
    .filter((side) => termsIn(side).length);
/** "再详细讲讲", "没看懂", "举个例子" */
const MORE =
  /举?[几一]?个?例子?$|(?:再|具体|详细|仔细|展开|继续)(?:一?[点些]|[讲说]+|$).{0,3}|[没看不]太?看?懂|不明白|换个说法|还有(?:吗|别的|其他|更多)/;
/** "那拘役呢", "它的条件": it goes on from what was asked before. */
const GOES_ON = /^那|^[和跟]|呢[？?]?$|[他她它]|[这那][么样]|[这那二两][个种]?[者种]/;
/** "什么是动能" */
export const DEFINES = /^(?:什么|啥)(?:是|叫)|是(?:什么|啥)(?:意思|东西)?[？?]?$/;
/** What names so much leans on nothing before it. */
const ENOUGH = 12;
const weightOf = (terms: Term[]) => sum(terms.map(({ weight }) => weight));
export const standsAlone = (asked: string) => weightOf(termsIn(asked)) >= ENOUGH;

export const saysMore = (message: string) =>
  MORE.test(message) && weightOf(termsIn(message.replace(MORE, ' '))) < TELLING;

/** Wants no more than a sentence or two. */
export const asksInShort = (message: string) =>
  /[一两几]句|短一?点|别太长|别长篇|简[单短](?:[点说讲]|地)/.test(message);

/** "23. …", "【单选】…" */
const NUMBER_OF = /^\s*(?:\d+[.、．]\s*|【[^】]{1,6}】)+/;
/** "我哪天考生理" and "财管什么时候考" ask for an exam, and the dictionary finds "考生" in the first. */
const SITS = /(?<=[哪几].?[天号月]|时候)考(?![试研])([^，。？?]*)/g;

/** What a message asks, which may go on from those `before`. */
export function readQuestion(message: string, before: string[] = []): Question {
  const asked = message.slice(0, LONGEST).replace(NUMBER_OF, '').replace(SITS, ' $1考试');
  const own = termsIn(asked);
  const last = before.length ? readQuestion(before.at(-1) ?? '', before.slice(0, -1)) : undefined;
  const differs = DIFFERS.test(asked);
  const named = differs ? sidesIn(asked.replace(DIFFERS, ' ')) : [];
  const sides = differs && named.length < 2 ? before.slice(-2) : named;
  const asksAnew = asked.search(ASKING) >= 0 && !/^[^，\s]{1,12}呢[？?]?$/.test(asked);
  const wants = {
    asked,
    asksForAll: ALL.test(asked) || EACH.test(asked),
    asksForEach: EACH.test(asked),
    letters: lettersAsked(asked),
    signs: signsIn(lettersIn(asked.replace(ASKING, ' '))),
    wanted: WANTED.find(([asks]) => asks.test(asked))?.[1] ?? (asksAnew ? undefined : last?.wanted),
    sides: sides.length > 1 ? sides : [],
  };
  if (!last || (weightOf(own) >= ENOUGH && !GOES_ON.test(asked)))
    return { ...wants, terms: own, context: [] };
  const context = [...last.terms, ...last.context].filter(
    ({ word }) => !own.some((one) => one.word === word),
  );
  const signs = wants.signs.size || (own.length && !asksAnew) ? wants.signs : last.signs;
  // "怎么算" names nothing itself.
  if (!own.length)
    return { ...last, ...wants, asked: last.asked, letters: last.letters, signs, goesOn: 'further' };
  return { ...wants, terms: own, signs, context, goesOn: asksAnew ? 'further' : 'alike' };
}
