import { grouped } from '@/lib/grouped';
import { SUBJECTS } from '../../discover/categories';
import { typedWordsOf } from '../../making/study/words';
import { dayAfter, today } from '../../schedules/schedules';
import type { ChatCard } from '../records';
import { isOfMissed, planIn, type Standing } from './standing';
import { numberIn, type Time } from './times';
import { isAlike } from './titles';
import { isThen, saysWhen, whensIn } from './whens';

/** What a message is said of: all that stands there, what was spoken of last, and what was offered in this sitting. */
export type Around = {
  all: Standing[];
  last?: ChatCard;
  offers: ChatCard[];
  /** What the last messages have called something there. */
  lately?: string[];
  /** The last reply has asked how something is to be changed. */
  wasAsked?: boolean;
};

/** How some words of a message tell what they are of: by its name, by when it is now, or only in passing. */
export type Spoken = { text: string; words: string; names: string[]; now: Time[] };

const TAKES_AWAY = /[不别莫甭删清撤关停划抹歇]|取消|请假|[空腾]出来|[去拿推]掉|移除|作废|免了|算了|跳过/;
/** "背不下来" can't, and "没取消" hasn't. */
const ONLY_COMPLAINS =
  /\p{Script=Han}不(?:下来?|动|进去?|完|到|起来?|来(?!了)|好|会|出来?|住|懂|清楚?|着)|没有?(?:取消|删)/gu;
/** Nothing is taken away on a guess: "背单词太难了" only complains. */
export const takesAway = (said: string) => TAKES_AWAY.test(said.replace(ONLY_COMPLAINS, ''));
/** "看牙那个改到五点", "把钢琴课取消": such a name has to be known. */
const OBJECT =
  /^\s*把?(\p{Script=Han}{2,8}?)(?:[那这][个次]|的?(?:提醒|闹钟))?(?:也|都|就)?(?:取消|删|去掉|不[去用要上]|改|推|挪|提前)/u;
const EXCEPT = /除了?/;
export const OF_ALL = /[都全]|所有|整体|统统|[两俩三几]个|俩|别的|其[他它余]|剩下/;
/** "那天别安排学习" says nothing of the dentist. */
export const OF_STUDY =
  /学习|复习|备考|计划|看书|书.{0,3}看|(?<![上放开同大中小初高数医法文理科化哲])学(?![校费生期院姐长妹弟员分历士位科区车])/;
const ONCE = /^(?!.*[每隔]).*(?:[这那下]一?[次节趟回]|一次)/;
const ALWAYS = /以后|每|一直|都|开始|起/;
export const PLACES =
  /(?<![到至])(?:第([一二三四五])|(前[面一头]|头一)|(最后|后[面一]))[那一]?(?:[个条次项节课](?!周|星期|礼拜)|((?<=第.|最后一)天))/;
/** These tell nothing of what is spoken of. */
const COMMON = /[^\p{L}]|[的了去来要有个一是我也不就还再那这到上下早晚点在和给把吧天周月日学改挪所全都每]/u;

export const SOME_DAYS = /(?<![提往之以])([前头]|最?后面?)([两二三四五])天(?![之以]?[前后])/;
/** "第二个改成八点", "前面那个就行", "后面两天的删掉" */
export function placed(entries: Standing[], said: string) {
  const [, which, count = ''] = SOME_DAYS.exec(said) ?? [];
  if (which) {
    const [run = []] = seriesIn(entries).sort((one, other) => other.length - one.length);
    const days = numberIn(count);
    // "前两天漏掉的"
    if (entries.some(isMissed)) return entries.filter(({ date }) => date >= dayAfter(today(), -days));
    // "后面两天不学了" are the next.
    return /最|[删剩]/.test(which + said) && which.includes('后') ? run.slice(-days) : run.slice(0, days);
  }
  const [, number = '', first, last, isDay] = PLACES.exec(said) ?? [];
  const titles = [...grouped(entries, ({ title }) => title).values()];
  const hours = [...grouped(entries, ({ date, timeStart }) => date + (isDay ? '' : timeStart)).values()];
  const isOfPlan = entries.every(isPlanned);
  const all = titles.length > 1 && !isDay && !isOfPlan ? titles : hours;
  return first ? all[0] : last ? all.at(-1) : all['一二三四五'.indexOf(number || '零')];
}

/** "背单词", "数据结构" */
const isStudied = ({ title }: Standing) =>
  /[学背读]|复习|刷题/.test(title) || SUBJECTS.some((name) => name.length > 1 && title.includes(name));
export const isPlanned = ({ tasks, subject }: Standing) => !!(tasks ?? subject);
/** What was written together under one name, or plans to learn one thing. */
export function seriesIn(entries: Standing[]) {
  const cards = [...new Set(entries.map(({ of }) => of))];
  return [
    ...grouped(entries, ({ of, title, subject = title }) => `${cards.indexOf(of)} ${subject}`).values(),
  ];
}

/** Those whose names share most with some words: "后天那针", of 打针. */
function likest(entries: Standing[], words: string) {
  const shareOf = ({ title, subject = title }: Standing) =>
    new Set(Array.from(subject).filter((letter) => !COMMON.test(letter) && words.includes(letter))).size;
  const most = Math.max(0, ...entries.map(shareOf));
  return most ? entries.filter((one) => shareOf(one) === most) : [];
}

