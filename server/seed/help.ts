import { readdirSync, readFileSync } from 'node:fs';
import { daysAgo } from '../clock';
import type { Context } from '../context';
import { headed } from '../reading/headed';

type Category = { name: string; icon: string; description: string; inside?: Record<string, Category> };

const categories: Record<string, Category> = {
  'getting-started': { name: '快速上手', icon: '🧭', description: '从放进第一份资料开始' },
  'ai-create': { name: 'AI 创作', icon: '✨', description: '把资料变成课程、闪卡和练习题' },
  study: {
    name: '练习与记忆',
    icon: '📝',
    description: '刷题、背卡、复习，一轮一轮记牢',
    inside: {
      'question-banks': { name: '题库与练习', icon: '📕', description: '三种练法、错题本和模考' },
      flashcards: { name: '闪卡与复习', icon: '🃏', description: '记住该记住的' },
    },
  },
  courses: { name: '课程与计划', icon: '🎓', description: '按章节学，按日历走' },
  account: { name: '账号与设置', icon: '⚙️', description: '外观、举报与反馈' },
};

const folder = new URL('help/', import.meta.url);

/** Articles and categories that are there already keep their numbers. */
export function seedHelp({ store: { helpCategories, helpArticles } }: Pick<Context, 'store'>) {
  const ids = new Map<string, number>();
  function add(level: Record<string, Category>, parent_id: number | null) {
    for (const [slug, { inside = {}, ...category }] of Object.entries(level)) {
      const { id } = helpCategories.first({ slug }) ?? helpCategories.add({ slug, parent_id, ...category });
      ids.set(slug, id);
      add(inside, id);
    }
  }
  add(categories, null);

  for (const [place, file] of readdirSync(folder).entries()) {
    const slug = file.replace(/\.md$/, '');
    const { content, fields } = headed(readFileSync(new URL(file, folder), 'utf8'));
    const {
      title = slug,
      icon = '📄',
      summary = '',
      category = '',
      tags = '',
      words = '',
      featured,
    } = fields;
    const category_id = ids.get(category);
    if (!category_id) throw new Error(`${file} names no category`);
    const article = {
      slug,
      category_id,
      icon,
      title,
      summary,
      content,
      tags: tags.split(', '),
      words: words.split(', ').filter(Boolean),
      is_featured: featured === 'yes',
      updated_at: daysAgo(2 + 5 * place),
    };
    const before = helpArticles.first({ slug });
    if (before) helpArticles.change(before.id, article);
    else helpArticles.add({ ...article, view_count: 0 });
  }
}
