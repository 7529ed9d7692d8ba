import { readFileSync } from 'node:fs';
import { unzipSync } from 'fflate';
import { Parser } from 'htmlparser2';
import { countsOf } from '@/lib/counts';
import { plainLetters } from './characters';
import { decoded } from './decoded';
import { type Figure, LONGEST_BEFORE } from './figure';
import { writeWords } from './office';
import { DRAWABLE, drawPicture } from './picture';
import { unpackedPictures } from './sheet-pictures';
import { foldersIn } from './unpacked';
import { type Parts, readXml, targetsOf } from './workbook-xml';

/** `part`: which of a packed file it is, or itself as text. */
type Found = Omit<Figure, 'bytes'> & { part: string };

/** A document that shows one more often is decorated with it. */
const MOST_TIMES = 3;
export const MOST_FIGURES = 300;
/** In points of the page, and of the picture where nothing tells how large it is shown. */
const [SMALL, SMALL_PICTURE] = [30, 40];
const POINT = 12_700;
/** As wide as a phone shows them sharp. */
const WIDEST = 1000;

/** The pictures within a document of text, in their order; none of what nobody can draw. */
export async function figuresIn(file: string): Promise<Figure[]> {
  const bytes = readFileSync(file);
  const isPacked = bytes.toString('latin1', 0, 2) === 'PK';
  const found = isPacked ? inPacked(bytes) : inText(decoded(bytes));
  const pictures = isPacked ? unpackedPictures(bytes, [{ pictures: found }]) : undefined;
  const times = countsOf(found.map(({ part }) => part));
  const figures: Figure[] = [];
  for (const { part, ...figure } of found) {
    if ((times.get(part) ?? 0) > MOST_TIMES || figures.length === MOST_FIGURES) continue;
    const picture = pictures ? pictures.get(part)?.bytes : part;
    const drawn = picture && (await drawPicture(picture, WIDEST).catch(() => undefined));
    if (drawn)
      figures.push({
        isSmall: drawn.height < SMALL_PICTURE,
        ...figure,
        bytes: await drawn.encode('jpeg', 85),
      });
  }
  return figures;
}

function inPacked(bytes: Buffer) {
  const folders = foldersIn(bytes);
  const folder = ['word', 'ppt'].find((name) => folders.has(name));
  let hasPictures = false;
  const parts = unzipSync(bytes, {
    filter({ name }) {
      hasPictures ||= DRAWABLE.test(name.toLowerCase());
      return name.startsWith(`${folder}/`) && /\.(?:xml|rels)$/.test(name);
    },
  });
  if (!folder || !hasPictures) return [];
  if (folder === 'word') writeWords(parts);
  const texts = folder === 'word' ? ['word/document.xml'] : slidesIn(parts);
  return texts.flatMap((part) => placedIn(parts, part));
}

/** In the order in which they are shown. */
function slidesIn(parts: Parts) {
  const targets = targetsOf(parts, 'ppt/presentation.xml');
  const slides: string[] = [];
  readXml(parts['ppt/presentation.xml'], {
    open: (name, { id = '' }) => name === 'sldId' && slides.push(targets.get(id) ?? ''),
  });
  return slides;
}

/** The pictures among the words of a part. */
function placedIn(parts: Parts, text: string): Found[] {
  const targets = targetsOf(parts, text);
  const found: Found[] = [];
  let before = '';
  let height: number | undefined;
  /** Repeats what stands before it for older programs. */
  let repeated = 0;
  readXml(parts[text], {
    open(name, { embed, id = '', cy }) {
      if (name === 'Fallback') repeated++;
      if (name === 'extent') height = Number(cy) / POINT;
      const part = targets.get((name === 'blip' && embed) || (name === 'imagedata' && id) || '');
      if (!part || repeated) return;
      found.push({ part, before, ...(height && { isSmall: height < SMALL }) });
      height = undefined;
    },
    close(name, words) {
      if (name === 'Fallback') repeated--;
      if (name === 't' && !repeated) before = (before + plainLetters(words)).slice(-LONGEST_BEFORE);
    },
  });
  // On a slide, the picture may have been there first.
  return text.startsWith('ppt/') ? found.map((one) => ({ ...one, before: one.before || before })) : found;
}

const IN_MARKDOWN = /!\[[^\]\n]*\]\((data:image\/[^)\s]+)[^)\n]*\)/g;
/** "![][image1]", with its picture below the text */
const [NAMED, NAMES] = [
  /!\[[^\]\n]*\]\[([^\]\n]+)\]/g,
  /^\[([^\]\n]+)\]:[^\S\n]*<?(data:image\/[^>\s]+)>?.*$/gm,
];
export const withoutPictures = (markdown: string) => markdown.replace(IN_MARKDOWN, '').replace(NAMES, '');
/** Those that are written into a web page or into Markdown. */
function inText(text: string) {
  const found: Found[] = [];
  let before = '';
  const parser = new Parser({
    ontext(words) {
      before = (before + plainLetters(words)).slice(-LONGEST_BEFORE);
    },
    onopentag(name, { src = '' }) {
      if (name === 'img' && src.startsWith('data:image/')) found.push({ part: src, before });
    },
  });
  if (!text.includes('data:image/')) return found;
  const named = new Map(Array.from(text.matchAll(NAMES), ([, name = '', picture = '']) => [name, picture]));
  parser.end(
    text
      .replace(NAMES, '')
      .replace(IN_MARKDOWN, '<img src="$1">')
      .replace(NAMED, (_, name) => `<img src="${named.get(name)}">`),
  );
  return found;
}
