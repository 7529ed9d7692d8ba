import { grouped } from '@/lib/grouped';
import { isAside } from './asides';
import { ASKS } from './asks';
import { namesThing, partedIn } from './borders';
import { couplesIn, wordsOf } from './words';

const TIME =
  '(?:(?:\\d{2,4}[-/.年])?\\d{1,2}[-/.月]\\d{1,2}日?\\s+)?(?:[上下]午|晚上)?\\s?\\d{1,2}:\\d{2}(?::\\d{2})?';
/** "小鹿 19:02" above what somebody wrote, and "[20:11] 王一鸣: …" before it. */
const SPEAKER = new RegExp(
  `^(?:\\S.{0,20}?\\s+${TIME}$|${TIME}\\s+\\S{1,8}$|\\[?${TIME}\\]?\\s+[^：:]{1,16}[：:]\\s*|[^：:\\s]{1,16}\\s*[\\[(（]${TIME}[\\])）][：:]?\\s*)`,
);

/** "老姜：…" */
const NAMED =
  /^(?!(?:[问答借贷错对误AQ]|正确|注意?|例[如子]?|解析)\d*[：:])([^\s：:，。]{1,8})[：:]\s*(?=\S)/;
/** Several who each say something again and again have a chat, and no list. */
const [OFTEN, SEVERAL, MOST] = [3, 2, 0.7];
function areNamed(lines: string[]) {
  const said = grouped(
    lines.filter((line) => NAMED.test(line)),
    (line) => NAMED.exec(line)?.[1],
  );
  const often = [...said.values()].filter(({ length }) => length >= OFTEN);
  return often.length >= SEVERAL && often.flat().length > MOST * lines.filter(Boolean).length;
}

/** "小雨：" above what she wrote */
const ALONE = /^([^\s：:，。]{1,8})[：:]$/;
/** Labels that come again, as "病因：" does, are words that a dictionary knows. */
function areAlone(lines: string[]) {
  const names = lines.flatMap((line) => ALONE.exec(line)?.[1] ?? []);
  const people = names.filter((name) => /^(?:nr|x)/.test(wordsOf(name)[0]?.tag ?? ''));
  return [...grouped(people, (name) => name).values()].filter(({ length }) => length > 1).length >= SEVERAL;
}

type Said = { who: string; words: string };
/** "高三7班学习群(52)", "晚上9:12", "李老师撤回了一条消息", "[语音 12秒]": nobody says it. */
const UNSAID = new RegExp(
  `^[—\\s-]*${TIME}[—\\s-]*$|群\\s?(?:[(（]\\d+[)）]|的?\\s?聊天记录)?$|(?:撤回了一条消息|加入了?群聊)$`,
);
const SENT = /\[\p{Script=Han}{1,3}(?: \d+秒)?\]|^@\S+\s+/gu;

/** "是1842年吧", "…多雨 对不", "是暖的？": they aren't sure themselves. */
const GUESSING = /(?:吧|对不|[对是好]吗|是不是)[?？!！。~]*$/;
const GUESSES = new RegExp(`${GUESSING.source}|^[^谁什啥哪几多少怎吗呢何]*[?？]$`);
const AGREES = /^(?:对[的啊呀]?|是的|没错|嗯+|好[吧的]?|[哦噢啊]*那?是?我(?:记|搞|看)错了)(?:[，。！!\s]+|$)/;
/** "不对 1840年", "不可以！", "你确定？", "《南京条约》才是…" */
const DENIES = /^(?:不(?:[对是]|(?:可以|行|能|会)[！!，,。\s])|错|反了|[?？]|你?确定)|(?<!我)记错|才是/;
/** "1919！！" */
const VALUE = /^\d[^，。]{0,7}$/;

/** Whether somebody only answers what another said just before, or says otherwise. */
function answers({ who, words }: Said, last?: Said) {
  if (!last || last.who === who) return false;
  if (DENIES.test(words)) return true;
  if (words.length >= last.words.length || isAside(words)) return false;
  const told = last.words.slice(partedIn(last.words)?.name.length);
  return (
    VALUE.test(words) ||
    couplesIn(words).some((couple) => /^\p{Script=Han}+$/u.test(couple) && told.includes(couple))
  );
}

