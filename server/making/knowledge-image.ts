import { createCanvas, type SKRSContext2D } from '@napi-rs/canvas';
import { firstCharacters } from '@/lib/text';
import { linesOf, typeOf } from './drawn-text';
import { PICTURE_LOOKS, PICTURE_SIZES } from './picture-looks';

type Wish = { prompt: string; ratio: keyof typeof PICTURE_SIZES; look: keyof typeof PICTURE_LOOKS };

const MOST_BOXES = 6;
const LONGEST = 200;

/** The first words head the picture; what follows stands in boxes, one leading to the next. */
export function drawKnowledgeImage({ prompt, ratio, look }: Wish): Uint8Array {
  const [width, height] = PICTURE_SIZES[ratio];
  const { page, ink, boxes } = PICTURE_LOOKS[look];
  const canvas = createCanvas(width, height);
  const context = canvas.getContext('2d');
  context.fillStyle = page;
  context.fillRect(0, 0, width, height);

  const [heading = '', ...steps] = firstCharacters(prompt, LONGEST)
    .split(/[，。、；：？！,.;:?!\n]+/)
    .flatMap((part) => part.trim() || []);
  const edge = width / 14;
  const inner = width - 2 * edge;
  const large = Math.round(width / 20);
  context.font = typeOf('bold', large);
  const title = linesOf(context, heading, inner);
  context.fillStyle = ink;
  let top = edge + large;
  if (!steps.length) top = (height - title.length * large * 1.5) / 2 + large;
  for (const line of title) {
    write(context, line, width / 2, top);
    top += large * 1.5;
  }

  const shown = steps.slice(0, MOST_BOXES);
  const room = (height - edge - top) / Math.max(1, shown.length);
  const gap = Math.min(room / 3, large);
  for (const [place, step] of shown.entries()) {
    const y = top + place * room;
    const box = room - gap;
    context.fillStyle = boxes[place % boxes.length] ?? ink;
    context.beginPath();
    context.roundRect(edge, y, inner, box, 18);
    context.fill();
    context.fillStyle = '#ffffff';
    const size = fittingSize(context, step, inner - edge, box * 0.8, Math.round(large * 0.8));
    const lines = linesOf(context, step, inner - edge);
    const first = y + box / 2 - ((lines.length - 1) * size * 1.4) / 2 + size * 0.35;
    for (const [row, line] of lines.entries()) write(context, line, width / 2, first + row * size * 1.4);
    if (place < shown.length - 1) drawArrow(context, width / 2, y + box, gap, ink);
  }
  return canvas.toBuffer('image/png');
}

function write(context: SKRSContext2D, line: string, middle: number, y: number) {
  context.textAlign = 'center';
  context.fillText(line, middle, y);
}

/** Sets the largest type in which a text has room, and answers its size. */
function fittingSize(context: SKRSContext2D, text: string, width: number, height: number, largest: number) {
  for (let size = largest; ; size -= 2) {
    context.font = typeOf('plain', size);
    if (size <= 14 || linesOf(context, text, width).length * size * 1.4 <= height) return size;
  }
}

function drawArrow(context: SKRSContext2D, x: number, y: number, length: number, color: string) {
  const half = length / 3;
  context.fillStyle = color;
  context.beginPath();
  context.moveTo(x - half, y + length * 0.2);
  context.lineTo(x + half, y + length * 0.2);
  context.lineTo(x, y + length * 0.8);
  context.fill();
}
