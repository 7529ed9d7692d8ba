import { textOfTable } from '../../reading/table';
import { ITEM, sentencesOf } from './sentences';

const ROW = /^\|.*\|$/;
const RULE = /^\|[\s:|-]+\|$/;

/** Tables as lists of what their rows say. */
export function withTables(text: string) {
  if (!/^\|/m.test(text)) return withRows(text);
  const lines: string[] = [];
  let rows: string[][] = [];
  for (const line of [...text.split('\n'), '']) {
    if (RULE.test(line.trim())) continue;
    if (ROW.test(line.trim())) {
      rows.push(
        line
          .trim()
          .slice(1, -1)
          .split('|')
          .map((cell) => cell.replace(/\*\*|<br\s*\/?>|^\s*[-—–/]+\s*$/g, ' ').trim()),
      );
      continue;
    }
    if (rows.length)
      lines.push(
        ...textOfTable(rows, true)
          .split('\n')
          .map((row) => `- ${row.replace('\t', '：')}`),
      );
    rows = [];
    lines.push(line);
  }
  return lines.join('\n').trimEnd();
}

/** The table of a file was read as paragraphs, one for each row. */
const withRows = (text: string) =>
  text
    .split('\n\n')
    .map((paragraph) => {
      const lines = paragraph.split('\n');
      const isTable = lines.length > 1 && 2 * lines.filter(rowIn).length > lines.length;
      return isTable ? lines.map((line) => (ITEM.test(line) ? line : `- ${line}`)).join('\n') : paragraph;
    })
    .join('\n\n');

/** "季风的成因是…。季风的特点是…。", as rows of a table are told: "季风：成因是…，特点是…" */
export function rowIn(item: string) {
  const [, subject = ''] =
    /^([^，。是：]{1,20}?)(?:的[^，。的是：]+[是：]|：)/.exec(item) ??
    /^(.{1,20}?)(?:没?有|不?能(?!力))/.exec(item) ??
    [];
  const told = sentencesOf(item);
  if (!subject || told.length < 2 || !told.every((one) => one.startsWith(subject))) return;
  const said = told.map((one) =>
    one
      .slice(subject.length)
      .replace(/^[的：]/, '')
      .replace(/。$/, ''),
  );
  return `${subject}：${said.join('；')}`;
}
