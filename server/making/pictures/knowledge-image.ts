import { createCanvas, type SKRSContext2D } from '@napi-rs/canvas';
import type { Known } from '../answers/known';
import { fitted, linesOf, typeOf, write } from './drawn-text';
import { type Picture, type Point, pictureOf } from './knowledge-points';
import { PICTURE_LOOKS, PICTURE_SIZES, type PictureLook } from './picture-looks';

type Wish = {
  prompt: string;
  ratio: keyof typeof PICTURE_SIZES;
  look: keyof typeof PICTURE_LOOKS;
  known: Known[];
};
type Box = { x: number; y: number; width: number; height: number };

/** A picture of what was asked for: its title, and a numbered card for each point. */
export function drawKnowledgeImage({ prompt, ratio, look, known }: Wish): Uint8Array {
  const [width, height] = PICTURE_SIZES[ratio];
  const colors = PICTURE_LOOKS[look];
  const canvas = createCanvas(width, height);
  const context = canvas.getContext('2d');
  context.textBaseline = 'middle';
  drawPage(context, width, height, colors);

  const picture = pictureOf(prompt, known);
  const edge = Math.round(Math.min(width, height) / 15);
  const inner = width - 2 * edge;
  const top = drawHead(context, picture, { x: edge, y: edge, width: inner, height: height * 0.22 }, colors);
  const foot = drawSources(context, picture, { x: edge, y: height - edge, width: inner, height: 0 }, colors);
  const room = { x: edge, y: top, width: inner, height: foot - top };
  for (const [place, box] of boxesIn(room, picture.points.length).entries()) {
    const point = picture.points[place];
    if (point) drawPoint(context, point, place, box, colors);
  }
  return canvas.toBuffer('image/png');
}

function drawPage(context: SKRSContext2D, width: number, height: number, { page, accents }: PictureLook) {
  const light = context.createLinearGradient(0, 0, width, height);
  for (const [place, color] of page.entries()) light.addColorStop(place, color);
  context.fillStyle = light;
  context.fillRect(0, 0, width, height);
  context.globalAlpha = 0.12;
  context.lineWidth = 18;
  for (const [place, color] of accents.entries()) {
    context.strokeStyle = color;
    context.beginPath();
    context.arc(width, 0, 60 + place * 46, 0, 2 * Math.PI);
    context.stroke();
  }
  context.globalAlpha = 1;
}

/** Answers where it ends. */
function drawHead(context: SKRSContext2D, { title }: Picture, box: Box, { ink, accents }: PictureLook) {
  const { size, lines, height } = fitted(context, 'bold', title, { ...box, width: box.width * 0.9 }, 64);
  context.fillStyle = ink;
  write(context, lines, size, box.x, box.y);
  const end = box.y + height + 10;
  context.fillStyle = accents[0] ?? ink;
  context.beginPath();
  context.roundRect(box.x, end, 96, 8, 4);
  context.fill();
  return end + 40;
}

/** Answers where it begins. */
function drawSources(context: SKRSContext2D, { sources }: Picture, { x, y, width }: Box, look: PictureLook) {
  if (!sources.length) return y;
  context.fillStyle = look.soft;
  context.font = typeOf('plain', 20);
  const [line = ''] = linesOf(context, `摘自你的资料：${sources.map((one) => `《${one}》`).join('')}`, width);
  context.fillText(line, x, y - 10);
  return y - 44;
}

const GAP = 24;
/** Its width by its height. */
const CARD_SHAPE = 1.6;

/** In as many columns as make the boxes most like a card; the last ones take what is left of their row. */
function boxesIn({ x, y, width, height }: Box, count: number): Box[] {
  const sizeIn = (columns: number, room: number, gaps = columns - 1) => (room - gaps * GAP) / columns;
  const farFromCard = (columns: number) => {
    const shape = sizeIn(columns, width) / sizeIn(Math.ceil(count / columns), height);
    return Math.abs(Math.log(shape / CARD_SHAPE));
  };
  const [columns = 1] = [1, 2, 3].sort((one, other) => farFromCard(one) - farFromCard(other));
  const rows = Math.ceil(count / columns);
  const down = sizeIn(rows, height);
  return Array.from({ length: count }, (_, place) => {
    const row = Math.floor(place / columns);
    const across = sizeIn(row === rows - 1 ? count - row * columns : columns, width);
    return {
      x: x + (place % columns) * (across + GAP),
      y: y + row * (down + GAP),
      width: across,
      height: down,
    };
  });
}

const BADGE = 44;
const PADDING = 28;

function drawPoint(
  context: SKRSContext2D,
  { heading, words }: Point,
  place: number,
  { x, y, width, height }: Box,
  { card, edge, ink, soft, accents, onAccent }: PictureLook,
) {
  const accent = accents[place % accents.length] ?? ink;
  context.fillStyle = card;
  context.strokeStyle = edge;
  context.lineWidth = 2;
  context.beginPath();
  context.roundRect(x, y, width, height, 24);
  context.fill();
  context.stroke();

  const left = x + PADDING;
  const inner = width - 2 * PADDING;
  let top = y + PADDING;
  context.fillStyle = accent;
  context.beginPath();
  context.arc(left + BADGE / 2, top + BADGE / 2, BADGE / 2, 0, 2 * Math.PI);
  context.fill();
  context.fillStyle = onAccent;
  context.font = typeOf('bold', 24);
  context.textAlign = 'center';
  context.fillText(String(place + 1), left + BADGE / 2, top + BADGE / 2);
  context.textAlign = 'left';

  const end = y + height - PADDING;
  if (heading) {
    const beside = left + BADGE + 16;
    const room = { x: beside, y: top, width: inner - BADGE - 16, height: (end - top) * 0.45 };
    const { size, lines, height } = fitted(context, 'bold', heading, room, 38);
    context.fillStyle = ink;
    write(context, lines, size, beside, lines.length > 1 ? top : top + (BADGE - height) / 2);
    top += Math.max(BADGE, height) + 14;
  } else top += BADGE + 14;

  const room = { x: left, y: top, width: inner, height: end - top };
  const { size, lines } = fitted(context, 'plain', words, room, 34);
  context.fillStyle = heading ? soft : ink;
  write(context, lines, size, left, top);
}
