import { daysAgo } from '../clock';
import type { Context } from '../context';
import type { BoardRequest } from '../requests/records';
import { learnerOf } from './learner';
import { authorOf } from './people';

type Wish = Pick<BoardRequest, 'title' | 'description' | 'category'> & {
  from: Parameters<typeof authorOf>[1];
  days: number;
  votes: number;
  status?: BoardRequest['status'];
  said?: string;
};

const WISHES: Wish[] = [
  {
    from: '林知行',
    title: '想要 2027 考研政治的时政题库',
    description: '最好按月份整理，每题带出处。\n【联系方式】微信 zhixing-lin',
    category: 'discover_bank',
    days: 9,
    votes: 4,
    said: '我手里有上半年的时政笔记，可以分享出来。',
  },
  {
    from: '周以宁',
    title: '求一门行政法入门课程',
    description: '零基础能听懂，章节短一些，适合通勤时看。',
    category: 'discover_course',
    days: 6,
    votes: 2,
  },
  {
    from: '陈书白',
    title: '闪卡能不能按遗忘程度自动排进日历',
    description: '每天早上看一眼日历就知道今天该复习哪几组。',
    category: 'learning',
    days: 12,
    votes: 3,
    status: 'planned',
    said: '同求，现在要自己记着去翻。',
  },
  {
    from: '周以宁',
    title: '夜间模式下思维导图再暗一点',
    description: '晚上躺着看有点刺眼。',
    category: 'ui',
    days: 20,
    votes: 1,
    status: 'done',
  },
  {
    from: '林知行',
    title: 'AI 出题时可以指定难度',
    description: '考前一周只想做难题。',
    category: 'ai',
    days: 3,
    votes: 2,
  },
];

/** What the people of the seeds wish for, and what the others say to it. */
export function seedRequests({ store }: Context) {
  const voters = [
    learnerOf(store),
    authorOf(store, '林知行'),
    authorOf(store, '周以宁'),
    authorOf(store, '陈书白'),
  ];
  for (const { from, days, votes, said, ...wish } of WISHES) {
    const { id: request_id } = store.requests.add({
      ...wish,
      user_id: authorOf(store, from).id,
      created_at: daysAgo(days),
    });
    for (const { id: user_id } of voters.slice(-votes)) store.requestVotes.add({ request_id, user_id });
    if (said)
      store.requestComments.add({
        request_id,
        user_id: learnerOf(store).id,
        content: said,
        created_at: daysAgo(days - 1),
      });
  }
}
