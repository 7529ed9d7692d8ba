import { unzipSync } from 'fflate';
import { Parser } from 'htmlparser2';

/** A row that says something, with its number in the sheet, from 1. */
export type Row = { number: number; cells: string[] };
type Attributes = Record<string, string>;
type Reading = {
  open: (name: string, attributes: Attributes) => void;
  close?: (name: string, text: string) => void;
  isDone?: () => boolean;
};

export const saysSomething = ({ cells }: Row) => cells.some((cell) => cell.trim());

const CHUNK = 1024 * 1024;
const MOST_COLUMNS = 256;

/** Calls back with plain names: some programs write "x:row" for "row", and "r:id" for "id". */
function readXml(xml: Uint8Array | undefined, { open, close, isDone }: Reading) {
  const plain = (name: string) => name.slice(name.indexOf(':') + 1);
  let text = '';
  const parser = new Parser(
    {
      onopentag(name, attributes) {
        const entries = Object.entries(attributes).map(([key, value]) => [plain(key), value]);
        text = '';
        open(plain(name), Object.fromEntries(entries));
      },
      ontext(piece) {
        text += piece;
      },
      onclosetag(name) {
        close?.(plain(name), text);
        text = '';
      },
    },
    { xmlMode: true },
  );
  const decoder = new TextDecoder();
  for (let at = 0; at < (xml?.length ?? 0) && !isDone?.(); at += CHUNK)
    parser.write(decoder.decode(xml?.subarray(at, at + CHUNK), { stream: true }));
}

/** The sheets of a workbook in their order, each as far as `most` rows. */
export function readWorkbook(bytes: Uint8Array, most: number): Row[][] {
  const parts = unzipSync(bytes, { filter: ({ name }) => /^xl\/(_rels\/|worksheets\/)?[^/]+$/.test(name) });
  const targets = new Map<string, string>();
  readXml(parts['xl/_rels/workbook.xml.rels'], {
    open: (_, { Id = '', Target = '' }) => targets.set(Id, Target.replace(/^(\/xl\/)?/, 'xl/')),
  });
  const sheets: string[] = [];
  readXml(parts['xl/workbook.xml'], {
    open(name, { id = '' }) {
      if (name === 'sheet') sheets.push(targets.get(id) ?? '');
    },
  });
  const words = wordsIn(parts['xl/sharedStrings.xml']);
  const formats = formatsIn(parts['xl/styles.xml']);
  return sheets.map((sheet) => rowsIn(parts[sheet], { words, formats, most }));
}

/** Texts lie apart from the cells that show them, each with the parts that look different. */
function wordsIn(xml: Uint8Array | undefined) {
  const words: string[] = [];
  let isSpelling = false;
  readXml(xml, {
    open(name) {
      if (name === 'si') words.push('');
      if (name === 'rPh') isSpelling = true;
    },
    close(name, text) {
      if (name === 'rPh') isSpelling = false;
      if (name === 't' && !isSpelling) words[words.length - 1] += text;
    },
  });
  return words;
}

/** A number as its cell shows it. */
type Shown = (number: number) => string;

/** Those that no workbook spells out. */
const USUAL_FORMATS = { 1: '0', 2: '0.00', 3: '#,##0', 4: '#,##0.00', 9: '0%', 10: '0.00%' };
const isUsualDate = (id: number) =>
  (id > 13 && id < 23) || (id > 26 && id < 37) || (id > 44 && id < 48) || (id > 49 && id < 59);
const LONGEST_FORMAT = 255;

/** How each of the styles shows a number. */
function formatsIn(xml: Uint8Array | undefined) {
  const written = new Map(Object.entries(USUAL_FORMATS));
  const formats: Shown[] = [];
  let isCells = false;
  readXml(xml, {
    open(name, { numFmtId = '0', formatCode = '' }) {
      if (name === 'numFmt') written.set(numFmtId, formatCode.slice(0, LONGEST_FORMAT));
      if (name === 'cellXfs') isCells = true;
      if (name !== 'xf' || !isCells) return;
      const format = written.get(numFmtId);
      formats.push(format ? shownBy(format) : isUsualDate(Number(numFmtId)) ? dateOf : plain);
    },
    close(name) {
      if (name === 'cellXfs') isCells = false;
    },
  });
  return formats;
}

