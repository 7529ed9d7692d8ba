import type Database from 'libsql';
import type { NoteType } from './card-template';

/** What the cards of a package refer to by its id. A deck within others has its own name alone. */
export type Collection = { decks: Map<number, string>; types: Map<number, NoteType> };

/** Decks and note types as JSON in a single row, which is how every release can read them. */
export function inRecords(database: Database.Database): Collection {
  type Model = { type: number; flds: { name: string }[]; tmpls: { qfmt: string; afmt: string }[] };
  const { models, decks } = database.prepare('SELECT models, decks FROM col').get() as Record<
    'models' | 'decks',
    string
  >;
  const typeOf = ({ type, flds, tmpls }: Model): NoteType => ({
    fields: flds.map(({ name }) => name),
    templates: tmpls.map(({ qfmt, afmt }) => ({ front: qfmt, back: afmt })),
    hasGaps: type === 1,
  });
  const listed = <Kept>(json: string) => Object.entries<Kept>(JSON.parse(json));
  return {
    decks: new Map(
      listed<{ name: string }>(decks).map(([id, { name }]) => [Number(id), name.split('::').at(-1) ?? '']),
    ),
    types: new Map(listed<Model>(models).map(([id, model]) => [Number(id), typeOf(model)])),
  };
}

/** The same in tables of their own, as the newest releases keep them. */
export function inTables(database: Database.Database): Collection {
  type Row = { id: number; name: string; config: ArrayBuffer };
  const all = (query: string) => database.prepare(query).all() as Row[];
  const fields = all('SELECT ntid AS id, name FROM fields ORDER BY ntid, ord');
  const templates = all('SELECT ntid AS id, config FROM templates ORDER BY ntid, ord');
  const typeOf = ({ id, config }: Row): NoteType => ({
    fields: fields.filter((field) => field.id === id).map(({ name }) => name),
    templates: templates
      .filter((template) => template.id === id)
      .map((template) => messageOf(template.config))
      .map((sides) => ({ front: textOf(sides.get(1)), back: textOf(sides.get(2)) })),
    hasGaps: messageOf(config).get(1) === 1,
  });
  return {
    decks: new Map(
      all('SELECT id, name FROM decks').map(({ id, name }) => [id, name.split('\x1f').at(-1) ?? '']),
    ),
    types: new Map(all('SELECT id, config FROM notetypes').map((row) => [row.id, typeOf(row)])),
  };
}

const textOf = (value: number | Uint8Array = 0) =>
  value ? new TextDecoder().decode(value as Uint8Array) : '';

/** The fields of a message in protocol buffers, by their numbers. */
function messageOf(message: ArrayBuffer) {
  const bytes = new Uint8Array(message);
  const fields = new Map<number, number | Uint8Array>();
  let at = 0;
  function number() {
    let value = 0;
    for (let scale = 1; ; scale *= 128) {
      const byte = bytes[at++] ?? 0;
      value += (byte % 128) * scale;
      if (byte < 128) return value;
    }
  }
  while (at < bytes.length) {
    const key = number();
    const length = [0, 8, undefined, 0, 0, 4][key % 8];
    if (key % 8 === 0) fields.set(key / 8, number());
    else {
      const size = length ?? number();
      fields.set(Math.floor(key / 8), bytes.subarray(at, at + size));
      at += size;
    }
  }
  return fields;
}
