import { createRequire } from 'node:module';
import { basename, join } from 'node:path';
import { Document, HeadingLevel, ImageRun, Packer, Paragraph, TextRun } from 'docx';
import PdfDocument from 'pdfkit';
import { pathOf } from '../files';
import { drawPicture } from '../reading/picture';
import type { SentFile } from '../route';

type Line = { kind: 'title' | 'section' | 'stem' | 'option' | 'answer' | 'note'; text: string };
type Picture = { kind: 'picture'; address: string };
type Drawn = { kind: 'drawn'; bytes: Buffer; width: number; height: number };
export type Part = Line | Picture;
type Writer = (parts: Part[], data: unknown, folder: string) => Promise<Buffer> | string;

const FONT = createRequire(import.meta.url).resolve(
  '@expo-google-fonts/noto-sans-sc/400Regular/NotoSansSC_400Regular.ttf',
);
const formats = {
  pdf: { type: 'application/pdf', write: writePdf },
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
  title: string;
  parts: Part[];
  /** The same for programs, which is the whole of a JSON file. */
  data: unknown;
  /** Where its pictures lie. */
  folder?: string;
};

/** A file of one of the formats. */
export async function print(
  { title, parts, data, folder = '' }: Printed,
  format: PrintedFormat,
): Promise<SentFile> {
  const { type, write }: { type: string; write: Writer } = formats[format];
  return { name: fileName(title, format), type, bytes: Buffer.from(await write(parts, data, folder)) };
}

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
    const file = pathOf(address);
    if (!file) throw new Error('not ours');
    // Drawn anew it has the type that it is taken for, whatever its name says.
    const canvas = await drawPicture(join(folder, basename(file)), 4 * PICTURE_WIDTH);
    const { width, height } = canvas;
    return { kind: 'drawn', bytes: await canvas.encode('jpeg', 85), width, height };
  } catch {
    return { kind: 'note', text: `图片无法放入文件，请在线查看：${address}` };
  }
}

function writeText(parts: Part[]) {
  const lines = parts.map((part) => (part.kind === 'picture' ? `[图] ${part.address}` : part.text));
  return lines
    .map((line, place) => (/^(stem|section)$/.test(parts[place]?.kind ?? '') ? `\n${line}` : line))
    .join('\n');
}

function writeMarkdown(parts: Part[]) {
  const marks = { title: '# ', section: '## ', answer: '> ', stem: '', option: '', note: '' };
  return parts
    .map((part) =>
      part.kind === 'picture' ? `![](${part.address})` : marks[part.kind] + asMarkdown(part.text),
    )
    .join('\n\n');
}

/** What would begin a tag or emphasis stands for itself, and lines end where they end. */
const asMarkdown = (text: string) => text.replace(/[<*\\]/g, '\\$&').replaceAll('\n', '  \n');

const looks = {
  title: { size: 18, gap: 0.6, color: '#111827' },
  section: { size: 13, gap: 1, color: '#2563eb' },
  stem: { size: 11, gap: 0.8, color: '#111827' },
  option: { size: 11, gap: 0.2, color: '#374151' },
  answer: { size: 10, gap: 0.3, color: '#64748b' },
  note: { size: 10, gap: 0.3, color: '#64748b' },
};
const PICTURE_WIDTH = 240;
const PICTURE_HEIGHT = 480;

function onPaper({ width, height }: Drawn) {
  const scale = Math.min(1, PICTURE_WIDTH / width, PICTURE_HEIGHT / height);
  return { width: width * scale, height: height * scale };
}

async function writePdf(parts: Part[], _: unknown, folder: string) {
  const document = new PdfDocument({ size: 'A4', margin: 50 }).font(FONT);
  for (const part of await withPictures(parts, folder)) {
    if (part.kind === 'drawn') document.moveDown(0.3).image(part.bytes, onPaper(part));
    else {
      const { size, gap, color } = looks[part.kind];
      document.moveDown(gap).fontSize(size).fillColor(color).text(part.text);
    }
  }
  return bytesOf(document);
}

export async function bytesOf(document: PDFKit.PDFDocument) {
  document.end();
  const chunks: Buffer[] = [];
  for await (const chunk of document) chunks.push(chunk as Buffer);
  return Buffer.concat(chunks);
}

async function writeDocx(parts: Part[], _: unknown, folder: string) {
  const paragraphs = (await withPictures(parts, folder)).map((part) => {
    if (part.kind === 'drawn') return new Paragraph({ children: [pictureRun(part)] });
    const { size, gap, color } = looks[part.kind];
    const heading = headings[part.kind];
    const run = new TextRun({ text: part.text, size: size * 2, color: color.slice(1) });
    return new Paragraph({ heading, spacing: { before: gap * 240 }, children: [run] });
  });
  return Packer.toBuffer(new Document({ sections: [{ children: paragraphs }] }));
}

const headings: { [Kind in Line['kind']]?: (typeof HeadingLevel)[keyof typeof HeadingLevel] } = {
  title: HeadingLevel.TITLE,
  section: HeadingLevel.HEADING_2,
};
const pictureRun = (picture: Drawn) =>
  new ImageRun({
    type: 'jpg',
    data: picture.bytes,
    transformation: onPaper(picture),
  });
