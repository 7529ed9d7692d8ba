import { isLesson } from '@/lib/courses/outline';
import { isGuideCourse } from '@/lib/courses/types';
import { grouped } from '@/lib/grouped';
import { FORMATS, formatOf } from '@/lib/library/formats';
import { sum } from '@/lib/sum';
import { dayAfter, today } from '../../schedules/schedules';
import { isAbout } from '../../study/subjects';
import { dayInWords } from '../calendar/in-words';
import { entriesIn, planIn } from '../calendar/standing';
import { timesIn } from '../calendar/times';
import type { Services } from '../services';
import { openSubjects } from '../subject';
import { asksFor, type Skill, type Turn } from '../turn';
import { wishOf } from '../wishes';

const WEEK = 7;
const MINUTES_AHEAD = 8 * 60;
const MOST_LISTED = 8;
const KINDS = { question_bank: '刷题', flashcard: '闪卡', quiz: '测验', cloze: '填空' };
/** One of theirs, how much of it there is, and how it stands. */
type Row = { title: string; about?: string; count?: number; told: string };
type Thing = {
  named: RegExp;
  rows: (turn: Turn) => Row[];
  /** Stands before the rows. */
  told: (count: number, turn: Turn) => string;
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
  /** "昨天学了什么": the day, else the last week */
  const dayIn = ({ message }: Turn) => timesIn(message).find(({ day = '9' }) => day <= today());
  function studied(turn: Turn) {
    const time = dayIn(turn);
    const done = countsOf(turn).studied.filter(({ day }) => !time || day === time.day);
    return [...grouped(done, ({ type, title }) => title || KINDS[type])].map(([title, parts]) => {
      const count = Math.max(1, Math.round(sum(parts.map(({ seconds }) => seconds)) / 60));
      return { title, count, told: `${count} 分钟` };
    });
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
    const mine = { bank_id, user_id: turn.user.id };
    const done = store.lastVerdicts.countBy('bank_id', mine);
    const right = store.lastVerdicts.countBy('bank_id', { ...mine, is_correct: true });
    return own.map(({ id, title }) => ({
      title,
      told: `${items.get(id) ?? 0} 道题，做过 ${done.get(id) ?? 0} 道，答对 ${right.get(id) ?? 0} 道`,
    }));
  }
  function cardsOf(turn: Turn) {
    const decks = inLibrary(turn).filter(({ told }) => told === FORMATS.flashcard.label);
    const cards = store.flashcards.countBy('content_id', { content_id: decks.map(({ id }) => id) });
    return decks.map((deck) => ({ ...deck, told: `${cards.get(deck.id) ?? 0} 张` }));
  }

  const library: Thing = {
    named: /资料|文件|文档|内容|讲义|笔记|图/,
    rows: inLibrary,
    told: (count) => `你有 ${count} 份内容：`,
  };
  const things: Thing[] = [
    {
      named: /错(?!误)|弱|最差/,
      rows: (turn) =>
        countsOf(turn)
          .banks.filter(({ wrong }) => wrong)
          .map(({ title, wrong }) => ({ title, count: wrong, told: `${wrong} 道` }))
          .sort((one, other) => other.count - one.count),
      told: (count) => `你有 ${count} 道错题，在「数据与复习 → 错题本」里可以重做：`,
    },
    {
      named:
        /[学做背练干看习].{0,4}(?:什么|啥|哪些|多久|多长|多少(?!节)|怎么样|够)|回顾|学过|[昨前][天晚]|学习.{0,2}(?:情况|时间|数据)|时长|坚持|目标/,
      rows: studied,
      told: (count, turn) => {
        const day = dayIn(turn)?.day;
        return `${day ? dayInWords(day) : '最近七天'}学了 ${count} 分钟：`;
      },
      none: '那段时间没有学习记录。',
    },
    {
      named: /计划|任务|复习到/,
      rows: plansOf,
      told: (count) => `你有 ${count} 份学习计划：`,
      none: '还没有学习计划。告诉我想学什么、学多久，我来排一份。',
    },
    {
      named: /卡(?!住)|没有?掌握|词/,
      rows: cardsOf,
      told: (count, turn) =>
        `你有 ${count} 组闪卡，还有 ${countsOf(turn).unknown_cards} 张闪卡没有掌握，在「数据与复习 → 不懂闪卡」里：`,
    },
    {
      named: /课|[学看]到|学完|在学|进度|接着|继续|[小一几少]节/,
      rows: coursesOf,
      told: (count) => `你有 ${count} 门课程：`,
    },
    { named: /题|正确率/, rows: banksOf, told: (count) => `你有 ${count} 个题库：` },
    library,
  ];
  /** "那课程呢" asks of the courses what was asked before. */
  const thingIn = (turn: Turn) =>
    wishOf(turn) === 'own'
      ? [turn.message, asksFor(turn)].flatMap((said) => things.find(({ named }) => named.test(said)) ?? [])[0]
      : undefined;
  async function tell({ rows, told, none = '还没有这样的内容。' }: Thing, turn: Turn) {
    const { user, message } = turn;
    const subject = subjects.of({ user, message, before: [] });
    const telling = subject && rows === inLibrary ? await subjects.textsOn(user, subject.name) : [];
    const isNamed = ({ title, about }: Row) =>
      telling.includes(title) ||
      subject?.words.some((word) => isAbout({ words: [word] }, `${title} ${about}`));
    const all = rows(turn);
    const named = all.filter(isNamed);
    // "我有没有高数的资料"
    if (subject && !named.length && /有/.test(message.slice(0, message.toLowerCase().indexOf(subject.name))))
      return `没有找到“${subject.name}”的。要我找公开的，就说“找${subject.name}的资料”。`;
    const shown = named.length ? named : all;
    if (!shown.length) return none;
    const lines = shown.slice(0, MOST_LISTED).map((one) => `- 《${one.title}》：${one.told}`);
    const rest = shown.length - lines.length;
    const more = rest > 0 ? `\n\n另外 ${rest} 项在「我的 → 学习内容管理」里。` : '';
    return `${told(sum(shown.map(({ count = 1 }) => count)), turn)}\n\n${lines.join('\n')}${more}`;
  }
  return {
    fits: (turn) => !!thingIn(turn),
    async reply(turn) {
      const thing = thingIn(turn);
      return thing ? [{ say: await tell(thing, turn) }] : [];
    },
  };
}
