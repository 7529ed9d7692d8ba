import { today } from '../../schedules/schedules';
import { sent } from '../../sent';
import type { ChatCard } from '../records';
import { asksFor, type Turn } from '../turn';
import { wishOf } from '../wishes';
import { namedIn } from './naming';
import { occasionsOf } from './occasions';
import { BREAK, CORRECTS, DECLINES, hasDay, hasHour, isNamedIn, type Thing, thingsAfter } from './reading';
import { ANY_HOUR, saysWhen, timesIn, toldIn } from './times';

/** What a message means for the calendar. */
export type Meant =
  /** Takes or declines what was offered. */
  | { does: 'decide'; cards: ChatCard[]; as: 'confirmed' | 'dismissed' }
  /** Things at their times, and all that was said of them; `instead` was offered before. */
  | { does: 'remind'; things: Thing[]; said: string[]; instead?: ChatCard; asks?: boolean }
  | { does: 'plan'; said: string[]; instead?: ChatCard }
  /** Wants something else changed that stands there. */
  | { does: 'change' };

/** What is longer was pasted. */
const LONGEST = 100;
const LONGEST_NAME = 20;

const CONTEXTS = ['study_planner', 'schedule_planner'];
/** Of a plan that was proposed before, wherever the conversation has come to. */
export const CHANGES =
  /^(?:[学换是]|还是|不[对是])|[改换][成到为]?|再来|调整|推迟|提前|延后|缩短|延长|不[学排要]/;

const YES =
  '(?:好|行|可以?|嗯|对|是|要|中|成|妥|ok|okay|yes|没(?:问题|错|毛病|事)|确[认定]|同意|就|那就|按你说|安?排|定|帮我|都?[加写放记存][进入到]?(?:上|去|日历)?)';
const AGREES = new RegExp(
  `^${YES}(?:${YES}|[按照]?[这那]么?[样个]?|办|来|谢谢你?|[的了吧啦呀哈嘞滴哒哦噢呗呢下去里\\s，,。.！!～~])*$`,
  'i',
);
const ADDS = /(?:[加写放记存排][到进入]|确认).{0,4}$/;
const OF_ALL = /[都全]|所有|[两三几]个/;
const OF_PROPOSED = /(?:刚才?|[这那]个|上面).{0,6}(?:提醒|闹钟|计划|安排|日程|[加写记排说]的)/;

/** Wants to know something. */
export const ASKS = /怎么|如何|咋|什么|啥|几[点号天]|多[久少]|哪|谁|为什么/;
const WONDERS = /(.)不\1|[吗么嘛][?？]?$|[?？]$|是否/;
/** Is about what already stands in the calendar, which the learner changes there: "把明天的背单词改到10点". */
const OF_ENTRY =
  /取消|删|去掉|撤[销掉]|(?:不用|不要|(?<!分)别)再?(?:提醒|叫我)|(?:^(?:请|帮我)?把|的).+(?:(?:改|挪|移|换|调整?|推迟|推|提前|延后)[到至成为]|往[前后])/;
/** What was agreed to is changed only by who says so: "那我三点去" doesn't. */
const REVISES =
  /改|挪|移|换|推|延|[早晚提]前?(?=[\d一两二三四五六七八九十半])|不[是对要用]|还?是|应该|错|也|吧/;
/** "换个时间" names none. */
const ONLY_MOVES = /时间不对|[改换调].{0,3}(?:时间|日[子期])|推迟|提前|太[早晚]|[早晚]一?[点些]|不行|没空/;

