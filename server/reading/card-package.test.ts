// @vitest-environment node
import { mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { strToU8, zipSync } from 'fflate';
import Database from 'libsql';
import { afterAll, expect, test } from 'vitest';
import { readCards } from './card-package';

const folder = mkdtempSync(join(tmpdir(), 'package-'));
afterAll(() => rmSync(folder, { recursive: true }));

/**
 * Without a type it counts as 0, where each card has its own template; with 1, the first template
 * serves each gap of the note.
 */
type Type = { name: string; fields: string[]; sides: [front: string, back: string][]; type?: number };
const TYPES: Type[] = [
  {
    name: '双向',
    fields: ['正', '反'],
    sides: [
      ['{{正}}', '{{FrontSide}}\n<hr id=answer>\n{{反}}'],
      ['{{反}}', '{{反}}<br>{{正}}'],
    ],
  },
  {
    name: '题库',
    fields: ['序号', '问题', '答案', '出处', '例句'],
    sides: [
      [
        '{{问题}}{{hint:例句}}',
        '<hr id="answer"><b>{{答案}}</b>{{#出处}}<p>见{{出处}}</p>{{/出处}}{{^出处}}<p>自编</p>{{/出处}}',
      ],
    ],
  },
  { name: '填空', fields: ['文'], sides: [['{{cloze:文}}', '{{cloze:文}}']], type: 1 },
];
/** The place of its type, its deck, its fields, and the places of its cards. */
const NOTES: [number, number, string[], number[]][] = [
  [0, 7, ['犯罪 &amp; 刑罚[sound:a.mp3]', 'crime<img src="a.png">'], [0, 1]],
  [0, 7, ['<img src="map.png">', '法国'], [0]],
  [1, 8, ['1', 'H<sub>2</sub>O 有几种？', '<pre># 五种</pre>', '', '管制'], [0]],
  [1, 8, ['', '附加刑有几种？', '三种', '第34条', ''], [0]],
  [2, 8, ['{{c1::甲{{c2::乙}}}}与{{c3::丙::人}}'], [0, 1, 2]],
];

/** The tables that both kinds of collections have. */
function collection(name: string, describe: (database: Database.Database) => void) {
  // The folder is shared by the tests, so each collection needs a name of its own: CREATE TABLE
  // fails on a file that already has these tables.
  const file = join(folder, name);
  const database = new Database(file);
  database.exec(`CREATE TABLE notes (id integer PRIMARY KEY, mid integer, tags text, flds text);
    CREATE TABLE cards (id integer PRIMARY KEY, nid integer, did integer, ord integer, odid integer)`);
  // Note ids are places in NOTES and start at 0, while type ids are places in TYPES plus 1. Both
  // ways of describing the types must number them alike, or the cards find no type.
  for (const [id, [type, deck, fields, places]] of NOTES.entries()) {
    database
      .prepare('INSERT INTO notes VALUES (?, ?, ?, ?)')
      .run(id, type + 1, ' 重点 ', fields.join('\x1f'));
    // With null as its id a card gets the next number, so cards come out in the order of NOTES
    // when they are sorted by id.
    for (const place of places)
      database.prepare('INSERT INTO cards VALUES (null, ?, ?, ?, 0)').run(id, deck, place);
  }
  // The notes are in place by now, so a caller may add the types and decks or put something else
  // where the notes were.
  describe(database);
  database.close();
  return readFileSync(file);
}

const inRecords = () =>
  collection('old', (database) => {
    // Each type becomes a model under the ids 1 to 3, written as JSON. Of a deck's name only the
    // part after the last "::" is expected as a title.
    const models = TYPES.map(({ fields, sides, type = 0 }) => ({
      type,
      flds: fields.map((name) => ({ name })),
      tmpls: sides.map(([qfmt, afmt]) => ({ qfmt, afmt })),
    }));
    database.exec('CREATE TABLE col (models text, decks text)');
    database
      .prepare('INSERT INTO col VALUES (?, ?)')
      .run(
        JSON.stringify(Object.fromEntries(models.map((model, place) => [place + 1, model]))),
        JSON.stringify({ 7: { name: '法考::词汇' }, 8: { name: '法考::刑法' } }),
      );
  });

/** A text in a message: its number, its length, itself. */
const textField = (number: number, text: string) => {
  const bytes = Buffer.from(text);
  // The length takes two bytes even when one would do: the low seven bits with the sign that more
  // follows, then the rest. 200 bytes give 200 and 1, read back as 72 + 1 * 128. This holds for
  // fewer than 16384 bytes and for numbers up to 15.
  return Buffer.concat([Buffer.from([number * 8 + 2, (bytes.length % 128) + 128, bytes.length >> 7]), bytes]);
};
const inTables = () =>
  collection('new', (database) => {
    database.exec(`CREATE TABLE notetypes (id integer PRIMARY KEY, name text, config blob);
      CREATE TABLE fields (ntid integer, ord integer, name text);
      CREATE TABLE templates (ntid integer, ord integer, config blob);
      CREATE TABLE decks (id integer PRIMARY KEY, name text);
      INSERT INTO decks VALUES (7, '法考\x1f词汇'), (8, '法考\x1f刑法')`);
    for (const [place, { name, fields, sides, type = 0 }] of TYPES.entries()) {
      // The 8 is the key of field 1 with a plain number, 1 * 8 + 0, and the type is its value. The
      // style after it makes the reader step over a field it has no use for.
      const config = Buffer.concat([Buffer.from([8, type]), textField(3, '.card {}')]);
      database.prepare('INSERT INTO notetypes VALUES (?, ?, ?)').run(place + 1, name, config);
      for (const [ord, field] of fields.entries())
        database.prepare('INSERT INTO fields VALUES (?, ?, ?)').run(place + 1, ord, field);
      for (const [ord, [front, back]] of sides.entries())
        database
          .prepare('INSERT INTO templates VALUES (?, ?, ?)')
          .run(place + 1, ord, Buffer.concat([textField(1, front), textField(2, back)]));
    }
  });

/** Zstandard without packing anything: a header, and blocks as they are. */
function zstd(bytes: Buffer) {
  // The last four bytes are only room for the length, which the next line writes with its lowest
  // byte first.
  const parts: Buffer[] = [Buffer.from([0x28, 0xb5, 0x2f, 0xfd, 0xa0, 0, 0, 0, 0])];
  parts[0]?.writeUInt32LE(bytes.length, 5);
  for (let at = 0; at < bytes.length; at += 100_000) {
    const block = bytes.subarray(at, at + 100_000);
    const header = Buffer.alloc(3);
    // The lowest bit marks the last block and the size starts at the fourth bit. 250,000 bytes
    // make blocks of 100,000, 100,000 and 50,000, the last with 50,000 * 8 + 1 = 400,001 as its
    // header.
    header.writeUIntLE(block.length * 8 + Number(at + 100_000 >= bytes.length), 0, 3);
    parts.push(header, block);
  }
  return Buffer.concat(parts);
}

test.each([
  ['every release reads', () => ({ 'collection.anki2': inRecords() })],
  [
    'the newest releases write',
    () => ({ 'collection.anki21b': zstd(inTables()), 'collection.anki2': strToU8('Please update') }),
  ],
])('cards are laid out by the templates of their notes, in the form that %s', (_, parts) => {
  const file = join(folder, 'a.apkg');
  writeFileSync(file, zipSync(parts()));
  // NOTES makes eight cards. The one that asks with a map alone is left out, and both cards of the
  // first note lose their picture but keep their words.
  const { chapters, remark } = readCards(file);
  expect(
    chapters.map(({ title, cards }) => [title, cards.map(({ front, back }) => `${front} → ${back}`)]),
  ).toEqual([
    ['词汇', ['犯罪 & 刑罚 → crime', 'crime → 犯罪 & 刑罚']],
    [
      '刑法',
      [
        'H₂O 有几种？ → # 五种\n自编',
        '附加刑有几种？ → 三种\n见第34条',
        '＿＿＿＿与丙 → 甲乙与丙',
        '甲＿＿＿＿与丙 → 甲乙与丙',
        '甲乙与＿＿＿＿（人） → 甲乙与丙',
      ],
    ],
  ]);
  expect(chapters[1]?.cards[0]).toMatchObject({ hint: '管制', tags: ['重点'] });
  expect(remark).toBe('1 张卡片没有文字，或只有图片、声音，没有导入。2 张卡片里的图片没有导入。');
});

test.each([
  `CREATE VIEW notes AS
    WITH RECURSIVE n(id) AS (SELECT 1 UNION ALL SELECT id + 1 FROM n) SELECT id, 1 AS mid, '' AS tags, '' AS flds FROM n`,
  'CREATE TABLE notes (id INTEGER, mid INTEGER, tags TEXT, flds TEXT AS (hex(zeroblob(100000000))))',
])('a package whose notes are worked out as they are read is none', (notes) => {
  // The length of the statement tells the two files apart. The table has to go first, as neither a
  // view nor a new table can take a name in use.
  const endless = collection(`endless ${notes.length}`, (database) =>
    database.exec(`DROP TABLE notes; ${notes}`),
  );
  const file = join(folder, 'endless.apkg');
  writeFileSync(file, zipSync({ 'collection.anki2': endless }));
  // The refusal has to come from the schema alone: reading the rows of the first would never end,
  // and each row of the second would be worked out to 200 million characters.
  expect(() => readCards(file)).toThrow('文件已损坏');
});
