import { readdirSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import { fileURLToPath } from 'node:url';
import type { Context } from '../context';
import type { CardDraft, DeckChapter } from '../library/drafts';
import type { Content, Folder } from '../library/records';
import type { User } from '../store';
import { questionsIn } from './banks';
import { paintDrawing, printPaper } from './paper';
import { authorOf } from './people';

const home = fileURLToPath(new URL('library/', import.meta.url));
const FOR_NEWCOMERS = '新手资料';
const authors = {
  [FOR_NEWCOMERS]: '林知行',
  '高中物理 · 力学': '陈书白',
  '英语四级 · 一个月冲刺': '林知行',
  '法考刑法总则 · 把法条画成图': '周以宁',
  '考研政治 · 马原一遍过': '林知行',
} as const;

/** What everybody begins with, and public folders to find, try and claim. */
export async function seedLibrary(context: Context) {
  const { store, folders } = context;
  for (const [title, author] of Object.entries(authors)) {
    const folder = await addFolder(context, authorOf(store, author), title);
    if (title === FOR_NEWCOMERS) store.folders.change(folder.id, { for_newcomers: true });
    else folders.setPublic(folder, true);
  }
}

/** Its files are named by their place and title, and "about.txt" describes it. */
async function addFolder(context: Context, author: User, title: string, parent?: Folder, path = title) {
  const description = readFileSync(join(home, path, 'about.txt'), 'utf8').trim();
  const folder = context.folders.add(author, title, { description, parent_id: parent?.id ?? null });
  // Lists begin with the newest, so what is to stand first comes last.
  for (const entry of readdirSync(join(home, path), { withFileTypes: true }).reverse()) {
    const inside = join(path, entry.name);
    if (entry.isDirectory()) await addFolder(context, author, entry.name, folder, inside);
    const place = { user_id: folder.user_id, folder_id: folder.id };
    const { title, ending } = nameOf(entry.name);
    const read = () => readFileSync(join(home, inside), 'utf8');
    if (title) await addContent(context, place, { title, ending, text: read() });
  }
  return folder;
}

/** Of "1-title.ending"; the number is its place. */
export function nameOf(file: string) {
  const [, title = '', ending = ''] = /^\d-([^.]+)(?:\.(.+))?$/.exec(file) ?? [];
  return { title, ending };
}

type Draft = { title: string; ending: string; text: string };

/** The ending says what a text becomes: a printed paper, a deck, a gap text, a quiz, a mind map, slides, a picture or a file. */
export async function addContent(
  context: Context,
  place: Pick<Content, 'user_id' | 'folder_id'>,
  draft: Draft,
): Promise<Content> {
  const { contents, flashcards, cloze, banks } = context;
  const { title, ending } = draft;
  const [, description = '', text = ''] = /^(?:> ([^\n]*)\n+)?(.*)$/s.exec(draft.text) ?? [];
  const make = (content_format: string, more = {}) =>
    contents.add(place, { title, description, content_format, source_type: 'ai_generate', ...more });
  const send = (type: string, bytes: Buffer | string) => {
    const name = `${title}.${type}`;
    return contents.addFile(place, { name, content: bytes }, { title, description });
  };

  if (ending === 'cards.md') {
    const deck = make('flashcard');
    flashcards.fill(deck, chaptersOf(text));
    return deck;
  }
  if (ending === 'gaps.md') {
    const gaps = make('cloze');
    cloze.fill(gaps, itemsOf(text).map(gapOf));
    return gaps;
  }
  if (ending === 'quiz.csv') {
    const quiz = make('quiz');
    banks.add({ title, user_id: quiz.user_id, content_id: quiz.id }, await questionsIn(text, title));
    return quiz;
  }
  if (ending === 'mindmap.md') return make('mindmap', { text });
  if (ending === 'slides.json') return make('slides', { text });
  if (ending === 'pdf.md') return send('pdf', await printPaper(title, text));
  if (ending === 'svg') return send('png', await paintDrawing(text));
  return send(ending, text);
}

/** "- front | back | explanation" */
const itemsOf = (text: string) =>
  [...text.matchAll(/^- (.*)$/gm)].map(([, item = '']) => item.split('|').map((part) => part.trim()));

function chaptersOf(text: string): DeckChapter[] {
  const cardsIn = (part: string) =>
    itemsOf(part).map(
      ([front = '', back = '', explanation = '']): CardDraft => ({ front, back, explanation }),
    );
  const [, ...chapters] = text.split(/^## /m);
  if (!chapters.length) return [{ title: null, cards: cardsIn(text) }];
  return chapters.map((chapter) => ({ title: chapter.split('\n', 1)[0] ?? '', cards: cardsIn(chapter) }));
}

/** "Words with an {{answer}} in them | explanation | hint" */
function gapOf([text = '', explanation = '', hint = '']: string[]) {
  const gap = /\{\{([^{}]+)\}\}/g;
  return {
    cloze_text: text.replace(gap, '＿＿＿＿'),
    original_text: text.replace(gap, '$1'),
    answers: [...text.matchAll(gap)].map(([, answer = '']) => answer),
    hint,
    explanation,
  };
}