/** Whether a message asks by itself for something to stand in the calendar at its time, and tells nothing of a plan. */
export function isToRemind(message: string, context = '') {
  const { words, untimed } = toldIn(message);
  // "今晚不用提醒，明晚九点提醒我"
  if (message.length > LONGEST || OF_ENTRY.test(words)) return false;
  const { asks, isCalled } = namedIn(message);
  const things = thingsAfter([], message) ?? [];
  const rest = isCalled ? things.reduce((rest, { title }) => rest.replace(title, ''), words) : words;
  if (ASKS.test(rest)) return false;
  const isNamed = things.some(({ title }) => title);
  const wish = wishOf({ message, before: [] });
  if (asks) {
    const isTimed = things.length > 0 && things.every(({ whens }) => whens.some(hasHour));
    const isRepeated = things.some(({ whens }) => whens.some(({ every }) => every));
    // "下周帮我排一下刑法" asks for a plan.
    if (!isCalled && /排/.test(message) && !(isTimed && isNamed && !isRepeated)) return false;
    // "能不能每天提醒我" only asks whether that can be done.
    if (timesIn(message).some(saysWhen)) return isNamed || isTimed || !isRepeated;
    return (isNamed && isCalled) || wish === 'remind' || (!isNamed && /个/.test(message));
  }
  // Whoever doesn't ask has to say what, on which day and when, and nothing else: "明天八点有早课 真不想去" is no wish.
  const isOther = (clause: string) => {
    const { name } = namedIn(clause);
    return !!name && !timesIn(clause).length && !things.some(({ title }) => title.includes(name));
  };
  // In a chat for plans, "马原 每周二晚上八点" is one.
  if (CONTEXTS.includes(context) || WONDERS.test(message) || message.split(BREAK).some(isOther)) return false;
  const { occasions, over } = occasionsOf(things);
  const isDated = things.every(
    ({ title, whens }) => title && whens.some((when) => hasDay(when) && when.clocks.length),
  );
  const isAside = namedIn(untimed.replace(/\s+/g, '')).isAside;
  return !isAside && isDated && wish !== 'plan' && !!occasions.length && !over.length;
}
/** Only says that it is to be written down: "帮我记着". */
const isNote = (message: string) => {
  const { name, asks } = namedIn(message);
  return asks && !name && !timesIn(message).length;
};
const LONGEST_BEGINNING = 3;
/** What was said before of something that is whole only with this message: "帮我记一下考试" – "下周四" – "两点半". */
function begunIn({ before, message, context }: Turn) {
  const titles = (thingsAfter([], message) ?? []).flatMap(({ title }) => title || []);
  const [last = ''] = before.slice(-1);
  // "提醒我交实验报告" – "明天晚上十点前要交"
  const isOfLast = titles.length > 0 && titles.every((title) => namedIn(last).name.includes(title));
  if (isOfLast && isToRemind(last) && !timesIn(last).length) return [last];
  // "明天下午想去剪头发" – "那你三点提醒我"
  const lacksName = isNote(message) || (isToRemind(message) && !titles.length);
  if (!lacksName && (!timesIn(message).length || isToRemind(message))) return;
  const begun = [1, 2, LONGEST_BEGINNING]
    .map((length) => before.slice(-length))
    .filter((said) => isToRemind([...said, message].join('，'), context));
  const isNamed = (said: string[]) =>
    thingsAfter([], said.join('，'))?.some(({ title, whens }) => title && (!lacksName || whens.length));
  return begun.find(isNamed) ?? (lacksName ? undefined : begun[0]);
}

/** Whether a message takes or declines what was offered, and says no more than that. */
function decisionIn({ proposed, offers, isOfProposed, message }: Turn): Meant | undefined {
  const { named, refused } = toldIn(message, true);
  const said = message.replace(ANY_HOUR, ' ').trim();
  if (!proposed || named.length || WONDERS.test(message)) return;
  if ((!said || AGREES.test(said) || isNote(said)) && (isOfProposed || ADDS.test(message)))
    return proposed.status === 'pending' || ADDS.test(message)
      ? { does: 'decide', cards: [proposed], as: 'confirmed' }
      : undefined;
  if (!(isOfProposed || OF_PROPOSED.test(message)) || refused.length) return;
  // "不要了 换马原"
  if (!DECLINES.test(said) || CHANGES.test(message)) return;
  const titlesOf = ({ card_data }: ChatCard) =>
    sent(card_data)
      .parts('entries')
      .flatMap((entry) => entry.text('title') ?? []);
  // "看球那个不用了"
  const meant = offers.filter((card) => titlesOf(card).some((title) => isNamedIn(message, title)));
  const isPart = meant.some((card) => titlesOf(card).some((title) => !isNamedIn(message, title)));
  if (isPart) return;
  const cards = OF_ALL.test(message) ? offers : meant.length ? meant : offers.slice(0, 1);
  return cards.length ? { does: 'decide', cards, as: 'dismissed' } : undefined;
}

