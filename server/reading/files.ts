import { readFileSync, renameSync, writeFileSync } from 'node:fs';
import { extname } from 'node:path';
import { readCardsAsText } from './card-package';
import { decoded } from './decoded';
import { textOfHtml } from './html';
import { readDocx, readPptx, readXlsx } from './office';
import { drawPdfPage, readPdf } from './pdf';
import { drawPicture } from './picture';
import { isPackedTooTight } from './unpacked';

type Read = (file: string) => string[] | Promise<string[]>;

const html: Read = (file) => [textOfHtml(readFileSync(file, 'utf8'))];
const packed =
  (read: Read): Read =>
  (file) =>
    isPackedTooTight(readFileSync(file)) ? [] : read(file);

const READERS: Record<string, Read> = {
  '.pdf': readPdf,
  '.docx': packed(readDocx),
  '.xlsx': packed(readXlsx),
  '.pptx': packed(readPptx),
  '.apkg': packed(readCardsAsText),
  '.html': html,
  '.htm': html,
};

/** Far more than the longest textbook. Whatever says more has pages to look at, and no text to work with. */
const MOST_BYTES = 12 * 1024 ** 2;

/** What a file says, page by page. */
export async function readPages(file: string) {
  const pages = await (READERS[extname(file)] ?? plainText)(file);
  const size = pages.reduce((sum, page) => sum + Buffer.byteLength(page), 0);
  return size > MOST_BYTES ? pages.map(() => '') : pages;
}

/** Any file that holds no zeros and reads as UTF-8 is a text, whatever its name. */
function plainText(file: string) {
  const bytes = readFileSync(file);
  return bytes.includes(0) ? [] : [new TextDecoder('utf-8', { fatal: true }).decode(bytes)];
}

/** Whoever finds a file finds it whole. */
function replace(file: string, bytes: Buffer | string) {
  writeFileSync(`${file}.part`, bytes);
  renameSync(`${file}.part`, file);
}

export const toUtf8 = (file: string) => replace(file, decoded(readFileSync(file)));

/** Draws a page of a document, or a picture itself, as a JPEG of this width. */
export async function drawFile(file: string, page: number, width: number, to: string) {
  const canvas =
    extname(file) === '.pdf' ? await drawPdfPage(file, page, width) : await drawPicture(file, width);
  replace(to, await canvas.encode('jpeg', 80));
}