const plain: Shown = (number) => String(Number(number.toPrecision(15)));

/** "0.00%" makes 15.00% of 0.15, and "0"元"" makes 5元 of 5; what is written in odder ways shows plain. */
function shownBy(format: string): Shown {
  if (/[ymdhs]/i.test(format.replace(/"[^"]*"|\[[^\]]*\]/g, ''))) return dateOf;
  const [, before = '', whole, decimals = '', percent = '', after = ''] =
    /^((?:"[^"]*"|[¥$€£ ])*)([#0,]*0)(?:\.([#0]+))?(%?)((?:"[^"]*"| )*)(?:;|$)/.exec(format) ?? [];
  if (!whole) return plain;
  const digits = (text: string) => Math.min(text.replace(/[#,]/g, '').length, 20);
  const { format: written } = new Intl.NumberFormat('en-US', {
    useGrouping: whole.includes(','),
    minimumIntegerDigits: digits(whole),
    minimumFractionDigits: digits(decimals),
    maximumFractionDigits: Math.min(decimals.length, 20),
  });
  const unquoted = (text: string) => text.replaceAll('"', '');
  return (number) => {
    const exact = Number((percent ? number * 100 : number).toPrecision(15));
    return `${unquoted(before)}${written(exact)}${percent}${unquoted(after)}`.trim();
  };
}

type Known = { words: string[]; formats: Shown[]; most: number };

function rowsIn(xml: Uint8Array | undefined, { words, formats, most }: Known) {
  const rows: Row[] = [];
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
        column = 0;
      }
      if (name === 'c') {
        cell = attributes;
        column = columnOf(attributes.r) ?? column + 1;
      }
      if (name === 'mergeCell') repeatDown(rows, attributes.ref);
    },
    close(name, text) {
      if (!text || (name !== 'v' && name !== 't') || column > MOST_COLUMNS) return;
      if (rows.at(-1)?.number !== number) rows.push({ number, cells: [] });
      const cells = rows.at(-1)?.cells ?? [];
      write(cells, column, (cells[column - 1] ?? '') + shownOf(text));
    },
    isDone: () => rows.length > most,
  });
  return rows.filter(saysSomething).slice(0, most);
}

function write(cells: string[], column: number, text: string) {
  while (cells.length < column) cells.push('');
  cells[column - 1] = text;
}

/** "AB12" is in column 28. */
function columnOf(place = '') {
  const [letters = ''] = /^[A-Z]{1,3}/.exec(place) ?? [];
  return [...letters].reduce((sum, letter) => sum * 26 + letter.charCodeAt(0) - 64, 0) || undefined;
}

/** A cell that reaches over several rows stands in each of them. */
function repeatDown(rows: Row[], ref = '') {
  const [, from, first, last] = /^([A-Z]+)(\d+):[A-Z]+(\d+)$/.exec(ref) ?? [];
  const column = columnOf(from) ?? 0;
  const inside = rows.filter(({ number }) => number >= Number(first) && number <= Number(last));
  const text = inside[0]?.cells[column - 1];
  if (text) for (const { cells } of inside) write(cells, column, text);
}

/** Days are counted from the end of 1899, and hours are parts of them. */
function dateOf(days: number) {
  const date = new Date(Math.round((days - 25_569) * 24 * 3600) * 1000);
  if (Number.isNaN(date.getTime())) return String(days);
  const [day = '', time = ''] = date.toISOString().split('T');
  const clock = time.slice(0, 5);
  return days < 1 ? clock : clock === '00:00' ? day : `${day} ${clock}`;
}
