import { readFileSync } from 'node:fs';
import { find, read } from 'cfb';
import { strFromU8, strToU8, type Unzipped, unzipSync, zipSync } from 'fflate';
import mammoth from 'mammoth';
import { refuse } from '../refusal';
import { withoutContents } from './contents';
import { decoded } from './decoded';
import { withMarkedElements, withMarkedRuns } from './emphasis';
import { writeFormulas } from './formulas';
import { textOfHtml } from './html';
import { writeNumbers } from './numbers-of-lists';
import { textOfOldDocument } from './old-document';
import { readOldWorkbook } from './old-sheets';
import { CODE_STYLE, isCodeUsual, TYPEWRITER } from './program';
import { BROKEN, LOCKED, saveAs, TOO_MUCH, UNKNOWN } from './reasons';
import { textOfRtf } from './rtf';
import { readWorkbook, type Sheet } from './sheets';
import { readSlides } from './slides';
import { textOfSheet } from './table';
import { foldersIn, isPackedTooTight } from './unpacked';

/** A sheet may hold a million rows; nobody studies them all. */
const MOST_ROWS = 5000;

/** An office file by what it is: many a ".doc" is an RTF text, a web page or a newer document. */
export function readOffice(file: string) {
  const bytes = readFileSync(file);
  const beginning = bytes
    .toString('latin1', 0, 200)
    .replace(/^\xef\xbb\xbf/, '')
    .trimStart();
  if (beginning.startsWith('PK')) return readPacked(bytes);
  if (beginning.startsWith('\xd0\xcf\x11\xe0')) return readOld(bytes);
  if (beginning.startsWith('{\\rtf')) return [textOfRtf(bytes.toString('latin1'))];
  return /^<(?:!doctype|html|head|meta|table|\?xml)/i.test(beginning)
    ? [textOfHtml(decoded(bytes))]
    : refuse(400, BROKEN);
}

function readPacked(bytes: Buffer) {
  if (isPackedTooTight(bytes)) refuse(400, TOO_MUCH);
  const folders = foldersIn(bytes);
  if (folders.has('word')) return readDocx(bytes);
  if (folders.has('xl')) return pagesOf(readWorkbook(bytes, MOST_ROWS));
  return folders.has('ppt') ? readSlides(bytes) : refuse(400, UNKNOWN);
}

/** The office files of old hold streams with names, and so do those of today that have a password. */
function readOld(bytes: Buffer) {
  const container = read(bytes, { type: 'buffer' });
  const streamOf = (name: string) => {
    const found = find(container, `/${name}`);
    return found ? Buffer.from(found.content) : undefined;
  };
  if (streamOf('EncryptedPackage')) refuse(400, LOCKED);
  if (streamOf('WordDocument')) return [textOfOldDocument(streamOf)];
  const book = streamOf('Workbook');
  if (book) return pagesOf(readOldWorkbook(book, MOST_ROWS));
  return refuse(
    400,
    streamOf('PowerPoint Document') ? saveAs('.pptx') : streamOf('Book') ? saveAs('.xlsx') : UNKNOWN,
  );
}

/** As programs name a sheet until somebody does. */
const UNNAMED = /^(?:sheet|工作表|表格?)\s?\d*$/i;

/** One page for each sheet, below its name where there are several. */
function pagesOf(sheets: Sheet[]) {
  const areSeveral = sheets.filter(({ rows }) => rows.length).length > 1;
  return sheets.map(({ name, rows }) => {
    const text = textOfSheet(rows);
    return areSeveral && text && !UNNAMED.test(name) ? `# ${name}\n${text}` : text;
  });
}

/** A part of a Word document. */
type Part = {
  type: string;
  children?: Part[];
  value?: string;
  styleName?: string | null;
  font?: string | null;
  /** Its place in a list. */
  numbering?: unknown;
};

const textIn = ({ value, children = [] }: Part): string => value ?? children.map(textIn).join('');
const paragraphsIn = (part: Part): Part[] =>
  part.type === 'paragraph' ? [part] : (part.children ?? []).flatMap(paragraphsIn);

function withPrograms(document: Part): Part {
  const isUsual = isCodeUsual(
    paragraphsIn(document).map((one) => ({ text: textIn(one), isCode: isProgram(one) })),
  );
  const marked = (part: Part): Part =>
    part.type === 'paragraph'
      ? isProgram(part)
        ? { ...part, styleName: 'Code' }
        : part
      : { ...part, children: part.children?.map(marked) };
  return isUsual ? document : marked(document);
}
const isProgram = ({ styleName, children = [] }: Part) =>
  CODE_STYLE.test(styleName ?? '') ||
  (children.length > 0 && children.every(({ font }) => TYPEWRITER.test(font ?? '')));

/** Stands where a paragraph was left empty. */
const GAP = '\u2063';
const tells = ({ type, value = '', children = [] }: Part): boolean =>
  type === 'image' || !!value.trim() || children.some(tells);
/** Empty paragraphs part topics, unless they stand between nearly all, or within a list. */
function withGaps(document: Part): Part {
  const parts = document.children ?? [];
  const isEmpty = (part: Part) => part.type === 'paragraph' && !tells(part);
  if (3 * parts.filter(isEmpty).length > parts.length) return document;
  const gap = { type: 'paragraph', children: [{ type: 'text', value: GAP }] };
  const isWithinList = (at: number) => !!parts[at - 1]?.numbering && !!parts[at + 1]?.numbering;
  return {
    ...document,
    children: parts.map((part, at) => (isEmpty(part) && !isWithinList(at) ? gap : part)),
  };
}

/** Around words that would be passed over with them: those below a phonetic guide, of a field, of another direction. */
const WRAPPING = /<w:(rt|rubyPr)>[\s\S]*?<\/w:\1>|<\/?w:(?:ruby|rubyBase|fldSimple|bdo|dir)(?:\s[^<>]*)?>/g;

/** What paragraphs are by the names that office programs give their styles. */
const STYLES = [
  "p[style-name='Code'] => pre:separator('\\n')",
  ...['Definition Term', 'List Heading'].map((name) => `p[style-name='${name}'] => dl > dt:fresh`),
  ...['Definition', 'List Contents'].map((name) => `p[style-name='${name}'] => dl > dd:fresh`),
  // Lists of contents, and of pictures.
  ...['toc ', 'Contents ', 'table of '].map((name) => `p[style-name^='${name}'] => !`),
];

/** Writes formulas and the numbers of lists among the words of a document, which are marked where they stand out. */
export function writeWords(parts: Unzipped) {
  for (const [name, part] of Object.entries(parts))
    if (name.startsWith('word/'))
      parts[name] = strToU8(withMarkedRuns(strFromU8(part).replace(WRAPPING, '')));
  writeFormulas(parts);
  writeNumbers(parts);
}

async function readDocx(bytes: Buffer) {
  const parts = unzipSync(bytes, { filter: ({ name }) => /\.(?:xml|rels)$/.test(name) });
  writeWords(parts);
  const document = Buffer.from(zipSync(parts, { level: 0 }));
  const { value } = await mammoth.convertToHtml(
    { buffer: document },
    {
      convertImage: mammoth.images.imgElement(async () => ({ src: '' })),
      transformDocument: (document: Part) => withGaps(withPrograms(document)),
      styleMap: STYLES,
    },
  );
  return [withoutContents(textOfHtml(withMarkedElements(value)).replaceAll(GAP, ''))];
}
