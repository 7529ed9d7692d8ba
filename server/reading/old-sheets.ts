/*
 * Reads the binary stream of an old Excel workbook, a chain of records that each give their kind
 * and length. A first pass over the records up to the first end collects the sheets' names and
 * places, the number formats, the looks of cells and the shared texts. Each sheet is then read
 * from its own place, where cells point by index into those texts and looks. Both lists must
 * therefore keep the order of the file, with nothing left out. Texts may run over several records,
 * which a small reader with a moving position joins.
 */
import { refuse } from '../refusal';
import { LOCKED } from './reasons';
import { MOST_COLUMNS, type Row, repeatDown, type Sheet, saysSomething, write } from './sheets';
import { plain, type Shown, shownAs } from './shown-numbers';

/** The kinds of records that a workbook is made of, as far as they are read. */
const KIND = {
  begin: 0x0809,
  end: 0x0a,
  locked: 0x2f,
  sheet: 0x85,
  texts: 0xfc,
  more: 0x3c,
  epoch: 0x22,
  format: 0x041e,
  style: 0xe0,
  textOfCell: 0xfd,
  ownText: 0x0204,
  number: 0x0203,
  shortNumber: 0x027e,
  shortNumbers: 0xbd,
  formula: 0x06,
  textOfFormula: 0x0207,
  truth: 0x0205,
  merged: 0xe5,
};
type Rec = { kind: number; data: Buffer };

function* recordsFrom(book: Buffer, start: number): Generator<Rec> {
  // Four bytes come before the data: two for the kind, two for the length. A record that claims
  // more than is left gets what there is, and the loop ends.
  for (let at = start; at + 4 <= book.length; ) {
    const end = at + 4 + book.readUInt16LE(at + 2);
    yield { kind: book.readUInt16LE(at), data: book.subarray(at + 4, end) };
    at = end;
  }
}

/** The sheets of a workbook of 1997 to 2003, each as far as `most` rows. */
export function readOldWorkbook(book: Buffer, most: number): Sheet[] {
  const sheets: { name: string; start: number }[] = [];
  const formats = new Map<number, string>();
  const looks: Shown[] = [];
  const texts: Buffer[] = [];
  let before = 0;
  let isFrom1904 = false;
  for (const { kind, data } of recordsFrom(book, 0)) {
    if (kind === KIND.end) break;
    if (kind === KIND.locked) refuse(400, LOCKED);
    if (kind === KIND.sheet && data[5] === 0)
      sheets.push({ name: nameIn(data.subarray(6)), start: data.readUInt32LE(0) });
    if (kind === KIND.epoch) isFrom1904 = data[0] === 1;
    if (kind === KIND.format) formats.set(data.readUInt16LE(0), textAt([data.subarray(2)]));
    // Cells name their style by its position, so every style record adds one look. The formats and
    // the epoch are used at once and have to come before it.
    if (kind === KIND.style) {
      const format = data.readUInt16LE(2);
      looks.push(shownAs(format, formats.get(format), isFrom1904));
    }
    // Continuations belong to the shared texts only when they follow them directly. `before` stays
    // as it is meanwhile, so that a second and third continuation count too.
    const goesOn = kind === KIND.more && before === KIND.texts;
    if (kind === KIND.texts || goesOn) texts.push(data);
    if (!goesOn) before = kind;
  }
  const words = wordsIn(texts);
  return sheets.map(({ name, start }) => ({
    name,
    rows: rowsFrom(recordsFrom(book, start), { words, looks, most }),
  }));
}

/** Reads what goes on from one record to the next. */
function readerOf(records: Buffer[]) {
  let [order, at] = [0, 0];
  const left = () => (records[order]?.length ?? 0) - at;
  function next() {
    order++;
    at = 0;
  }
  // Gives at most what is left of one record, so callers that need more have to ask again. It
  // moves to the next record when the current one is used up.
  function take(size: number) {
    if (!left() && order < records.length) next();
    const bytes = records[order]?.subarray(at, at + size) ?? Buffer.alloc(0);
    at += bytes.length;
    return bytes;
  }
  const number = (size: number) => {
    const bytes = take(size);
    // A number that is cut off reads as 0 instead of throwing.
    return bytes.length === size ? bytes.readUIntLE(0, size) : 0;
  };
  return {
    isDone: () => order >= records.length - 1 && !left(),
    number,
    skip(size: number) {
      for (let open = size; open > 0 && order < records.length; ) open -= take(open).length;
    },
    /** Each record says anew whether its characters take one byte or two. */
    characters(count: number, flags: number) {
      let text = '';
      let isWide = flags % 2 === 1;
      while (text.length < count && order < records.length) {
        // With 10 wide characters to read and 8 bytes left, 4 come from this record. The next one
        // begins with a flag byte, and if that says narrow, the other 6 take 6 bytes.
        if (!left()) {
          next();
          isWide = number(1) % 2 === 1;
        }
        const bytes = take((count - text.length) * (isWide ? 2 : 1));
        if (!bytes.length) break;
        text += bytes.toString(isWide ? 'utf16le' : 'latin1');
      }
      return text;
    },
  };
}

