import { Parser } from 'htmlparser2';

type Line = { text: string; note: string; below: Line[] };

/** Deeper than this, headings aren't told apart. */
const LEVELS = 6;

/** An outline as Markdown: lines with others below them are headings, and the last of each branch are items. */
export function textOfOpml(opml: string) {
  const root: Line = { text: '', note: '', below: [] };
  const open = [root];
  const parser = new Parser(
    {
      onopentag(name, { text = '', _note = '' }) {
        if (name !== 'outline') return;
        const line = { text: plain(text), note: plain(_note), below: [] };
        open.at(-1)?.below.push(line);
        open.push(line);
      },
      onclosetag(name) {
        if (name === 'outline') open.pop();
      },
    },
    { xmlMode: true },
  );
  parser.end(opml);
  return written(root.below, 1).join('\n');
}

/** Some programs write the text of a line as HTML. */
const plain = (text: string) =>
  text
    .replace(/<\/?[a-z][^<>]*>/gi, '')
    .replace(/\s+/g, ' ')
    .trim();

/** Items stand above the headings beside them, or they would belong to the last of those. */
function written(lines: Line[], level: number): string[] {
  const items = lines.filter(({ below }) => !below.length);
  const branches = lines.filter(({ below }) => below.length);
  return [
    ...items.flatMap(({ text, note }) =>
      text || note ? `- ${[text, note].filter(Boolean).join('：')}` : [],
    ),
    ...branches.flatMap(({ text, note, below }) => [
      ...(text ? [`${'#'.repeat(Math.min(level, LEVELS))} ${text}`] : []),
      ...(note ? [note] : []),
      ...written(below, level + 1),
    ]),
  ];
}
