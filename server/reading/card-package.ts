import { mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { unzipSync } from 'fflate';
import Database from 'libsql';
import { grouped } from '@/lib/grouped';
import type { CardDraft, DeckChapter } from '../library/drafts';
import { refuse } from '../refusal';
import { type Collection, inRecords, inTables } from './card-collection';
import { cardOf } from './card-template';
import { BROKEN } from './reasons';
import { fromZstd } from './unpacked';

type Row = { flds: string; tags: string; mid: number; did: number; ord: number };
/** Cards, and what was left out of them, in words for the learner. */
export type CardPackage = { chapters: DeckChapter[]; remark: string };

/** Nobody learns more cards than this from one package. */
const MOST_CARDS = 5000;

/** The cards of an Anki package, in a chapter for each of its decks. */
export function readCards(file: string): CardPackage {
  const parts = unzipSync(readFileSync(file), { filter: ({ name }) => /^collection\.anki/.test(name) });
  // Beside the newest kind of collection lies one of the old kind that only says so.
  const newest = parts['collection.anki21b'];
  const collection = newest ? fromZstd(newest) : (parts['collection.anki21'] ?? parts['collection.anki2']);
  if (!collection) refuse(400, '没有从卡包中读到卡片');
  const folder = mkdtempSync(join(tmpdir(), 'cards-'));
  try {
    writeFileSync(join(folder, 'collection'), collection);
    const database = new Database(join(folder, 'collection'));
    // Cards lie in tables as they are; what a view or a column works out may never end.
    const isWorkedOut = database.prepare(`SELECT 1 FROM sqlite_master AS thing WHERE type = 'view'
      OR EXISTS (SELECT 1 FROM pragma_table_xinfo(thing.name) WHERE hidden > 1)`);
    if (isWorkedOut.get()) refuse(400, BROKEN);
    const rows = database
      .prepare(`SELECT flds, tags, mid, ord, CASE odid WHEN 0 THEN did ELSE odid END AS did
        FROM cards JOIN notes ON nid = notes.id ORDER BY cards.id`)
      .all() as Row[];
    const known = newest ? inTables(database) : inRecords(database);
    database.close();
    return packageOf(rows, known);
  } finally {
    rmSync(folder, { recursive: true });
  }
}

function packageOf(rows: Row[], { decks, types }: Collection): CardPackage {
  const read = rows.slice(0, MOST_CARDS).map(({ flds, tags, mid, ord, did }) => {
    const type = types.get(mid);
    const made = type && cardOf({ type, values: flds.split('\x1f'), place: ord });
    return {
      did,
      hasPicture: made?.hasPicture,
      card: made?.card && { ...made.card, tags: tags.split(' ').filter(Boolean) },
    };
  });
  const whole = read.flatMap(({ did, hasPicture, card }) => (card ? { did, hasPicture, card } : []));
  const byDeck = [...grouped(whole, ({ did }) => did)];
  const left: [number, string][] = [
    [read.length - whole.length, '张卡片没有文字，或只有图片、声音，没有导入'],
    [whole.filter(({ hasPicture }) => hasPicture).length, '张卡片里的图片没有导入'],
    [rows.length - read.length, `张卡片超出一次最多 ${MOST_CARDS} 张的上限，没有导入`],
  ];
  const remark = left.flatMap(([count, words]) => (count ? `${count} ${words}。` : [])).join('');
  if (!whole.length) refuse(400, `没有从卡包中读到卡片。${remark}`);
  return {
    chapters: byDeck.map(([did, cards]) => ({
      title: byDeck.length > 1 ? (decks.get(did) ?? null) : null,
      cards: cards.map(({ card }): CardDraft => card),
    })),
    remark,
  };
}

/** The same as a text to read, a page for each deck. */
export const readCardsAsText = (file: string) =>
  readCards(file).chapters.map(({ title, cards }) =>
    [title && `# ${title}`, ...cards.map(({ front, back }) => `${front}：${back}`)]
      .filter(Boolean)
      .join('\n'),
  );
