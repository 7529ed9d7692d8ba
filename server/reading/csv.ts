import { type Row, saysSomething } from './sheets';

/** The rows of a text whose cells are parted by commas; in quotes a cell holds commas and lines of its own. */
export function readCsv(text: string): Row[] {
  const rows: Row[] = [{ number: 1, cells: [] }];
  const edge = /[,\r\n]|$/g;
  for (let start = 0, end = 0; ; start = end + (text.startsWith('\r\n', end) ? 2 : 1)) {
    const closing = text[start] === '"' ? closingQuote(text, start) : 0;
    edge.lastIndex = start;
    end = closing ? closing + 1 : (edge.exec(text)?.index ?? text.length);
    const cell = closing ? text.slice(start + 1, closing).replaceAll('""', '"') : text.slice(start, end);
    rows.at(-1)?.cells.push(cell);
    if (end === text.length) break;
    if (text[end] !== ',') rows.push({ number: rows.length + 1, cells: [] });
  }
  return rows.filter(saysSomething);
}

/** So many cells no sentences have alike. */
const LEAST_CELLS = 3;
/** The rows of a text that is such a table under another name, as it comes out of a program. */
export function tableIn(text: string) {
  const [first = '', second = ''] = text.split('\n', 2);
  if (Math.min(first.split(',').length, second.split(',').length) < LEAST_CELLS) return;
  const rows = readCsv(text);
  const { length } = rows[0]?.cells ?? [];
  return rows.length > 2 && rows.every(({ cells }) => cells.length === length) ? rows : undefined;
}

/** Where the cell ends that begins with this quote; 0 where none closes it, and it stands for itself. */
function closingQuote(text: string, opening: number) {
  let end = text.indexOf('"', opening + 1);
  while (end > 0 && text[end + 1] === '"') end = text.indexOf('"', end + 2);
  return end > 0 && [',', '\r', '\n', undefined].includes(text[end + 1]) ? end : 0;
}
