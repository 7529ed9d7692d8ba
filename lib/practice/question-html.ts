import { Parser } from 'htmlparser2';
import { webAddress } from '@/lib/web-address';

export type Emphasis = 'bold' | 'italic' | 'underline' | 'struck' | 'code' | 'sub' | 'sup';
type Marks = { emphasis: Emphasis[]; link?: string };
export type Run = Marks & { text: string };
export type Box = {
  kind: 'box';
  tag: string;
  /** The text that the questions after it are about. */
  material: boolean;
  /** Stands before an item of a list: a dot or its number. */
  bullet?: string;
  blocks: Block[];
};
export type Picture = { uri: string; alt: string; width?: number; height?: number };
/** Text with the pictures that stand in it, such as formulas. */
export type Line = { kind: 'line'; runs: (Run | Picture)[] };
export type Block = Box | Line | { kind: 'break' };

const words = (text: string) => new Set(text.split(' '));
const BOXES = words(
  'p div ul ol li table tr td th pre blockquote h1 h2 h3 h4 h5 h6 hr section article figure figcaption dl dt dd',
);
const DRAWN_EMPTY = words('td th hr');
const SILENT = words('script style template iframe object svg title textarea select');
const EMPHASES: Record<string, Emphasis> = {
  b: 'bold',
  strong: 'bold',
  th: 'bold',
  h1: 'bold',
  h2: 'bold',
  h3: 'bold',
  h4: 'bold',
  h5: 'bold',
  h6: 'bold',
  i: 'italic',
  em: 'italic',
  u: 'underline',
  s: 'struck',
  del: 'struck',
  code: 'code',
  pre: 'code',
  sub: 'sub',
  sup: 'sup',
};

/** Where the next text or block goes, and how it looks. */
type Place = { tag?: string; blocks: Block[]; marks: Marks; silent?: boolean; verbatim?: boolean };

/** A question's HTML as what is drawn of it: text in a few looks, boxes, and pictures and links of the web. */
export function readQuestionHtml(html: string): Block[] {
  const page: Place = { blocks: [], marks: { emphasis: [] } };
  const open = [page];
  const here = () => open.at(-1) ?? page;
  // The parser gives a text in pieces, up to one for each character.
  let text = '';
  const writeText = () => {
    write(here(), text);
    text = '';
  };
  const parser = new Parser({
    onopentag(tag, attributes) {
      writeText();
      open.push(enter(here(), tag, attributes));
    },
    ontext(piece) {
      text += piece;
    },
    onclosetag() {
      writeText();
      const { blocks } = open.pop() ?? page;
      if (blocks !== here().blocks) close(blocks, here().blocks);
    },
  });
  parser.end(html);
  writeText();
  dropLastBreak(page.blocks);
  return page.blocks;
}

function enter(outer: Place, tag: string, attributes: Record<string, string>): Place {
  if (outer.silent || SILENT.has(tag)) return { ...outer, silent: true };
  if (tag === 'br') outer.blocks.push({ kind: 'break' });
  if (tag === 'img') addRun(outer.blocks, pictureOf(attributes));
  const verbatim = outer.verbatim || tag === 'pre';
  const marks = marksOf(outer.marks, tag, attributes);
  if (!BOXES.has(tag)) return { ...outer, marks, verbatim };
  const material = words(attributes.class ?? '').has('qb-material');
  const bullet = tag === 'li' ? (outer.tag === 'ol' ? `${outer.blocks.length + 1}.` : '•') : undefined;
  const blocks: Block[] = [];
  outer.blocks.push({ kind: 'box', tag, material, bullet, blocks });
  return { tag, blocks, marks, verbatim };
}

function marksOf(outer: Marks, tag: string, { href }: Record<string, string>): Marks {
  const added = EMPHASES[tag];
  const link = tag === 'a' ? webAddress(href) : null;
  if (!added && !link) return outer;
  return { emphasis: added ? [...outer.emphasis, added] : outer.emphasis, link: link ?? outer.link };
}

function pictureOf({ src = '', alt = '', width, height }: Record<string, string>): Picture | null {
  const uri = webAddress(src) ?? (src.startsWith('data:image/') ? src : null);
  return uri ? { uri, alt, width: points(width), height: points(height) } : null;
}

/** A size counts as a bare number or in pixels, not as a share of a page that isn't there. */
const points = (size = '') =>
  /^\d+(\.\d+)?\s*(px)?$/.test(size.trim()) ? Number.parseFloat(size) : undefined;

function addRun(blocks: Block[], run: Run | Picture | null) {
  if (!run) return;
  const last = blocks.at(-1);
  if (last?.kind === 'line') last.runs.push(run);
  else blocks.push({ kind: 'line', runs: [run] });
}

function write({ blocks, marks, silent, verbatim }: Place, raw: string) {
  if (silent) return;
  const last = blocks.at(-1);
  const before = last?.kind === 'line' ? last.runs.at(-1) : undefined;
  const written = before && 'text' in before ? before : undefined;
  // Code that came in as plain text has its lines parted by breaks, and its indentation right after them.
  const [indentation = ''] = (last?.kind === 'break' && /^[ \t]{2,}|^\t/.exec(raw)) || [];
  let text = verbatim ? raw.replaceAll('\r\n', '\n') : raw.replace(/[ \t\r\n\f]+/g, ' ');
  if (verbatim) text = before ? text : text.replace(/^\n/, '');
  else if (!before || written?.text.endsWith(' ')) text = text.replace(/^ /, '');
  if (!verbatim && text) text = indentation.replaceAll('\t', '    ') + text;
  if (!text) return;
  if (written?.emphasis === marks.emphasis && written.link === marks.link) written.text += text;
  else addRun(blocks, { ...marks, text });
}

function close(blocks: Block[], outer: Block[]) {
  dropLastBreak(blocks);
  const box = outer.at(-1);
  if (!blocks.length && box?.kind === 'box' && !DRAWN_EMPTY.has(box.tag)) outer.pop();
}

/** A line end with nothing after it takes no room, unless it is all there is. */
function dropLastBreak(blocks: Block[]) {
  if (blocks.length > 1 && blocks.at(-1)?.kind === 'break') blocks.pop();
}
