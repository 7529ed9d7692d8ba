import { type Row, saysSomething } from './sheets';

/** The rows of a text whose cells are parted by commas; in quotes a cell holds commas and lines of its own. */
export function readCsv(text: string): Row[] {
  const rows: Row[] = [{ number: 1, cells: [] }];
  for (const [, quoted, plain = '', end] of text.matchAll(
    /(?:"((?:[^"]|"")*)"|([^,\r\n]*))(,|\r?\n|\r|$)/g,
  )) {
    rows.at(-1)?.cells.push(quoted?.replaceAll('""', '"') ?? plain);
    if (!end) break;
    if (end !== ',') rows.push({ number: rows.length + 1, cells: [] });
  }
  return rows.filter(saysSomething);
}
