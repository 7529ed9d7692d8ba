import { basename, join } from 'node:path';
import { Document, HeadingLevel, ImageRun, Packer, Paragraph, TextRun } from 'docx';
import { pathOf } from '../files';
import { drawPicture } from '../reading/picture';
import type { SentFile } from '../route';
import { writePages } from './pages';
import { type Drawn, type Line, LOOKS, type Part, PICTURE_WIDTH, sizeOnPaper, staysWith } from './parts';

type Writer = (parts: Part[], data: unknown, folder: string) => Promise<Buffer> | string;

const formats = {
  pdf: {
    type: 'application/pdf',
    write: async (parts, _, folder) => writePages(await withPictures(parts, folder)),
  },
  docx: {
    type: 'application/vnd.openxmlformats-officedocument.wordprocessingml.document',
    write: writeDocx,
  },
  md: { type: 'text/markdown; charset=utf-8', write: writeMarkdown },
  json: {
    type: 'application/json; charset=utf-8',
    write: (_, data) => JSON.stringify(data, null, 2),
  },
  txt: { type: 'text/plain; charset=utf-8', write: writeText },
} satisfies Record<string, { type: string; write: Writer }>;
export type PrintedFormat = keyof typeof formats;

type Printed = {
  /** Of the file. */
  name: string;
  parts: Part[];
  /** The same for programs, which is the whole of a JSON file. */
  data: unknown;
  /** Where its pictures lie. */
  folder?: string;
};

/** A file of one of the formats. */
export async function print(
  { name, parts, data, folder = '' }: Printed,
  format: PrintedFormat,
): Promise<SentFile> {
  const { type, write }: { type: string; write: Writer } = formats[format];
  const written = parts.map((part) =>
    'text' in part ? { ...part, text: withPlainBlanks(part.text) } : part,
  );
  return { name: fileName(name, format), type, bytes: Buffer.from(await write(written, data, folder)) };
}

/** Not every format knows how wide a tab is. */
const withPlainBlanks = (text: string) => text.replace(/\r\n?/g, '\n').replaceAll('\t', '    ');

export const fileName = (title: string, ending: string) => `${title.replace(/[\\/:*?"<>|]/g, ' ')}.${ending}`;

/** Pictures as they are printed. In place of those from elsewhere, or that can't be drawn, stands their address. */
async function withPictures(parts: Part[], folder: string) {
  const drawn = new Map<string, Line | Drawn>();
  for (const part of parts)
    if (part.kind === 'picture' && !drawn.has(part.address))
      drawn.set(part.address, await drawnPicture(part.address, folder));
  return parts.flatMap((part) => (part.kind === 'picture' ? (drawn.get(part.address) ?? []) : part));
}

async function drawnPicture(address: string, folder: string): Promise<Line | Drawn> {
  try {
    const uploaded = pathOf(address);
    if (!uploaded && !isWithin(address)) throw new Error('not ours');
    const file = uploaded ? join(folder, basename(uploaded)) : address;
    // Drawn anew it has the type that it is taken for, whatever its name says.
    const canvas = await drawPicture(file, 4 * PICTURE_WIDTH);
    const { width, height } = canvas;
    return { kind: 'drawn', bytes: await canvas.encode('jpeg', 85), width, height };
  } catch {
    return { kind: 'note', text: `图片无法放入文件，请在线查看：${isWithin(address) ? '原题' : address}` };
  }
}

/** Some pictures stand in the question itself, and are no address that anybody could read. */
const isWithin = (address: string) => address.startsWith('data:image/');

function writeText(parts: Part[]) {
  const lines = parts.map((part) => {
    if (part.kind !== 'picture') return part.text;
    return isWithin(part.address) ? '[图]' : `[图] ${part.address}`;
  });
  return lines
    .map((line, place) => (/^(stem|section)$/.test(parts[place]?.kind ?? '') ? `\n${line}` : line))
    .join('\n');
}

const MARKS = { title: '# ', section: '## ', answer: '> ', stem: '', option: '', note: '', room: '' };

function writeMarkdown(parts: Part[]) {
  return parts
    .map((part) => {
      if (part.kind === 'picture') return `![](${part.address})`;
      const lines = part.text.split('\n').map(asMarkdown);
      // A heading is one line.
      if (/^(title|section)$/.test(part.kind)) return MARKS[part.kind] + lines.join(' ');
      return lines.map((line) => MARKS[part.kind] + line).join('  \n');
    })
    .join('\n\n');
}

/** A line whose characters stand for themselves, and not for tags, emphasis, links or what lines begin with. */
const asMarkdown = (line: string, place: number) =>
  line
    .replace(/[\\`*_[<~]|&(?=#?\w+;)|^>|^[-+=#](?=[-+=#\s]|$)/g, '\\$&')
    // The number of a question is one: its list goes on.
    .replace(/^\d+(?=[.)]\s)/, (number) => (place ? `${number}\\` : number))
    .replace(/^ +/, (blanks) => '\u00a0'.repeat(blanks.length));

async function writeDocx(parts: Part[], _: unknown, folder: string) {
  const printed = await withPictures(parts, folder);
  const paragraphs = printed.map((part, place) => {
    const next = printed[place + 1];
    const keepNext = next !== undefined && staysWith(next, part);
    if (part.kind === 'drawn') return new Paragraph({ keepNext, children: [pictureRun(part)] });
    const { size, gap, color } = LOOKS[part.kind];
    const lines = part.text.split('\n');
    return new Paragraph({
      keepNext,
      keepLines: part.kind !== 'answer',
      heading: HEADINGS[part.kind],
      spacing: { before: gap * 240 },
      children: lines.map(
        (text, line) => new TextRun({ text, break: line && 1, size: size * 2, color: color.slice(1) }),
      ),
    });
  });
  return Packer.toBuffer(new Document({ sections: [{ children: paragraphs }] }));
}

const HEADINGS: { [Kind in Line['kind']]?: (typeof HeadingLevel)[keyof typeof HeadingLevel] } = {
  title: HeadingLevel.TITLE,
  section: HeadingLevel.HEADING_2,
};
const pictureRun = (picture: Drawn) =>
  new ImageRun({
    type: 'jpg',
    data: picture.bytes,
    transformation: sizeOnPaper(picture),
  });