function textFrom(reader: ReturnType<typeof readerOf>) {
  const count = reader.number(2);
  const flags = reader.number(1);
  // The sizes of the extras stand before the text, the extras themselves behind it. They must be
  // skipped, or the next shared text would begin in the midst of them.
  const looks = flags & 8 ? reader.number(2) : 0;
  const spelling = flags & 4 ? reader.number(4) : 0;
  const text = reader.characters(count, flags);
  reader.skip(4 * looks + spelling);
  return text;
}
/** Names are short: one byte says how long. */
const nameIn = (data: Buffer) => {
  const reader = readerOf([data]);
  // The arguments are read from left to right: first the length, then the flags.
  return reader.characters(reader.number(1), reader.number(1));
};
const textAt = (records: Buffer[]) => textFrom(readerOf(records));

/** Texts lie apart from the cells that show them. */
function wordsIn(records: Buffer[]) {
  const reader = readerOf(records);
  const words: string[] = [];
  // The texts begin after eight bytes that aren't needed here, as reading goes on until the
  // records are used up.
  reader.skip(8);
  while (!reader.isDone()) words.push(textFrom(reader));
  return words;
}

/** A number in four bytes: whole or the first half of a long one, and either in hundredths. */
function shortNumber(data: Buffer, at: number) {
  // The lowest bit asks for hundredths, the next one for a whole number, and the other 30 hold the
  // value. 4939 is 1234 * 4 + 3, so it gives 1234 / 100 = 12.34. Without the second bit, those 30
  // become the upper end of a double whose other bits are 0.
  const bits = data.readInt32LE(at);
  const long = Buffer.alloc(8);
  long.writeInt32LE(bits & ~3, 4);
  const number = bits & 2 ? bits >> 2 : long.readDoubleLE(0);
  return bits & 1 ? number / 100 : number;
}

type Known = { words: string[]; looks: Shown[]; most: number };

function rowsFrom(records: Iterable<Rec>, { words, looks, most }: Known) {
  const rows: Row[] = [];
  let depth = 0;
  // The text that a formula results in comes in a later record that doesn't say where it belongs,
  // so the place of the last formula is remembered.
  let formula: [row: number, column: number] = [0, 0];
  function put(row: number, column: number, text: string) {
    if (!text || column >= MOST_COLUMNS) return;
    // Compares with the last row alone, so this relies on cells coming row by row. Rows and
    // columns count from 0 in the file and from 1 here.
    if (rows.at(-1)?.number !== row + 1) rows.push({ number: row + 1, cells: [] });
    write(rows.at(-1)?.cells ?? [], column + 1, text);
  }
  for (const { kind, data } of records) {
    // Charts within the sheet begin and end as it does.
    if (kind === KIND.begin) depth++;
    if (kind === KIND.end && !--depth) break;
    // Stops at more than `most`, not at `most` itself, since the last wanted row may still have
    // cells to come. The one row too many is cut off at the end.
    if (depth > 1 || data.length < 6 || rows.length > most) continue;
    const [row, column, style] = [data.readUInt16LE(0), data.readUInt16LE(2), data.readUInt16LE(4)];
    const shown = (number: number, look = style) => (looks[look] ?? plain)(number);
    if (kind === KIND.textOfCell) put(row, column, words[data.readUInt32LE(6)] ?? '');
    if (kind === KIND.ownText) put(row, column, textAt([data.subarray(6)]));
    if (kind === KIND.number) put(row, column, shown(data.readDoubleLE(6)));
    if (kind === KIND.shortNumber) put(row, column, shown(shortNumber(data, 6)));
    if (kind === KIND.truth && !data[7]) put(row, column, data[6] ? 'TRUE' : 'FALSE');
    // Six bytes for each cell, two of style and four of number, then two more at the end of the
    // record. Three cells make 24 bytes: `at` is 4, 10 and 16, and the last lands two columns
    // further on.
    if (kind === KIND.shortNumbers)
      for (let at = 4; at + 8 <= data.length; at += 6)
        put(row, column + (at - 4) / 6, shown(shortNumber(data, at + 2), data.readUInt16LE(at)));
    if (kind === KIND.formula) {
      formula = [row, column];
      // These two bytes are the top of a double; when all their bits are set, the result is no
      // number, and the first byte tells what it is instead. A text is put in place by its own
      // record.
      const isNumber = data.readUInt16LE(12) !== 0xffff;
      if (isNumber) put(row, column, shown(data.readDoubleLE(6)));
      else if (data[6] === 1) put(row, column, data[8] ? 'TRUE' : 'FALSE');
    }
    if (kind === KIND.textOfFormula) put(...formula, textAt([data]));
    // Each merged area takes eight bytes after the first two; its rows and its first column are
    // passed on, counted from 1.
    if (kind === KIND.merged)
      for (let at = 2; at + 8 <= data.length; at += 8)
        repeatDown(rows, {
          first: data.readUInt16LE(at) + 1,
          last: data.readUInt16LE(at + 2) + 1,
          column: data.readUInt16LE(at + 4) + 1,
        });
  }
  return rows.filter(saysSomething).slice(0, most);
}