/** Who types to others leaves out the mark: "醉驾几年不能考". Neither "什么时候吃都行" nor "警告牌放哪：车后50米" asks. */
const WONDERS =
  /^[^。；：→]{0,30}?(什么|啥|干嘛|咋|怎么|怎样|哪|(?<![这那近前后过好十])几(?=[年月天次个岁分种条点级])|谁|多少|多[久长大高远宽深]|(\p{Script=Han})不\2|[吗呢]$)(?!.{0,30}(?:[都也]|\1)|[^：]*：.)/u;
const isQuestion = ({ words }: Said) => (ASKS.test(words) || WONDERS.test(words)) && !GUESSES.test(words);
/** "德育的也发一下", "教学法的来点呗", "心电图的谁会": they want to be told, and say nothing of what. */
const WANTS =
  /呗[。！~]*$|(?:来|发|讲|说|给)(?:一?[下点份些]|[说讲])[吧呀啊]*[。！~]*$|^求(?![和积解导])|谁(?:会$|有(?!权))/;
/** "还有德育的 榜样示范法是…" */
const LEADS_ON = /^(?:还有|再有|再就是|然后)\S{1,8}?的[\s，,]+(?=\S{4})/;
/** What somebody asks, without what they say of themselves: "古建筑屋顶等级呢 老是记混". */
function askedBy(one: Said) {
  const parts = one.words.split(/(?<=[\s，,？?])/).filter((part) => !isAside(part));
  const words = parts.join('').trim();
  return isQuestion({ ...one, words }) ? words.replace(/[?？]*$/, '？') : '';
}
/** Shorter are "收到" and "哦哦谢谢". */
const LEAST_SAID = 5;

/** What is sure in a chat: neither a guess, nor what others put right, nor how they do. */
const sureIn = (all: Said[]) =>
  all.flatMap((one, at): Said[] => {
    const [last, next] = [all[at - 1], all[at + 1]];
    const reply = next?.who === one.who ? undefined : next;
    // "降糖药怎么吃啊老忘": what follows says by itself what it is about.
    if (WANTS.test(one.words)) return [];
    const words = askedBy(one);
    if (words || isQuestion(one)) return words ? [{ ...one, words }] : [];
    if (last && askedBy(last)) return reply && DENIES.test(reply.words) ? [] : [one];
    const isAgreed = !!reply && AGREES.test(reply.words);
    if (reply && !isAgreed && !isQuestion(reply) && answers(reply, one)) return [];
    const said = isAgreed ? one.words.replace(GUESSING, '') : one.words;
    if (GUESSES.test(said) || DENIES.test(said) || answers(one, last)) return [];
    const told = said.replace(AGREES, '');
    // "对，扣6分": of what, another said.
    const isOfLast = told !== said && !namesThing(told) && !partedIn(told);
    return isOfLast || told.length < LEAST_SAID ? [] : [{ ...one, words: told }];
  });

/** What is said in a chat, by whom. */
const speakerIn = (lines: string[]) => (areNamed(lines) ? NAMED : areAlone(lines) ? ALONE : SPEAKER);
function saidIn(text: string): Said[] {
  const lines = text.split('\n').map((line) => line.trim());
  const speaker = speakerIn(lines);
  if (lines.filter((line) => speaker.test(line)).length < 2) return [];
  let who = '';
  return lines.flatMap((line) => {
    const [named = ''] = speaker.exec(line) ?? [];
    if (named) who = named.replace(new RegExp(TIME), '');
    else if (UNSAID.test(line)) return [];
    const words = line.slice(named.length).replace(SENT, '').trim().replace(LEADS_ON, '');
    return words ? { who, words } : [];
  });
}

