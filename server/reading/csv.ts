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

/** Where the cell ends that begins with this quote; 0 where none closes it, and it stands for itself. */
function closingQuote(text: string, opening: number) {
  let end = text.indexOf('"', opening + 1);
  while (end > 0 && text[end + 1] === '"') end = text.indexOf('"', end + 2);
  return end > 0 && [',', '\r', '\n', undefined].includes(text[end + 1]) ? end : 0;
}
