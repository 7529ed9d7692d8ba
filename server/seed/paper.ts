import { createRequire } from 'node:module';
import { createCanvas, GlobalFonts, loadImage } from '@napi-rs/canvas';
import PdfDocument from 'pdfkit';

const fontFile = (weight: string) =>
  createRequire(import.meta.url).resolve(
    `@expo-google-fonts/noto-sans-sc/${weight}/NotoSansSC_${weight}.ttf`,
  );
const FONTS = { plain: fontFile('400Regular'), bold: fontFile('700Bold') };

/** Small pages stay readable on a phone. */
const EDGE = 42;
const BULLET_WIDTH = 14;

type Look = { font: keyof typeof FONTS; size: number; color: string; gap: number };
const LOOKS = {
  title: { font: 'bold', size: 19, color: '#1e2a5a', gap: 0 },
  heading: { font: 'bold', size: 13, color: '#1e2a5a', gap: 0.8 },
  item: { font: 'plain', size: 10.5, color: '#1f2937', gap: 0.3 },
  body: { font: 'plain', size: 10.5, color: '#1f2937', gap: 0.5 },
} satisfies Record<string, Look>;

/**
 * A text with headings and lists as a printed paper; a line of three dashes begins the next page. A book counts its
 * pages from 1 after the `first` ones.
 */
export async function printPaper(title: string, text: string, first = 0) {
  const paper = new PdfDocument({ size: 'A5', margin: EDGE, bufferPages: true, info: { Title: title } });
  paper.registerFont('plain', FONTS.plain).registerFont('bold', FONTS.bold);
  const print = ({ font, size, color, gap }: Look, words: string, bullet = '') => {
    const { y } = paper.moveDown(gap).font(font).fontSize(size).fillColor(color);
    if (bullet) paper.text(bullet, EDGE, y);
    paper.text(words, bullet ? EDGE + BULLET_WIDTH : EDGE, y, { lineGap: size * 0.4 });
  };

  print(LOOKS.title, title);
  for (const line of text.split('\n').filter(Boolean)) {
    if (line === '---') paper.addPage();
    else if (line.startsWith('# ')) print(LOOKS.title, line.slice(2));
    else if (line.startsWith('## ')) print(LOOKS.heading, line.slice(3));
    else if (line.startsWith('- ')) print(LOOKS.item, line.slice(2), '•');
    else print(LOOKS.body, line);
  }

  const { count } = paper.bufferedPageRange();
  for (let page = first; page < count; page++) {
    paper.switchToPage(page);
    // The number stands below the text's own edge.
    paper.page.margins.bottom = 0;
    paper.font('plain').fontSize(8).fillColor('#94a3b8');
    paper.text(`${page - first + 1} / ${count - first}`, EDGE, paper.page.height - 28, { align: 'center' });
  }
  paper.end();
  return Buffer.concat(await paper.toArray());
}

/** A drawing as a picture, twice as large as it says. */
export async function paintDrawing(svg: string) {
  GlobalFonts.registerFromPath(FONTS.plain, 'Noto Sans SC');
  GlobalFonts.registerFromPath(FONTS.bold, 'Noto Sans SC Bold');
  const drawing = await loadImage(Buffer.from(svg));
  const canvas = createCanvas(drawing.width * 2, drawing.height * 2);
  canvas.getContext('2d').drawImage(drawing, 0, 0, canvas.width, canvas.height);
  return canvas.encode('png');
}