/** "02:10 …": beside what is said in a lecture or a video stands when, line by line. */
const WHEN = /^[^\S\n]*[[(（【]?\d{1,2}:\d{2}(?::\d{2})?[\])）】]?\s+(?=\S)/gm;
function withoutClock(text: string) {
  const timed = text.match(WHEN)?.length ?? 0;
  return timed > 2 && 2 * timed > text.split(/\n+/).length ? text.replace(WHEN, '') : text;
}

/** No more lines head a chat. */
const LONGEST_OPENING = 4;
/** A chat without who wrote when; an answer stands right below its question. */
export function withoutSpeakers(said: string): string {
  const text = withoutClock(said);
  const all = saidIn(text);
  if (!all.length) return text;
  const lines = text.split('\n').map((line) => line.trim());
  const from = lines.findIndex((line) => speakerIn(lines).test(line));
  // Notes that end in a chat stay as they are.
  if (from > LONGEST_OPENING) {
    const [notes, chat] = [lines.slice(0, from), lines.slice(from)].map((part) => part.join('\n'));
    return `${notes}\n\n${withoutSpeakers(chat ?? '')}`;
  }
  return sureIn(all)
    .map(({ words }, at, all) => {
      if (ASKS.test(all[at - 1]?.words ?? '')) return words;
      // What says nothing by itself would head the next, and the first message all.
      return `\n${at && partedIn(words) ? words : words.replace(/(?<![。！？：])$/, '。')}`;
    })
    .join('\n');
}

const byPerson = (said: Said[]) => [...grouped(said, ({ who }) => who).values()];

/** Several take turns in a chat: hours stand in a plan, too. */
function takeTurns(said: Said[]) {
  const turns = said.filter(({ who }, at, all) => who !== all[at - 1]?.who);
  return byPerson(turns).filter(({ length }) => length > 1).length >= SEVERAL;
}

/** The same of a text that is surely a chat. */
export function sureOfChat(said: string) {
  const text = withoutClock(said);
  return takeTurns(saidIn(text)) ? withoutSpeakers(text) : text;
}

/** A quiz that is held in a chat, as it is said by whoever asks and tells the answers as well; others only guess then. */
export function withoutGuesses(text: string) {
  const all = saidIn(text);
  const solves = ({ words }: Said) => /答案|选\s?[A-H](?![a-z])/.test(words);
  const own = byPerson(all).find((said) => said.filter(solves).length > 1);
  const isTold = own?.some(({ words }) => /[?？]|[(（]\s*[)）]/.test(words));
  const said = isTold ? own : takeTurns(all) ? all : undefined;
  return said?.map(({ words }) => words).join('\n') ?? text;
}

/** Who lectures speaks to somebody. */
const LECTURES = /同学们?|大家|咱们|(?:那|好)我们|[，。\s](?:嗯|呃|对吧|是吧|好吧)|[吗呢啊]，|听清楚|记住/g;
const LEAST_SPOKEN = 4;
/** "那我们先看第一个呢，" */
const BEGINS =
  /(?<=^|[。？！，；\s])(?:(?:那么?|然后|好的?|嗯|呃|哎|接着|所以|首先|其次|最后|还有|另外|再有?|(?:先|再|接着)?[说讲看](?:一下)?|我们|咱们|第[一二三四五六七八九](?:个|(?=[，呢\s]))|[一另再有]个)(?:呢|啊|是|就)?[，、\s]?)+(?=\p{Script=Han}{2})/gu;
/** "青苗法呢，就是…", "什么叫肾糖阈呢 就是…" */
const TELLS =
  /(?<=^|[。？！，；\s])(?:什么(?:叫|是))?([^，。？！；：\s]{2,12}?)(?:[呢啊嘛]?[，？\s]+(?:它?(?:其实)?就是|指的?是)|是(?:什么|怎么样?的?|谁)[呢啊]?[，？\s]+(?:就?是)?)/gu;

/** What is said in a lecture, as somebody would write it down. */
export function writtenDown(text: string) {
  if ((text.match(LECTURES)?.length ?? 0) < LEAST_SPOKEN) return text;
  return text
    .replace(BEGINS, '')
    .replace(TELLS, '$1：')
    .replace(/(?<=[。！])(?=\S)/g, '\n');
}
