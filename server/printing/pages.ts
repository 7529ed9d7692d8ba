import PdfDocument from 'pdfkit';
import { linesOf } from './lines';
import { type Drawn, type Line, LOOKS, sizeOnPaper, staysWith } from './parts';
import { openPen } from './pen';

const [WIDTH, HEIGHT] = [595.28, 841.89];
const MARGIN = 50;
const FOOT = HEIGHT - MARGIN;
/** By the size of the letters: from one line to the next, and from the top of a line to what its letters stand on. */
const [STEP, STAND] = [1.45, 1.16];

/** A line or a picture, which nothing cuts; a new page may begin before it, unless it is `joined` to what is above. */
type Row = { height: number; gap: number; joined: boolean; draw: (y: number) => void };

/** On pages of A4. */
export async function writePages(parts: (Line | Drawn)[]) {
  // Remembering how each line is set would take 500 MB for a large bank.
  const document = new PdfDocument({ size: 'A4', margin: MARGIN, fontLayoutCache: false });
  const pen = openPen(document);

  function rowsOf(part: Line | Drawn, place: number): Row[] {
    const joined = staysWith(part, parts[place - 1]);
    if (part.kind === 'drawn') {
      const size = sizeOnPaper(part);
      return [{ ...size, gap: 5, joined, draw: (y) => document.image(part.bytes, MARGIN, y, size) }];
    }
    const { size, gap, color } = LOOKS[part.kind];
    const letters = { weight: '400Regular', size, color } as const;
    const words = linesOf(part.text, WIDTH - 2 * MARGIN, (piece) => pen.widthOf(piece, letters));
    const lines = part.kind === 'room' ? [''] : words;
    return lines.map((line, row) => ({
      height: size * STEP,
      gap: row ? 0 : gap * size * STEP,
      joined: row ? part.kind !== 'answer' && part.kind !== 'note' : joined,
      draw: (y) => pen.write(line, MARGIN, y + size * STAND, letters),
    }));
  }

  let y = MARGIN;
  const makeRoom = (height: number) => {
    if (y === MARGIN || y + height <= FOOT) return;
    document.addPage();
    y = MARGIN;
  };
  for (const rows of joinedRows(parts.flatMap(rowsOf))) {
    const height = rows.reduce((sum, row) => sum + row.gap + row.height, 0);
    // What no page has room for goes on over the next ones, from where enough of it fits.
    makeRoom(height > FOOT - MARGIN ? (FOOT - MARGIN) / 3 : height);
    for (const row of rows) {
      makeRoom(row.gap + row.height);
      if (y > MARGIN) y += row.gap;
      row.draw(y);
      y += row.height;
    }
  }
  return bytesOf(document);
}

function joinedRows(rows: Row[]) {
  const joined: Row[][] = [];
  for (const row of rows) {
    if (row.joined) joined.at(-1)?.push(row);
    else joined.push([row]);
  }
  return joined;
}

export async function bytesOf(document: PDFKit.PDFDocument) {
  document.end();
  const chunks: Buffer[] = [];
  for await (const chunk of document) chunks.push(chunk as Buffer);
  return Buffer.concat(chunks);
}
