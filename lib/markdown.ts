type Kind = 'paragraph' | 'heading' | 'item' | 'code' | 'space';
/** `level` is a heading's rank or an item's indent, `line` where the block begins. */
export type Block = { kind: Kind; text: string; level: number; line: number };
export type Run = { kind: 'plain' | 'bold' | 'italic' | 'code'; text: string; at: number };

/** Where a program begins or ends. */
export const isFence = (line = '') => line.trimStart().startsWith('```');

const PROGRAM = /(```[\s\S]*?```)/;
/** Changes what stands around the programs in a text. */
export const outsidePrograms = (text: string, change: (part: string) => string) =>
  text
    .split(PROGRAM)
    .map((part, place) => (place % 2 ? part : change(part)))
    .join('');

/** Stands around what is stressed; "n**2" and "** 幂" say something themselves. */
export const STRESS = String.raw`(?<![\w)\]])\*\*(?!\s|$)|(?<=\S)\*\*(?![\w([])`;

/** Stands before and after what heads the lines below it without a rank. */
export const BOLD = '**';
/** What is longer, has a stop or only counts heads nothing. */
const HEAD = /^(?!\d+$|#+\s)[^*。\n]{1,56}$/;
/** The terms that share an explanation, as its heading. */
export const headOf = (terms: string[]) =>
  HEAD.exec(
    terms
      .map((term) =>
        term
          .trim()
          .replace(/[:：]$/, '')
          .trimEnd(),
      )
      .join(' / '),
  )?.[0];

/** Each line is a block of its own, but for those between two fences. What it doesn't know stays as written. */
export function parseMarkdown(source: string): Block[] {
  const lines = source.split('\n');
  const blocks: Block[] = [];
  for (let line = 0; line < lines.length; line++) {
    const begin = line;
    if (isFence(lines[line])) {
      do line++;
      while (line < lines.length && !isFence(lines[line]));
      blocks.push({ kind: 'code', text: lines.slice(begin + 1, line).join('\n'), level: 0, line: begin });
    } else blocks.push({ ...blockOf(lines[line] ?? ''), line });
  }
  return blocks;
}

/** Below the headings of a table. */
const isRule = (line = '') => /^[\s|:-]+$/.test(line) && line.includes('|') && line.includes('-');
const cellsOf = (row: string) =>
  row
    .trim()
    .replace(/^\||(?<!\\)\|$/g, '')
    .split(/(?<!\\)\|/)
    .map((cell) => cell.replaceAll('\\|', '|').trim());

function listed(heads: string[], [name = '', ...cells]: string[]) {
  const title = name && `- ${BOLD}${name.replaceAll(BOLD, '')}${BOLD}`;
  if (heads.length === 2 && title) return cells[0] ? [`${title}：${cells[0]}`] : [title];
  const told = cells.map(
    (cell, place) => cell && `  - ${heads[place + 1] ? `${heads[place + 1]}：` : ''}${cell}`,
  );
  return [title, ...told].filter(Boolean);
}

/** Tables as lists, with what a row is about over its other cells: no phone has room for more. */
export const withListedTables = (text: string) =>
  outsidePrograms(text, (part) => {
    const lines = part.split('\n');
    let heads: string[] | undefined;
    return lines
      .flatMap((line, place) => {
        if (!line.includes('|')) heads = undefined;
        else if (heads) return isRule(line) ? [] : listed(heads, cellsOf(line));
        else if (isRule(lines[place + 1])) {
          heads = cellsOf(line);
          return [];
        }
        return [line];
      })
      .join('\n');
  });

/** About as much as a window shows. */
const PART = 800;
const LINE = 5000;
/** A longer line takes seconds to lay out; it goes on in the next part, after a sentence if it can. */
const PIECES_OF_LINE = new RegExp(`.{1,${LINE}}(?:[。！？；.!?;\\s]|$)|.{1,${LINE}}`, 'gsu');

/** The lines of a text, the longest of them in pieces. */
export const linesIn = (text: string) =>
  text.split('\n').flatMap((line) => (line.length > LINE ? (line.match(PIECES_OF_LINE) ?? []) : line));

/**
 * Cuts a long text at the ends of its lines, so that it can be drawn part by part. Each part ends in a line with
 * words, and in Markdown no code is cut.
 */
export function inParts(text: string, isMarkdown: boolean) {
  const parts: string[] = [];
  let part: string[] = [];
  let [length, isCode] = [0, false];
  for (const line of linesIn(text)) {
    part.push(line);
    // A short line takes up as much of the window as twenty characters.
    length += Math.max(line.length, 20);
    if (isMarkdown && isFence(line)) isCode = !isCode;
    if (isCode || length < PART || !line.trim()) continue;
    parts.push(part.join('\n'));
    [part, length] = [[], 0];
  }
  return part.length ? [...parts, part.join('\n')] : parts;
}

function blockOf(line: string): Omit<Block, 'line'> {
  const [, marks, title = ''] = /^(#{1,3})\s+(.*)$/s.exec(line) ?? [];
  if (marks) return { kind: 'heading', text: title, level: marks.length };
  const [, indent, item = ''] = /^(\s*)[-*]\s+(.*)$/s.exec(line) ?? [];
  if (indent !== undefined) return { kind: 'item', text: item, level: Math.floor(indent.length / 2) };
  return { kind: line.trim() ? 'paragraph' : 'space', text: line, level: 0 };
}

/** The number that a paragraph begins with, as a line of a list does, and how far it is set in. */
export function numberOf(text: string) {
  const [begin, indent = '', number] = /^(\s*)(\d{1,3}(?:[.)](?=\s)|、(?!\d)))\s*/.exec(text) ?? [];
  return begin && number
    ? { number, level: Math.floor(indent.length / 2), rest: text.slice(begin.length) }
    : null;
}

/** The bold, italic and code parts of a line, and what lies between them. They don't nest. */
export function parseInline(text: string): Run[] {
  const runs: Run[] = [];
  let at = 0;
  const plainUntil = (end: number) => {
    if (end > at) runs.push({ kind: 'plain', text: text.slice(at, end), at });
  };
  for (const match of text.matchAll(/\*\*(.+?)\*\*|\*(.+?)\*|`([^`]+)`/gs)) {
    const [whole, bold, italic, code = ''] = match;
    plainUntil(match.index);
    const kind = bold ? 'bold' : italic ? 'italic' : 'code';
    runs.push({ kind, text: bold ?? italic ?? code, at: match.index });
    at = match.index + whole.length;
  }
  plainUntil(text.length);
  return runs;
}
