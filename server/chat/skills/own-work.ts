import { isLesson } from '@/lib/courses/outline';
import { isGuideCourse } from '@/lib/courses/types';
import { grouped } from '@/lib/grouped';
import { FORMATS, formatOf } from '@/lib/library/formats';
import { sum } from '@/lib/sum';
import { SERIES } from '../../exams/series';
import { dayAfter, today } from '../../schedules/schedules';
import { dayInWords } from '../calendar/in-words';
import { entriesIn, planIn } from '../calendar/standing';
import { timesIn } from '../calendar/times';
import type { Services } from '../services';
import { isAbout, openSubjects } from '../subject';
import { asksFor, type Skill, type Turn } from '../turn';
import { wishOf } from '../wishes';
import { comingOf, namesThing } from './exam-dates';

const WEEK = 7;
const MINUTES_AHEAD = 8 * 60;
const MOST_LISTED = 8;
const KINDS = { question_bank: '刷题', flashcard: '闪卡', quiz: '测验', cloze: '填空' };
/** One of theirs, and how it stands. */
type Row = { title: string; about?: string; count?: number; told: string };
const lineOf = ({ title, told }: Row) => `- 《${title}》：${told}`;
type Thing = {
  named: RegExp;
  /** As they are counted: "道错题" */
  called?: string;
  rows?: (turn: Turn) => Row[];
  /** All that is told where there are no rows, else what stands before them. */
  told?: (turn: Turn) => string;
  /** What to do where they have none. */
  none?: string;
};

