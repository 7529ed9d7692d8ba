import { mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { unzipSync } from 'fflate';
import Database from 'libsql';
import type { CardDraft, DeckChapter } from '../library/drafts';
import { refuse } from '../refusal';
import { textOfHtml } from './html';

type Note = { flds: string; mid: number; did: number };
type Kinds = Record<string, { flds: { name: string }[] }>;
type Decks = Record<string, { name: string }>;

/** Nobody learns more cards than this from one package. */
const MOST_CARDS = 5000;
const HIDDEN = /\{\{c\d+::(.*?)(?:::.*?)?\}\}/gs;

/** The cards of an Anki package, in a chapter for each of its decks. */
export function readCards(file: string): DeckChapter[] {
  const parts = unzipSync(readFileSync(file), { filter: ({ name }) => /^collection\.anki/.test(name) });
  // Beside the newest kind of collection lies one of the old kind that only says so.
  if (parts['collection.anki21b'])
    refuse(400, '这个卡包是新版 Anki 的格式，请在导出时勾选「支持旧版 Anki」后重新上传');
  const collection = parts['collection.anki21'] ?? parts['collection.anki2'];
  if (!collection) refuse(400, '没有从卡包中读到卡片');
  const folder = mkdtempSync(join(tmpdir(), 'cards-'));
  try {
    writeFileSync(join(folder, 'collection'), collection);
    const database = new Database(join(folder, 'collection'));
    const notes = database
      .prepare(`SELECT flds, mid, did FROM notes JOIN cards ON nid = notes.id
        GROUP BY notes.id ORDER BY min(cards.id) LIMIT ${MOST_CARDS}`)
      .all() as Note[];
    const { models, decks } = database.prepare('SELECT models, decks FROM col').get() as Record<
      string,
      string
    >;
    database.close();
    return chaptersOf(notes, JSON.parse(models ?? '{}'), JSON.parse(decks ?? '{}'));
  } finally {
    rmSync(folder, { recursive: true });
  }
}

function chaptersOf(notes: Note[], kinds: Kinds, decks: Decks): DeckChapter[] {
  const chapters = new Map<number, CardDraft[]>();
  for (const { flds, mid, did } of notes) {
    const card = cardOf(flds.split('\x1f'), kinds[mid]?.flds.map(({ name }) => name) ?? []);
    if (card.front && card.back) chapters.set(did, [...(chapters.get(did) ?? []), card]);
  }
  return [...chapters].map(([did, cards]) => ({
    title: chapters.size > 1 ? (decks[did]?.name.split('::').at(-1) ?? null) : null,
    cards,
  }));
}

/** The first field asks and the second answers, unless the first has gaps. */
function cardOf([asked = '', ...others]: string[], names: string[]): CardDraft {
  const [answer = '', ...more] = others.map(textOfHtml);
  const at = (name: string) => more[names.indexOf(name) - 2];
  const whole = textOfHtml(asked.replace(HIDDEN, '$1'));
  const front = textOfHtml(asked.replace(HIDDEN, '＿＿＿＿'));
  if (front !== whole) return { front, back: whole, explanation: answer };
  const hint = at('提示') ?? '';
  return {
    front,
    back: answer,
    hint,
    explanation: more.filter((text) => text && text !== hint).join('\n\n'),
  };
}

/** The same as a text to read, a page for each deck. */
export const readCardsAsText = (file: string) =>
  readCards(file).map(({ title, cards }) =>
    [title && `# ${title}`, ...cards.map(({ front, back }) => `${front}：${back}`)]
      .filter(Boolean)
      .join('\n'),
  );