/** What is to stand in the calendar, and all that was said of it; nothing where the message is about something else. */
function reminderIn(turn: Turn): Meant | undefined {
  const { proposed, isOfProposed, message, context } = turn;
  const { name } = namedIn(toldIn(message, true).untimed);
  const isNew = isToRemind(message, context);
  // "几点好呢 九点吧"
  const [final = ''] = message.split(BREAK).filter(Boolean).slice(-1);
  if (!isNew && (ASKS.test(final) || WONDERS.test(final))) return;
  // "改到大后天吧" is still of what was offered a while ago.
  const isOfOffer = isOfProposed || (proposed?.status === 'pending' && !name && CORRECTS.test(message));
  const begun = isOfOffer ? undefined : begunIn(turn);
  const instead = begun || proposed?.card_data.isPlan ? undefined : proposed;
  const said = begun ?? instead?.said ?? [];
  const things = said.reduce<Thing[]>((things, message) => thingsAfter(things, message) ?? things, []);
  const after = said.length ? (thingsAfter(things, message) ?? (begun && things)) : undefined;
  const isMeant =
    after && things.length > 0 && after.length > things.length
      ? // What is added to an offer is offered with it: "还有后天晚上七点健身".
        isOfProposed && (!isNew || instead?.status === 'pending')
      : (begun || isOfOffer || !name) && (instead?.status !== 'confirmed' || REVISES.test(message));
  if (after && isMeant) return { does: 'remind', things: after, said: [...said, message], instead };
  if (isNew) return { does: 'remind', things: thingsAfter([], message) ?? [], said: [message] };
  // "图书馆两点才开门" may mean another hour.
  const isUnclear = instead?.status === 'pending' && timesIn(message).some(saysWhen) && !planIn(turn);
  return instead && isOfProposed && (isUnclear || ONLY_MOVES.test(message))
    ? { does: 'remind', things, said, instead, asks: true }
    : undefined;
}

/** "周五去掉" takes a day out of what is being planned, and is of the calendar otherwise. */
const isOfEntry = ({ message, isOfProposed }: Turn) =>
  !ASKS.test(message) &&
  OF_ENTRY.test(isOfProposed ? toldIn(message, true).words : message) &&
  timesIn(message).some(({ day = '' }) => day >= today());

/** "百日维新历时83天吗？", but not "晚上八点行吗？" */
const ASKS_WHETHER = /(?<![行好成对]|可以)[吗么][?？]?$/;

/** What others do is no wish: "我同学说每天背50个单词", "听说有人一天学十个小时". */
const OF_OTHERS = /[他她]|听说|[有别]人|人家|(?:同学|室友|朋友|老师|[妈爸姐哥弟妹]).{0,4}(?:说|每天|天天|都)/;
export const STUDIES = /学(?![校生期长姐院号])|复习|背|刷|练|备考|突击|速成/;
/** Says only that it doesn't fit. */
export const TOO =
  /周[一二三四五六日天].{0,2}[休不]|换个?(?:科目|别的)|太(紧|满|多|累|赶|难|松|少|长|短|快|慢)|(紧凑|轻松|宽松|快|慢|多|少|紧|松)一?[点些]/;

/** A plan, with what was said of it before; nothing where the message is about something else. */
function planIn(turn: Turn): Meant | undefined {
  const { proposed, isOfProposed, context, message, before } = turn;
  const wish = wishOf(turn);
  const isOther = ASKS_WHETHER.test(message) && !CHANGES.test(message) && !STUDIES.test(message);
  const asks = /删|取消/.test(message) || ASKS.test(message) || isOther;
  // "还有20天考教资，每天能学一个半小时"
  const times = asks ? [] : timesIn(message);
  const tellsTime = times.some((time) => time.minutes || time.clock !== undefined || time.every);
  const tellsPlan =
    tellsTime && STUDIES.test(message) && times.some(({ lasts, day, every }) => every || (lasts && !day));
  const [last = ''] = before.slice(-1);
  // "给我排个计划" – "想学什么？" – "马原"
  const isBegun =
    (!wish || wish === 'begin') &&
    !asks &&
    message.length <= LONGEST_NAME &&
    wishOf({ message: last, before: [] }) === 'plan';
  const isNew =
    wish === 'plan' ||
    (!isOfProposed && isBegun) ||
    (!wish && tellsPlan && !OF_OTHERS.test(message)) ||
    (CONTEXTS.includes(context) && (!wish || wish === 'begin' || tellsTime));
  const isOfPlan = !!proposed?.card_data.isPlan;
  const isAgreed = proposed?.status === 'confirmed';
  const names = timesIn(message).length > 0 || TOO.test(message);
  // What was agreed to is changed only by who says so, and another plan leaves it alone.
  const changes = CHANGES.test(message) || (!isAgreed && (names || asksFor(turn) !== message));
  if (isOfPlan && changes && !asks) return { does: 'plan', said: proposed.said, instead: proposed };
  // "明天下午3点提醒我喝水" tells nothing of a plan.
  return isNew ? { does: 'plan', said: before.filter((said) => !isToRemind(said)) } : undefined;
}

/**
 * What a turn means for the calendar, in this order: it decides about what was offered last, names something at its time
 * or changes that, speaks of what stands there already, or is about a plan.
 */
export function meantBy(turn: Turn): Meant | undefined {
  const { files, message } = turn;
  const isTyped = !files.length && message.length <= LONGEST;
  return (
    (isTyped &&
      (decisionIn(turn) ??
        reminderIn(turn) ??
        (isOfEntry(turn) ? { does: 'change' as const } : undefined))) ||
    planIn(turn)
  );
}
