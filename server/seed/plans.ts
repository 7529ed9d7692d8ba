import { alsoChanged } from '@/lib/calendar/times';
import type { Context } from '../context';
import type { Template } from '../plans/records';
import { today } from '../schedules/schedules';
import { learnerOf } from './learner';

type Step = { title: string; text: string; tasks: [title: string, minutes: number][] };
type Seed = Pick<Template, 'title' | 'description' | 'category' | 'tags' | 'target_audience'> & {
  is_official: boolean;
  weeks: Step[];
};

const SEEDS: Seed[] = [
  {
    title: '四周拿下马原',
    description: '每周一个主题，先读要点，再刷题，最后合上书复述。\n适合第一轮复习。',
    category: '考研',
    tags: ['政治', '第一轮'],
    target_audience: '第一次复习考研政治的学员',
    is_official: true,
    weeks: [
      {
        title: '第1步：唯物论',
        text: '**先把概念分清**\n物质、意识和实践各是什么，三者怎样互相作用。',
        tasks: [
          ['通读唯物论要点', 40],
          ['做 20 道选择题', 30],
          ['复述三个核心概念', 15],
        ],
      },
      {
        title: '第2步：辩证法',
        text: '**两个特征，三大规律**\n画一张导图，把规律和例子连起来。',
        tasks: [
          ['整理辩证法导图', 45],
          ['做 20 道选择题', 30],
          ['订正错题', 20],
        ],
      },
      {
        title: '第3步：认识论',
        text: '**实践是基础**\n弄清两次飞跃和检验真理的标准。',
        tasks: [
          ['通读认识论要点', 40],
          ['做 20 道选择题', 30],
          ['写一段材料分析', 30],
        ],
      },
      {
        title: '第4步：总复习',
        text: '**把错题清零**\n只看错题、星标和不懂的卡片。',
        tasks: [
          ['重做全部错题', 50],
          ['复习不懂闪卡', 20],
          ['完成一套模拟题', 60],
        ],
      },
    ],
  },
  {
    title: '四级单词三周冲刺',
    description: '每天 40 个高频词，早上背，晚上默。',
    category: '四六级',
    tags: ['单词', '冲刺'],
    target_audience: '还有不到一个月考试的学员',
    is_official: false,
    weeks: ['第一遍：认得', '第二遍：会拼', '第三遍：会用'].map((title) => ({
      title,
      text: '忘掉的词第二天再来一遍，直到连续两天都记得。',
      tasks: [1, 2, 3, 4, 5, 6, 7].map((day) => [`早上背第 ${40 * day - 39}–${40 * day} 个词，晚上默写`, 40]),
    })),
  },
  {
    title: '两周学会直流电路',
    description: '从电流、电压到欧姆定律，每周两节，配一组练习。',
    category: '高中',
    tags: ['物理', '电学'],
    target_audience: '刚开始学电学的高中生',
    is_official: true,
    weeks: [
      {
        title: '第一周：概念',
        text: '电流、电压、电阻各是什么，怎样测量。',
        tasks: [
          ['看懂电流和电压', 30],
          ['看懂电阻和欧姆定律', 30],
          ['做 15 道基础题', 25],
        ],
      },
      {
        title: '第二周：电路',
        text: '串联、并联和电功率，学会等效电路。',
        tasks: [
          ['看懂串联和并联', 30],
          ['看懂电功率', 30],
          ['做 15 道综合题', 35],
        ],
      },
    ],
  },
];

/** Plans that others have tried, and one that the learner is in the middle of. */
export function seedPlans({ store, plans }: Context) {
  for (const { weeks, ...template } of SEEDS) {
    const { id: template_id } = store.templates.add({ ...template, duration_days: weeks.length * 7 });
    for (const [week, { title, text, tasks }] of weeks.entries()) {
      const item = { template_id, day_offset: week * 7 };
      const phase = store.templateItems.add({
        ...item,
        kind: 'phase',
        title,
        description: text,
        estimated_duration: 0,
      });
      for (const [place, [title, estimated_duration]] of tasks.entries())
        store.templateItems.add({
          ...item,
          kind: 'task',
          parent_id: phase.id,
          title,
          description: '',
          estimated_duration,
          // Spread over the week.
          day_offset: week * 7 + Math.floor((7 * place) / tasks.length),
        });
    }
  }
  const learner = learnerOf(store);
  const [first] = store.templates.where({}, { limit: 1 });
  if (!first) return;
  const { plan_id } = plans.join(learner, first.id);
  const tenDaysAgo = new Date(Date.parse(today()) - 10 * 24 * 3600_000)
    .toISOString()
    .slice(0, today().length);
  plans.commit(learner, plans.own(learner, plan_id), tenDaysAgo);
  const past = store.schedules.where({ plan_id }, { by: 'scheduled_date', limit: 3 });
  for (const { id, scheduled_date } of past)
    store.schedules.change(id, { completed_at: `${scheduled_date}T12:00:00.000Z` });
}

/** Entries that were written by hand once lasted 30 minutes, whatever their end. */
export function mendLengths({ store: { schedules } }: Pick<Context, 'store'>) {
  for (const { id, ...entry } of schedules.where({}))
    if (entry.end_time) schedules.change(id, alsoChanged({}, entry));
}
