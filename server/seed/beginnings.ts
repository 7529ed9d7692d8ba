import { readFileSync } from 'node:fs';
import { daysAgo } from '../clock';
import type { Context } from '../context';
import { addLessons } from './lessons';
import { authorOf } from './people';

const home = new URL('beginnings/', import.meta.url);
const COURSES = {
  politics: { title: '考研政治 · 马原入门', category: '考研政治', icon: '🚩', author: '林知行' },
  facts: { title: '常识判断 · 从身边的事学起', category: '常识判断', icon: '🌦️', author: '林知行' },
  computing: {
    title: '数据结构入门 · 栈、队列和二叉树',
    category: '计算机',
    icon: '🌳',
    author: '陈书白',
  },
  teaching: { title: '教资入门 · 怎样学，怎样教', category: '教资', icon: '🍎', author: '陈书白' },
  english: { title: '英语 · 从容易混的词开始', category: '英语', icon: '🔤', author: '林知行' },
  qualifying: { title: '职业资格 · 边工作边备考', category: '职业资格', icon: '🧰', author: '周以宁' },
  school: { title: '中考高考 · 每科先拿稳一分', category: '中考高考', icon: '✏️', author: '陈书白' },
  reading: { title: '读书 · 把一本书读成自己的', category: '读书', icon: '📖', author: '陈书白' },
} as const;

/** Short public courses to begin with, for whatever nothing else here teaches. */
export async function seedBeginnings(context: Context) {
  for (const { author, ...course } of Object.values(COURSES)) {
    const folder = new URL(`${encodeURIComponent(course.title)}/`, home);
    const added = context.store.courses.add({
      ...course,
      user_id: authorOf(context.store, author).id,
      description: readFileSync(new URL('about.txt', folder), 'utf8').trim(),
      is_public: true,
      created_at: daysAgo(50),
      updated_at: daysAgo(50),
    });
    await addLessons(context, added, folder);
  }
}

const CIVIL_SERVICE = '公考常识判断 45 题';
const MECHANICS = '高中物理 · 力学基础';
const SOFTWARE = '软件设计师 · 考点精练';
/** What whoever prepares for something begins with, by the choice that they make at the start. */
const STARTERS: Record<string, { courses?: string[]; banks?: string[] }> = {
  kaoyan: { courses: [COURSES.politics.title] },
  civil_service: { courses: [COURSES.facts.title], banks: [CIVIL_SERVICE] },
  public_institution: { courses: [COURSES.facts.title] },
  internet_campus: { courses: [COURSES.computing.title] },
  teacher_track: { courses: [COURSES.teaching.title] },
  law_cert: { courses: ['刑法总则 · 从案例看懂体系'], banks: ['法考 · 民法典入门'] },
  // Nobody knows yet for which: these words come in each, and how to prepare beside work helps with every qualification.
  language_exam: { courses: [COURSES.english.title] },
  professional_cert: { courses: [COURSES.qualifying.title] },
  school_exam: { courses: [COURSES.school.title], banks: [MECHANICS] },
  reading: { courses: [COURSES.reading.title] },
  just_looking: { banks: [CIVIL_SERVICE, SOFTWARE] },
};

export function seedStarters({ store }: Context) {
  for (const [exam_category, { courses = [], banks = [] }] of Object.entries(STARTERS)) {
    // What is first in the list is to stand first, and home begins with the newest.
    for (const { id: target_id } of store.banks.where({ title: banks, is_public: true }))
      store.starters.add({ exam_category, kind: 'question_bank', target_id });
    for (const { id: target_id } of store.courses.where({ title: courses, is_public: true }))
      store.starters.add({ exam_category, kind: 'course', target_id });
  }
}
