import { refuse } from '../refusal';
import { asWritten, lowered, raised } from './characters';
import { withoutContents } from './contents';
import { CODE_STYLE, type Written, withPrograms } from './program';
import { LOCKED } from './reasons';
import { headingMark, textOfTable } from './table';

/** Where a document's first stream tells what, and which of its flags are which. */
const AT = { flags: 0x0a, length: 0x4c, styles: 0xa2, heights: 0xfa, looks: 0x0102, pieces: 0x01a2 };
const IS_LOCKED = 0x0100;
const HAS_SECOND_TABLE = 0x0200;
const PAGE = 512;
/** How the look of a paragraph says that it lies in a table, and that it ends a row there. */
const IN_TABLE = Buffer.from([0x16, 0x24, 1]);
const ENDS_ROW = Buffer.from([0x17, 0x24, 1]);
/** This comes before the number of its list, which is 0 where it left it. */
const IN_LIST = Buffer.from([0x0b, 0x46]);
/** How characters say that they are raised, 1, or lowered, 2. */
const HEIGHT = Buffer.from([0x48, 0x2a]);
const CELL_END = '\x07';
const ENDS = `\r\f${CELL_END}`;
const [FIELD, RESULT, FIELD_END] = ['\x13', '\x14', '\x15'] as const;
const SIGNS: Record<string, string> = { '\t': '\t', '\v': '\n', '\x1e': '-' };

type Look = { mark: string; isCode: boolean; isInTable: boolean; endsRow: boolean };
/** Characters that are raised or lowered, by their places in the first stream. */
type Moved = { from: number; to: number; isRaised: boolean };
type Paragraph = { text: string; look?: Look };

/** The text of a Word document of 1997 to 2003, with its headings and tables. */
export function textOfOldDocument(streamOf: (name: string) => Buffer | undefined) {
  const document = streamOf('WordDocument') ?? Buffer.alloc(0);
  const flags = document.readUInt16LE(AT.flags);
  if (flags & IS_LOCKED) refuse(400, LOCKED);
  const tables = streamOf(flags & HAS_SECOND_TABLE ? '1Table' : '0Table') ?? Buffer.alloc(0);
  const partAt = (at: number) => {
    const start = document.readUInt32LE(at);
    return tables.subarray(start, start + document.readUInt32LE(at + 4));
  };
  const looks = looksIn(document, partAt(AT.looks), stylesIn(partAt(AT.styles)));
  const moved = movedIn(document, partAt(AT.heights));
  return written(paragraphsIn(document, partAt(AT.pieces), looks, moved));
}

/** The names of the styles, each after its length and what it begins with, which is as long in all. */
function stylesIn(list: Buffer) {
  const names: string[] = [];
  if (list.length < 6) return names;
  const begins = list.readUInt16LE(4);
  for (let at = 2 + list.readUInt16LE(0); at + 2 <= list.length; at += 2 + list.readUInt16LE(at)) {
    const name = at + 2 + begins;
    const length = list.readUInt16LE(at) ? list.readUInt16LE(name) : 0;
    names.push(list.toString('utf16le', name + 2, name + 2 + 2 * length));
  }
  return names;
}

/** The pages that tell the looks of characters, or of paragraphs. */
function* pagesOf(document: Buffer, list: Buffer) {
  const count = Math.floor((list.length - 4) / 8);
  for (let order = 0; order < count; order++) {
    const start = list.readUInt32LE(4 * (count + 1 + order)) * PAGE;
    yield document.subarray(start, start + PAGE);
  }
}

function movedIn(document: Buffer, list: Buffer) {
  const moved: Moved[] = [];
  for (const page of pagesOf(document, list)) {
    const runs = page[PAGE - 1] ?? 0;
    for (let one = 0; one < runs; one++) {
      const at = 2 * (page[4 * (runs + 1) + one] ?? 0);
      const look = page.subarray(at + 1, at + 1 + (page[at] ?? 0));
      const height = at && look.includes(HEIGHT) ? look[look.indexOf(HEIGHT) + 2] : 0;
      const [from, to] = [page.readUInt32LE(4 * one), page.readUInt32LE(4 * one + 4)];
      if (height) moved.push({ from, to, isRaised: height === 1 });
    }
  }
  return moved;
}

/** Text in which what is moved has its own signs, each in its place. */
function withMoved(text: string, start: number, size: number, moved: Moved[]) {
  const parts: string[] = [];
  let done = 0;
  for (const { from, to, isRaised } of moved) {
    const [first = 0, end = 0] = [from, to].map((at) => Math.max(done, (at - start) / size));
    const words = text.slice(first, end);
    if (!words) continue;
    const signs = isRaised ? raised(words, text.slice(Math.max(0, first - 8), first)) : lowered(words);
    parts.push(
      text.slice(done, first),
      signs.length > words.length ? words : signs.padEnd(words.length, '\0'),
    );
    done = first + words.length;
  }
  return parts.join('') + text.slice(done);
}

