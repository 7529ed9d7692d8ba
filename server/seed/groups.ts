import { inChina } from '../china-time';
import { daysAgo } from '../clock';
import type { Context } from '../context';
import type { Group, Topic } from '../groups/records';
import { learnerOf } from './learner';
import { authorOf } from './people';

const GROUPS: Omit<Group, 'id'>[] = [
  {
    name: '考研政治打卡组',
    icon: '📚',
    description: '每天一章，互相提醒，一直到考前。',
    category: '考研',
    member_limit: 50,
  },
  {
    name: '四级单词早读',
    icon: '🌅',
    description: '早上七点前背完当天的词。',
    category: '四六级',
    member_limit: 30,
  },
  {
    name: '行测速算',
    icon: '🧮',
    description: '每天十道资料分析，比一比用时。',
    category: '考公',
    member_limit: 40,
  },
  {
    name: 'Python 从零开始',
    icon: '🐍',
    description: '一起写完三十个小程序。',
    category: '编程',
    member_limit: 30,
  },
  { name: '日语五十音', icon: '🌸', description: '两周认全假名。', category: '语言', member_limit: 20 },
];

const TOPICS: Omit<Topic, 'id'>[] = [
  {
    title: '马克思主义基本原理',
    icon: '🧭',
    description: '从唯物论到政治经济学，按考纲整理成闪卡和选择题。',
    category: '考研',
    difficulty: 'intermediate',
    creator_type: 'official',
    tags: ['政治', '马原', '选择题'],
    resources: [
      { type: 'flashcard', count: 120 },
      { type: 'quiz', count: 200 },
      { type: 'mindmap', count: 6 },
    ],
    estimated_hours: 24,
  },
  {
    title: '四级高频词汇',
    icon: '🔤',
    description: '近十年真题里出现最多的词，带例句。',
    category: '四六级',
    difficulty: 'beginner',
    creator_type: 'official',
    tags: ['单词', '真题'],
    resources: [
      { type: 'flashcard', count: 800 },
      { type: 'cloze', count: 150 },
    ],
    estimated_hours: 30,
  },
  {
    title: '资料分析速算技巧',
    icon: '📈',
    description: '截位直除、特征数字、同位比较，每个技巧配十道题。',
    category: '考公',
    difficulty: 'advanced',
    creator_type: 'user',
    tags: ['行测', '速算'],
    resources: [
      { type: 'quiz', count: 90 },
      { type: 'pdf', count: 2 },
      { type: 'course', count: 1 },
    ],
    estimated_hours: 12,
  },
  {
    title: '算法入门',
    icon: '🧩',
    description: '排序、查找和递归，用图讲清每一步。',
    category: '编程',
    difficulty: 'beginner',
    creator_type: 'ai',
    tags: ['数据结构', '图解'],
    resources: [
      { type: 'course', count: 1 },
      { type: 'article', count: 14 },
      { type: 'quiz', count: 60 },
    ],
    estimated_hours: 18,
  },
];

/** Groups in which others study already, and topics to follow. */
export function seedGroups({ store }: Context) {
  const learner = learnerOf(store);
  const others = [authorOf(store, '林知行'), authorOf(store, '周以宁'), authorOf(store, '陈书白')];
  for (const [place, group] of GROUPS.entries()) {
    const { id: group_id } = store.groups.add(group);
    const people = place ? others : [...others, learner];
    for (const [order, { id: user_id }] of people.entries()) {
      store.members.add({ group_id, user_id });
      for (let days = 1; days <= 5 - order; days++)
        store.checkins.add({ group_id, user_id, day: inChina(daysAgo(days)).day });
    }
  }
  for (const [place, topic] of TOPICS.entries()) {
    const { id: topic_id } = store.topics.add(topic);
    for (const { id: user_id } of place ? others : [...others, learner])
      store.topicSubscriptions.add({ topic_id, user_id });
  }
}
