/*
 * Fills the store with public question banks and with public notes on some of their questions.
 * Pictures are kept first, because the paths they get replace their names in each sheet before it
 * is read. `questionsIn` then turns the sheet into drafts, which are added together with their
 * bank. The notes come last, since they look for their questions among the stored ones.
 */
import { readdirSync, readFileSync } from 'node:fs';
import { stripHtmlForPreview } from '@/lib/practice/preview-text';
import type { Bank } from '../banks/records';
import { now } from '../clock';
import type { Context } from '../context';
import { authorOf } from './people';

/**
 * `file` names the sheet without its ending, and `daysAgo` becomes the time of creation. These two
 * and `author` are taken out in `seedBanks`; whatever else is set goes into the bank as it stands.
 */
type Seed = Partial<Bank> & {
  title: string;
  file: string;
  author: Parameters<typeof authorOf>[1];
  daysAgo: number;
};
/**
 * Spread before a seed's own fields, so that one can keep the category and still replace
 * `category_name`.
 */
const certification = { category: 'certification', category_name: '职业资格' };

const seeds: Seed[] = [
  {
    file: 'mechanics',
    title: '高中物理 · 力学基础',
    author: '陈书白',
    daysAgo: 40,
    icon: '🍎',
    description: '从运动的描述到机械能守恒，每个考点先弄懂一道题。',
    category: 'subject_practice',
    category_name: '高中',
    subcategory_name: '物理',
  },
  {
    file: 'civil-code',
    title: '法考 · 民法典入门',
    author: '周以宁',
    daysAgo: 26,
    icon: '⚖️',
    description: '每题都注明法条，做完再去翻原文，记得更牢。',
    ...certification,
    subcategory_name: '法考',
  },
  {
    file: 'common-knowledge',
    title: '公考常识判断 45 题',
    author: '林知行',
    daysAgo: 15,
    icon: '🧭',
    description: '历史、地理、科技、法律和经济常识，适合每天做几题。',
    ...certification,
    category_name: '公务员',
    subcategory_name: '行测',
  },
  {
    file: 'software-designer',
    title: '软件设计师 · 考点精练',
    author: '周以宁',
    daysAgo: 9,
    icon: '💻',
    description: '按章节整理的上午题考点，八种题型都有，附解题思路。',
    ...certification,
    subcategory_name: '软考',
  },
];
const notes = [
  {
    author: '林知行',
    question: '物体从静止开始自由下落',
    body: '记住前几秒的下落高度：5 m、20 m、45 m，正好是 5 乘以秒数的平方。',
  },
  {
    author: '周以宁',
    question: '关于惯性',
    body: '只要看到“速度越大惯性越大”，直接排除。',
  },
  {
    author: '陈书白',
    question: '元素 a、b、c 依次入栈',
    body: '口诀：出栈序列里，排在某个元素后面、又比它先入栈的，必须倒着出来。',
  },
] as const;

/**
 * The slash at the end matters: without it, names resolved against this address would replace
 * `banks` instead of standing inside it.
 */
const folder = new URL('banks/', import.meta.url);

/** The questions of a sheet, which has to be without fault. */
export async function questionsIn(sheet: string, title: string) {
  const { readQuestions } = await import('../banks/import');
  const { drafts, errors } = await readQuestions(`${title}.csv`, Buffer.from(sheet));
  if (errors.length) throw new Error(`${title}: ${JSON.stringify(errors)}`);
  return drafts;
}

export async function seedBanks({ store, files, banks }: Context) {
  const pictures = readdirSync(folder)
    .filter((name) => name.endsWith('.png'))
    .map((name) => ({ name, path: files.keep(name, readFileSync(new URL(name, folder))) }));

  for (const { file, author, daysAgo, ...bank } of seeds) {
    let sheet = readFileSync(new URL(`${file}.csv`, folder), 'utf8');
    // Replaces plain text, so no picture's name may be part of another's or stand in a sheet for
    // something else.
    for (const { name, path } of pictures) sheet = sheet.replaceAll(name, path);
    const drafts = await questionsIn(sheet, file);
    const created_at = new Date(Date.now() - daysAgo * 24 * 3600_000).toISOString();
    banks.add({ ...bank, user_id: authorOf(store, author).id, is_public: true, created_at }, drafts);
  }

  const items = store.bankItems.where({});
  for (const { author, question, body } of notes) {
    // The first match wins, so a note has to quote enough of its question to tell it from others.
    // Rewording the question in its sheet makes the seeding stop below.
    const item = items.find((one) => stripHtmlForPreview(one.question).startsWith(question));
    if (!item) throw new Error(`No question begins with ${question}`);
    const { id: user_id } = authorOf(store, author);
    const { id: item_id, bank_id } = item;
    store.itemNotes.add({ user_id, bank_id, item_id, body, is_public: true, updated_at: now() });
  }
}