export const IS_WORK = /作业|考|测验|[笔面]试/;
/** Where something is called just that, "护士资格" doesn't mean the exam, too. */
function calledBy(name: string, all: Standing[]) {
  // "数学作业" is no lesson.
  const entries = all.filter(({ title }) => !IS_WORK.test(name) || IS_WORK.test(title));
  const exact = entries.filter(({ title }) => title === name);
  return exact.length ? exact : entries.filter(({ title }) => isAlike(title, name));
}
/** "把8号晚上的内容改成…" says nothing of which it is. */
export const OF_ANYTHING = /时间|日期|日子|钟点|提醒|安排|日程|内容|通知|[全都]/;
function isThing(text: string) {
  const { word = '', tag = '' } = typedWordsOf(text).at(-1) ?? {};
  // "出差" is something, too, and "不想" isn't.
  return (
    (/^n(?!r)/.test(tag) || (/^vn?$/.test(tag) && word.length > 1 && !/[不想要能可]/.test(word))) &&
    !OF_ANYTHING.test(text)
  );
}
/** "饭局提前到六点" speaks of something else than what was told before, known or not. */
export const hasObject = (clause: string) => isThing(OBJECT.exec(clause)?.[1] ?? '');

export const isMissed = ({ date }: Standing) => date < today();

/** Which entries are spoken of: all that is said of them has to be so. None where that isn't clear. */
export function pointedAt(spoken: Spoken, around: Around, said: string) {
  const { text, words, names, now } = spoken;
  const { last, offers } = around;
  // "都挪到今晚", of what was missed and told
  const own = around.all.filter(({ of }) => of === last);
  const isOfPast = isOfMissed(text, now) || (own.length > 0 && own.every(isMissed));
  // "周末不排" is of the plan that was just offered, whatever else is on these days.
  const isOfOffer = !names.length && last?.status === 'pending' && !!planIn(last) && own.length > 0;
  const all = (isOfOffer ? own : around.all).filter((one) => isMissed(one) === isOfPast);
  const whens = whensIn(said, now).filter(saysWhen);
  const fits = (one: Standing) => !whens.length || whens.some((when) => isThen(when)(one));
  const ofLast = all.filter((one) => own.includes(one));
  const areSeveral = OF_ALL.test(text) || names.length > 1;
  const isOfStudy = !names.length && OF_STUDY.test(words);
  // Of a plan, all that is learnt of a subject, or else one of its lessons.
  const ofSubject = all.filter(({ subject }) => names.some((name) => subject?.includes(name)));
  const called = names.flatMap((name) => calledBy(name, all));
  const named = isOfStudy
    ? all.filter((one) => isPlanned(one) || isStudied(one))
    : all.filter(
        (one) => ofSubject.includes(one) || (called.includes(one) && !(ofSubject.length && one.subject)),
      );
  const hinted = likest(all, names.join('') || words.split(TAKES_AWAY).join(' '));
  const some = named.length ? named : hinted;
  if (!some.length && (names.length || isOfStudy || hasObject(words))) return [];
  const sitting =
    areSeveral && seriesIn(ofLast).length < 2 ? all.filter(({ of }) => of && offers.includes(of)) : ofLast;
  const recent = sitting.length ? sitting : all;
  // "除了周三 跳舞都不去了"
  const isOfThese = names.some((name) => new RegExp(`除了?${name}`).test(text));
  if (EXCEPT.test(text))
    return named.length && !isOfThese && whens.length
      ? named.filter((one) => !fits(one))
      : named.length
        ? (whens.length ? all.filter(fits) : recent).filter((one) => !named.includes(one))
        : recent.filter((one) => !fits(one));
  const isTold = some.length > 0 || whens.length > 0;
  const fitting = (some.length ? some : isTold ? all : recent).filter(fits);
  const found = placed(fitting, text) ?? fitting;
  const series = seriesIn(found);
  if (series.length > 1 && !areSeveral) {
    // "药不用吃了" has a letter of several names.
    if (!named.length && hinted.length && takesAway(text)) return [];
    const recently = found.filter((one) => ofLast.includes(one));
    // Of two that are called the same, either may be meant.
    const areAlike = new Set(found.map(({ title }) => title)).size === 1;
    if (names.length && named.length && areAlike) return [];
    // Subjects that take turns have one hour, and move together.
    if (isOfOffer && new Set(recently.map(({ timeStart }) => timeStart)).size === 1) return recently;
    const lately = recently.filter(({ title }) => around.lately?.some((name) => isAlike(title, name)));
    return lately.length ? lately : recently;
  }
  return found;
}

/** Of what is written, only the next where just that is meant: "就这一次", or "周一不去了" of what is on Mondays. */
export function onceOf(found: Standing[], { text, now }: Spoken, all: Standing[], isOff: boolean) {
  const [first] = found;
  const series = all.filter(({ of, title }) => of === first?.of && title === first?.title);
  const days = now.filter(({ day, every }) => day ?? every);
  const isOneDay = days.length > 0 && days.every(({ on = [''], every }) => on.length === 1 && !every);
  // "晚上那次不用了", of what is taken three times a day
  const isEach =
    !days.length && now.length > 0 && new Set(series.map(({ date }) => date)).size < series.length;
  const isOnce =
    !isEach &&
    first?.of?.status === 'confirmed' &&
    seriesIn(found).length === 1 &&
    (ONCE.test(text) || (!isPlanned(first) && isOff && isOneDay && !ALWAYS.test(text)));
  return isOnce ? found.filter(({ date }) => date === first.date) : found;
}
