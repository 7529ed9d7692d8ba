import { unzipSync } from 'fflate';
import { lowered, raised } from './characters';
import { floatingOn, type Picture, putIntoCells } from './sheet-pictures';
import { plain, type Shown, shownAs } from './shown-numbers';
import { type Attributes, readXml, targetsOf } from './workbook-xml';

/** A row that says something, with its number in the sheet, from 1. */
export type Row = { number: number; cells: string[] };
export type Sheet = { name: string; rows: Row[]; pictures?: Picture[] };
export const saysSomething = ({ cells }: Row) => cells.some((cell) => cell.trim());

export const MOST_COLUMNS = 256;

/** The sheets of a workbook in their order, each as far as `most` rows. */
export function readWorkbook(bytes: Uint8Array, most: number): Sheet[] {
  const parts = unzipSync(bytes, { filter: ({ name }) => /^xl\/.*\.(xml|rels)$/.test(name) });
  const targets = targetsOf(parts, 'xl/workbook.xml');
  const sheets: { name: string; part: string }[] = [];
  let isFrom1904 = false;
  readXml(parts['xl/workbook.xml'], {
    open(tag, { id = '', name = '', date1904 = '' }) {
      if (tag === 'sheet') sheets.push({ name, part: targets.get(id) ?? '' });
      if (tag === 'workbookPr') isFrom1904 = date1904 === '1' || date1904 === 'true';
    },
  });
  const words = wordsIn(parts['xl/sharedStrings.xml']);
  const formats = formatsIn(parts['xl/styles.xml'], isFrom1904);
  const inCells = putIntoCells(parts);
  return sheets.map(({ name, part }) => {
    const { rows, pictures, heights } = rowsIn(parts[part], { words, formats, inCells, most });
    return { name, rows, pictures: [...pictures, ...floatingOn(parts, part, heights)] };
  });
}

/** Texts lie apart from the cells that show them, each with the parts that look different. */
function wordsIn(xml: Uint8Array | undefined) {
  const words: string[] = [];
  let isSpelling = false;
  let height = '';
  readXml(xml, {
    open(name, { val = '' }) {
      if (name === 'si') words.push('');
      if (name === 'r') height = '';
      if (name === 'vertAlign') height = val;
      if (name === 'rPh') isSpelling = true;
    },
    close(name, text) {
      if (name === 'rPh') isSpelling = false;
      if (name !== 't' || isSpelling) return;
      const before = words.pop() ?? '';
      const isRaised = height === 'superscript';
      words.push(before + (isRaised ? raised(text, before) : height === 'subscript' ? lowered(text) : text));
    },
  });
  return words;
}

/** How each of the styles shows a number. */
function formatsIn(xml: Uint8Array | undefined, isFrom1904: boolean) {
  const written = new Map<string, string>();
  const formats: Shown[] = [];
  let isCells = false;
  readXml(xml, {
    open(name, { numFmtId = '0', formatCode = '' }) {
      if (name === 'numFmt') written.set(numFmtId, formatCode);
      if (name === 'cellXfs') isCells = true;
      if (name === 'xf' && isCells)
        formats.push(shownAs(Number(numFmtId), written.get(numFmtId), isFrom1904));
    },
    close(name) {
      if (name === 'cellXfs') isCells = false;
    },
  });
  return formats;
}

type Known = { words: string[]; formats: Shown[]; inCells: Map<string, string>; most: number };

function rowsIn(xml: Uint8Array | undefined, { words, formats, inCells, most }: Known) {
  const rows: Row[] = [];
  const pictures: Picture[] = [];
  const heights = new Map<number, number>();
  let number = 0;
  let cell: Attributes = {};
  let column = 0;
  const shownOf = (text: string) => {
    if (cell.t === 's') return words[Number(text)] ?? '';
    if (cell.t === 'b') return text === '1' ? 'TRUE' : 'FALSE';
    if (cell.t && cell.t !== 'n') return text;
    return (formats[Number(cell.s)] ?? plain)(Number(text));
  };
  readXml(xml, {
    open(name, attributes) {
      if (name === 'row') {
        number = Number(attributes.r) || number + 1;
        heights.set(number, Number(attributes.ht));
        column = 0;
      }
      if (name === 'c') {
        cell = attributes;
        column = columnOf(attributes.r) ?? column + 1;
      }
      if (name === 'mergeCell') repeatDown(rows, mergedIn(attributes.ref));
    },
    close(name, text) {
      if (!text || (name !== 'v' && name !== 't') || column > MOST_COLUMNS) return;
      const part = inCells.get(text + (cell.vm ?? ''));
      if (part) return pictures.push({ row: number, column, part });
      if (rows.at(-1)?.number !== number) rows.push({ number, cells: [] });
      const cells = rows.at(-1)?.cells ?? [];
      write(cells, column, (cells[column - 1] ?? '') + shownOf(text));
    },
    isDone: () => rows.length > most,
  });
  return { rows: rows.filter(saysSomething).slice(0, most), pictures, heights };
}

export function write(cells: string[], column: number, text: string) {
  while (cells.length < column) cells.push('');
  cells[column - 1] = text;
}

/** "AB12" is in column 28. */
function columnOf(place = '') {
  const [letters = ''] = /^[A-Z]{1,3}/.exec(place) ?? [];
  return [...letters].reduce((sum, letter) => sum * 26 + letter.charCodeAt(0) - 64, 0) || undefined;
}

type Merged = { column: number; first: number; last: number };
function mergedIn(ref = ''): Merged {
  const [, from, first, last] = /^([A-Z]+)(\d+):[A-Z]+(\d+)$/.exec(ref) ?? [];
  return { column: columnOf(from) ?? 0, first: Number(first), last: Number(last) };
}

/** A cell that reaches over several rows stands in each of them. */
export function repeatDown(rows: Row[], { column, first, last }: Merged) {
  const inside = rows.filter(({ number }) => number >= first && number <= last);
  const text = inside[0]?.cells[column - 1];
  if (text) for (const { cells } of inside) write(cells, column, text);
}
