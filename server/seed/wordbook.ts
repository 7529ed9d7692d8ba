import { readFileSync } from 'node:fs';
import type { Context } from '../context';
import { authorOf } from './people';

/** The words that many learn, by unit; it stands in a public folder, so that everybody has it. */
export function seedWordbook({ store, contents, flashcards }: Context) {
  const author = authorOf(store, '林知行');
  const folder = store.folders.first({ user_id: author.id, title: '英语四级 · 一个月冲刺' });
  const place = { user_id: author.id, folder_id: folder?.id ?? null };
  const book = contents.add(place, {
    title: 'CET-4 核心词',
    content_format: 'wordbook',
    source_type: 'ai_generate',
    description: '四个单元，每个词都有音标和例句。',
  });
  const [, ...units] = readFileSync(new URL('cet-4.txt', import.meta.url), 'utf8').split(/^## /m);
  const chapters = units.map((unit) => {
    const [title = '', ...lines] = unit.trim().split('\n');
    const cards = lines.map((line) => {
      const [front = '', hint = '', back = '', explanation = ''] = line.split(' | ');
      return { front, back, hint, explanation };
    });
    return { title, cards };
  });
  flashcards.fill(book, chapters);
}
