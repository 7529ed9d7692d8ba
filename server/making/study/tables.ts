import { textOfTable } from '../../reading/table';

const ROW = /^\|.*\|$/;
const RULE = /^\|[\s:|-]+\|$/;

/** Tables in Markdown as lists of what their rows say. */
export function withTables(text: string) {
  if (!/^\|/m.test(text)) return text;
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