/** By the place in the first stream at which each paragraph ends. The first nine styles are those of headings. */
function looksIn(document: Buffer, list: Buffer, styles: string[]) {
  const looks = new Map<number, Look>();
  for (const page of pagesOf(document, list)) {
    const paragraphs = page[PAGE - 1] ?? 0;
    for (let one = 0; one < paragraphs; one++) {
      const at = 2 * (page[4 * (paragraphs + 1) + 13 * one] ?? 0);
      const [first = 0, second = 0] = page.subarray(at);
      const look = first ? page.subarray(at + 1, at + 2 * first) : page.subarray(at + 2, at + 2 + 2 * second);
      const style = at ? (look[0] ?? 0) + 256 * (look[1] ?? 0) : 0;
      looks.set(page.readUInt32LE(4 * (one + 1)), {
        mark: style > 0 && style < 10 ? headingMark(style) : isListed(look) ? '- ' : '',
        isCode: CODE_STYLE.test(styles[style] ?? ''),
        isInTable: at > 0 && look.includes(IN_TABLE),
        endsRow: at > 0 && look.includes(ENDS_ROW),
      });
    }
  }
  return looks;
}

function isListed(look: Buffer) {
  const at = look.indexOf(IN_LIST);
  return at >= 0 && Boolean(look[at + 2] || look[at + 3]);
}

/** The text lies in pieces, which a list puts in order: some with one byte for a character, others with two. */
function paragraphsIn(document: Buffer, list: Buffer, looks: Map<number, Look>, moved: Moved[]) {
  let at = 0;
  while (list[at] === 1) at += 3 + list.readUInt16LE(at + 1);
  const pieces = list.subarray(at + 5, at + 5 + list.readUInt32LE(at + 1));
  const count = Math.floor((pieces.length - 4) / 12);
  // Behind the text come its footnotes and headers.
  const length = document.readUInt32LE(AT.length);
  const paragraphs: Paragraph[] = [];
  let open = '';
  for (let order = 0; order < count; order++) {
    const [from, to] = [pieces.readUInt32LE(4 * order), pieces.readUInt32LE(4 * order + 4)];
    const place = pieces.readUInt32LE(4 * (count + 1) + 8 * order + 2);
    const isNarrow = (place & 0x40000000) !== 0;
    const size = isNarrow ? 1 : 2;
    const start = isNarrow ? (place & 0x3fffffff) / 2 : place;
    const bytes = document.subarray(start, start + size * Math.max(0, Math.min(to, length) - from));
    const decoded = new TextDecoder(isNarrow ? 'windows-1252' : 'utf-16le').decode(bytes);
    const text = withMoved(decoded, start, size, moved);
    let done = 0;
    for (const { 0: mark, index } of text.matchAll(/\p{Cc}/gu)) {
      if (!ENDS.includes(mark)) continue;
      const look = looks.get(start + size * (index + 1));
      paragraphs.push({ text: open + text.slice(done, index) + (mark === CELL_END ? mark : ''), look });
      open = '';
      done = index + 1;
    }
    open += text.slice(done);
  }
  return [...paragraphs, { text: open }];
}

function written(paragraphs: Paragraph[]) {
  const lines: Written[] = [];
  let rows: string[][] = [];
  let cells = [''];
  for (const { text, look } of paragraphs) {
    const whole = plain(text);
    const line = whole.trim();
    if (look?.endsRow) {
      rows.push(cells.slice(0, -1));
      cells = [''];
    } else if (look?.isInTable) {
      cells.push(`${cells.pop()}\n${line}`);
      if (text.endsWith(CELL_END)) cells.push('');
    } else {
      if (rows.length) lines.push({ text: textOfTable(rows) });
      rows = [];
      if (line && look?.isCode) lines.push({ text: whole.trimEnd(), isCode: true });
      else if (line) lines.push({ text: look?.mark ? look.mark + line : asWritten(line) });
    }
  }
  return withoutContents(withPrograms([...lines, { text: textOfTable(rows) }]).trim());
}

/** Without the marks for pictures and notes. */
const plain = (text: string) =>
  text
    .split(FIELD)
    .map((part, order) => (order ? withoutCode(part) : part))
    .join('')
    .replace(/\p{Cc}/gu, (mark) => SIGNS[mark] ?? '');

/** A field begins with how it is made: "PAGEREF …". Some have no result to read. */
function withoutCode(field: string) {
  const result = field.indexOf(RESULT);
  const end = result < 0 ? field.indexOf(FIELD_END) : result;
  return end < 0 ? '' : field.slice(end + 1);
}