/** What learners have and have done, by what they call it; the first that a question names is told. */
export function ownWork(context: Services): Skill {
  const { store, overview, plans, lessons } = context;
  const subjects = openSubjects(context);
  const countsOf = ({ user }: Turn) => overview.of(user, dayAfter(today(), 1 - WEEK), today(), MINUTES_AHEAD);

  function inLibrary({ user: { id: user_id } }: Turn) {
    const folders = new Map(store.folders.where({ user_id }).map(({ id, title }) => [id, title]));
    return store.contents
      .where({ user_id, node_id: null, deleted_at: null }, { newest: true })
      .map(({ id, title, content_format, folder_id }) => ({
        id,
        title,
        about: folders.get(folder_id ?? 0),
        told: formatOf(content_format).label,
      }));
  }
  function lookBack(turn: Turn) {
    const { message } = turn;
    const time = timesIn(message.replace('刚', '今天')).find(
      ({ day = '9', lasts }) => day <= today() && !lasts,
    );
    const name = time?.day === today() ? '今天' : time ? message.slice(time.index, time.end) : '最近七天';
    const done = countsOf(turn).studied.filter(({ day }) => !time || day === time.day);
    const lines = [...grouped(done, ({ type, title }) => `${KINDS[type]}${title ? `《${title}》` : ''}`)].map(
      ([what, parts]) =>
        `- ${what}：${Math.max(1, Math.round(sum(parts.map(({ seconds }) => seconds)) / 60))} 分钟`,
    );
    return lines.length ? `${name}学了这些：\n\n${lines.join('\n')}` : `${name}没有学习记录。`;
  }
  function plansOf({ user, standing }: Turn) {
    const own = store.plans.where({ user_id: user.id }, { newest: true }).map((plan) => {
      const tasks = plans.detail(plan).weeks?.flatMap(({ tasks = [] }) => tasks) ?? [];
      const done = tasks.filter(({ status }) => status === 'done').length;
      return { title: plan.title, told: `${tasks.length} 项里完成了 ${done} 项` };
    });
    const inCalendar = standing.filter((card) => planIn(card) && card.status === 'confirmed');
    return [
      ...own,
      ...inCalendar.map((card) => {
        const entries = entriesIn(card);
        const last = dayInWords(entries.at(-1)?.date ?? today());
        return { title: planIn(card), told: `日历里还有 ${entries.length} 项，排到${last}` };
      }),
    ];
  }
  const coursesOf = ({ user }: Turn) =>
    store.courses
      .where({ user_id: user.id }, { by: 'last_activity_at', newest: true })
      .filter((course) => !isGuideCourse(course))
      .map((course) => {
        const all = lessons.outline(course, user).filter(isLesson);
        const next = all.find(({ status }) => status !== 'completed');
        const done = all.filter(({ status }) => status === 'completed').length;
        const ahead = next ? `，接下来是「${next.title}」` : '';
        const told = `${all.length} 节里学完了 ${done} 节${ahead}`;
        return { title: course.title, about: course.category, told };
      });
  function banksOf(turn: Turn) {
    const own = countsOf(turn).banks;
    const bank_id = own.map(({ id }) => id);
    const items = store.bankItems.countBy('bank_id', { bank_id });
    const done = store.lastVerdicts.countBy('bank_id', { bank_id, user_id: turn.user.id });
    return own.map(({ id, title, wrong }) => ({
      title,
      told: `${items.get(id) ?? 0} 道题，做过 ${done.get(id) ?? 0} 道，答对 ${(done.get(id) ?? 0) - wrong} 道`,
    }));
  }
  function cardsOf(turn: Turn) {
    const decks = inLibrary(turn).filter(({ told }) => told === FORMATS.flashcard.label);
    const cards = store.flashcards.countBy('content_id', { content_id: decks.map(({ id }) => id) });
    return decks.map((deck) => ({ ...deck, told: `${cards.get(deck.id) ?? 0} 张` }));
  }
  function studied(turn: Turn) {
    const { studied } = countsOf(turn);
    const minutesOn = (on?: string) =>
      Math.round(sum(studied.map(({ day, seconds }) => (day === (on ?? day) ? seconds : 0))) / 60);
    return `今天学了 ${minutesOn(today())} 分钟，昨天 ${minutesOn(dayAfter(today(), -1))} 分钟，最近七天学了 ${new Set(studied.map(({ day }) => day)).size} 天，一共 ${minutesOn()} 分钟。`;
  }

  const follows: Thing = {
    named: /关注/,
    called: '场关注的考试',
    rows({ user }) {
      const followed = store.examFollows.where({ user_id: user.id }).map(({ series_id }) => series_id);
      return SERIES.filter(({ id }) => followed.includes(id)).map((series) => {
        const day = comingOf(series)?.start_date;
        return { title: series.name, told: day ? `预计 ${dayInWords(day)} 考` : '日期待公布' };
      });
    },
    none: '告诉我考试的日期，我记进日历；常见的考试也可以在「学习日历」的「推荐考试」里点星标。',
  };
  const library: Thing = { named: /资料|文件|文档|内容|讲义|笔记|图/, called: '份内容', rows: inLibrary };
  const things: Thing[] = [
    {
      named: /错(?!误)|弱|最差/,
      called: '道错题',
      told: () => '错题在「数据与复习 → 错题本」里可以重做。',
      rows: (turn) =>
        countsOf(turn)
          .banks.filter(({ wrong }) => wrong)
          .map(({ title, wrong }) => ({ title, count: wrong, told: `${wrong} 道` }))
          .sort((one, other) => other.count - one.count),
    },
    {
      named: /收藏|标星/,
      told: (turn) => `你收藏了 ${countsOf(turn).favorites} 项，都在「数据与复习 → 收藏夹」里。`,
    },
    follows,
    {
      named:
        /(?:[学做背练干看]|复习)(?:[了的过]|的是)*.{0,2}(?:什么|啥|哪些|东西|内容)|回顾|学过|(?:昨|前)[天晚].{0,12}[题卡课]/,
      told: lookBack,
    },
    {
      named: /计划|任务|复习到/,
      called: '份学习计划',
      rows: plansOf,
      none: '告诉我想学什么、学多久，我来排一份。',
    },
    {
      named: /卡(?!住)|没有?掌握|词/,
      called: '组闪卡',
      told: (turn) => `还有 ${countsOf(turn).unknown_cards} 张闪卡没有掌握，在「数据与复习 → 不懂闪卡」里。`,
      rows: cardsOf,
    },
    { named: /课|[学看]到|学完|在学|进度|接着|继续|[小一几少]节/, called: '门课程', rows: coursesOf },
    {
      named:
        /学习?[了得]?(?:多久|多长|几(?!节)|多少(?!节)|怎么样|最[多久]|够)|学习.{0,2}(?:情况|时间|数据)|时长|坚持|连续|目标|达标|努力|表现/,
      told: studied,
    },
    { named: /题|正确率/, called: '个题库', rows: banksOf },
    library,
  ];
  /** "那课程呢" asks of the courses what was asked before. */
  function thingIn(turn: Turn) {
    const wish = wishOf(turn);
    // Of no exam that was named: those that they follow.
    if (wish === 'examDate') return namesThing(turn) ? undefined : follows;
    if (wish !== 'own') return;
    const named = [turn.message, asksFor(turn)].flatMap(
      (said) => things.find(({ named }) => named.test(said)) ?? [],
    );
    return named[0];
  }
  async function tell(thing: Thing, turn: Turn) {
    const { rows, told, called = '', none = '' } = thing;
    const { user, message } = turn;
    const subject = subjects.of({ user, message, before: [] });
    const telling = subject && thing === library ? await subjects.textsOn(user, subject.name) : [];
    const isNamed = ({ title, about }: Row) =>
      telling.includes(title) ||
      subject?.words.some((word) => isAbout({ name: word, words: [word] }, `${title} ${about}`));
    if (!rows) {
      // "我马原学得怎么样了" asks of all that there is on it.
      const all = things.flatMap((one) => (one === library ? [] : (one.rows?.(turn).filter(isNamed) ?? [])));
      const lines = all.slice(0, MOST_LISTED).map(lineOf).join('\n');
      return lines ? `和“${subject?.name}”有关的：\n\n${lines}` : (told?.(turn) ?? '');
    }
    const all = rows(turn);
    const named = all.filter(isNamed);
    // "我有没有高数的资料"
    if (subject && !named.length && /有/.test(message.slice(0, message.toLowerCase().indexOf(subject.name))))
      return `没有找到“${subject.name}”的。要我找公开的，就说“找${subject.name}的资料”。`;
    const shown = named.length ? named : all;
    if (!shown.length) return `你还没有${called.slice(1)}。${none}`;
    const rest = shown.length - MOST_LISTED;
    return [
      `${told?.(turn) ?? ''}你有 ${sum(shown.map(({ count = 1 }) => count))} ${called}：`,
      shown.slice(0, MOST_LISTED).map(lineOf).join('\n'),
      ...(rest > 0 ? [`另外 ${rest} 项在「我的 → 学习内容管理」里。`] : []),
    ].join('\n\n');
  }
  return {
    fits: (turn) => !!thingIn(turn),
    async reply(turn) {
      const thing = thingIn(turn);
      return thing ? [{ say: await tell(thing, turn) }] : [];
    },
  };
}
