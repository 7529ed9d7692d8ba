import { asWritten, lowered, raised } from './characters';
import { withoutContents } from './contents';
import { CODE_STYLE, TYPEWRITER, type Written, withPrograms } from './program';
import { headingMark, textOfTable } from './table';

const PART = /\\([a-z]{1,32})(-?\d{1,10})? ?|\\'([\da-f]{2})|\\([^a-z])|([{}])|[\r\n]+|([^\\{}\r\n]+)/gi;
/** Groups that hold something else than text. Those that begin with a star may be left out by any reader. */
const UNREAD =
  /^(?:fonttbl|colortbl|stylesheet|info|pict|object|header[lrf]?|footer[lrf]?|footnote|annotation|listtext|pntext|fldinst|nonshppict)$/;
const SIGNS: Record<string, string> = {
  tab: '\t',
  line: '\n',
  emdash: '—',
  endash: '–',
  lquote: '‘',
  rquote: '’',
  ldblquote: '“',
  rdblquote: '”',
  bullet: '•',
  '~': ' ',
  _: '-',
  '\\': '\\',
  '{': '{',
  '}': '}',
};
const CODE_PAGES: Record<string, string> = { 932: 'shift_jis', 936: 'gb18030', 949: 'euc-kr', 950: 'big5' };

/** In the lists of styles and fonts, each begins with its number and ends in its name. */
const NAMED = /\{\\([sf])(\d+)(?:\\[a-z]+-?\d* ?)*([^\\{};]+);\}/g;

type Group = { isUnread: boolean; substitutes: number; isTyped: boolean; height?: 'sup' | 'sub' };

/** The text of an RTF document, with its headings and tables. */
export function textOfRtf(rtf: string) {
  const named = [...rtf.matchAll(NAMED)];
  const forCode = (kind: string, pattern: RegExp) =>
    new Set(
      named.flatMap(([, of, order, name = '']) => (of === kind && pattern.test(name) ? Number(order) : [])),
    );
  const codeStyles = forCode('s', CODE_STYLE);
  const codeFonts = forCode('f', TYPEWRITER);
  const lines: Written[] = [];
  let rows: string[][] = [];
  let cells: string[] = [];
  let line = '';
  let mark = '';
  let isInTable = false;
  let isCode = false;
  /** How much of the line is set as on a typewriter. */
  let typed = 0;
  let group: Group = { isUnread: false, substitutes: 1, isTyped: false };
  const above: Group[] = [];
  /** Characters that stand for the last one where a reader doesn't know it. */
  let substitutes = 0;
  let codePage = 'windows-1252';
  let bytes: number[] = [];

  function add(text: string) {
    const before = bytes.length ? new TextDecoder(codePage).decode(new Uint8Array(bytes)) : '';
    bytes = [];
    if (group.isUnread) return;
    const words = before + text;
    line += group.height === 'sup' ? raised(words, line) : group.height === 'sub' ? lowered(words) : words;
    if (group.isTyped) typed += words.length;
  }
  function endLine() {
    if (isInTable) {
      line += '\n';
      return;
    }
    if (rows.length) lines.push({ text: textOfTable(rows) });
    rows = [];
    const words = line.trim();
    if (words && (isCode || typed === line.length)) lines.push({ text: line.trimEnd(), isCode: true });
    else if (words) lines.push({ text: mark ? mark + words : asWritten(words) });
    line = '';
    typed = 0;
  }
  const words: Record<string, (value: number) => void> = {
    ansicpg: (value) => {
      codePage = CODE_PAGES[value] ?? 'windows-1252';
    },
    uc: (value) => {
      group.substitutes = value;
    },
    u(value) {
      add(String.fromCharCode(value & 0xffff));
      substitutes = group.substitutes;
    },
    pard() {
      mark = '';
      isInTable = false;
      isCode = false;
    },
    plain() {
      group.isTyped = false;
      group.height = undefined;
    },
    super() {
      group.height = 'sup';
    },
    sub() {
      group.height = 'sub';
    },
    nosupersub() {
      group.height = undefined;
    },
    f(value) {
      group.isTyped = codeFonts.has(value);
    },
    // The first nine styles are those of headings.
    s: (value) => {
      if (value > 0 && value < 10) mark = headingMark(value);
      isCode = codeStyles.has(value);
    },
    ls: (value) => {
      if (value > 0) mark ||= '- ';
    },
    intbl: () => {
      isInTable = true;
    },
    par: endLine,
    sect: endLine,
    page: endLine,
    cell() {
      cells.push(line);
      line = '';
    },
    row() {
      rows.push(cells);
      cells = [];
    },
  };

  for (const [whole, word, value, hex, sign = '', brace, text] of rtf.matchAll(PART)) {
    if (hex && substitutes) substitutes--;
    else if (hex) bytes.push(Number.parseInt(hex, 16));
    else if (text) {
      add(text.slice(substitutes));
      substitutes = 0;
    } else if (/^[\r\n]/.test(whole)) continue;
    else {
      add(SIGNS[word ?? sign] ?? '');
      substitutes = 0;
    }
    if (brace === '{') {
      above.push(group);
      group = { ...group };
    }
    if (brace === '}') group = above.pop() ?? group;
    if (sign === '*' || UNREAD.test(word ?? '')) group.isUnread = true;
    if (word && !group.isUnread && Object.hasOwn(words, word)) words[word]?.(Number(value ?? 1));
  }
  add('');
  isInTable = false;
  endLine();
  return withoutContents(withPrograms(lines));
}
