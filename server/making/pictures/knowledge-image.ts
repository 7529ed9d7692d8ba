/*
 * Paints what the learner's texts say of a prompt as a PNG with a title, cards in columns and a
 * line of sources. pictureOf chooses the words and asks back, through a callback, whether they fit
 * in the smallest type, so that choice and drawing rest on the same layout code. The chosen
 * picture is then tried in each size and number of columns, and the layout of greatest worth is
 * drawn. One canvas context is shared throughout, and its font decides how wide a text measures,
 * so the font has to be set before lines are broken.
 */
import { createCanvas, type SKRSContext2D } from '@napi-rs/canvas';
import { sum } from '@/lib/sum';
import type { Known } from '../answers/known';
import { lengthOf } from '../study/sentences';
import { fitted, heightOf, linesOf, typeOf, write } from './drawn-text';
import { type Picture, pictureOf, type Told } from './knowledge-points';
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

  const edge = Math.round(Math.min(width, height) / 20);
  const page = { x: edge, y: edge, width: width - 2 * edge, height: height - 2 * edge };
  // The title's height differs from picture to picture, so the room is worked out for each. At
  // 1280 by 720 the edge is 36 and the page 648 high; a title of one line at 64 pixels takes 92.8,
  // which leaves 648 - 142.8 - 44 = 461.2 for the cards.
  const roomFor = ({ title }: Picture): Box => {
    const above = titleIn(context, title, page).height + ABOVE;
    return { ...page, y: page.y + above, height: page.height - above - BELOW };
  };
  const waysIn = (one: Picture, size: number) => layoutsOf(context, one.cards, roomFor(one), size);
  // Only the smallest size is tried here: what has no layout in that counts as too much, and
  // pictureOf shortens it.
  const picture = pictureOf(prompt, known, (one) => waysIn(one, Math.min(...SIZES)).length > 0);
  const ways = SIZES.flatMap((size) => waysIn(picture, size));
  // Even a picture cut down to one card may have no layout; then only the title and the sources
  // are drawn.
  const [layout] = ways.sort((one, other) => other.worth - one.worth);
  drawHead(context, picture, page, colors);
  drawSources(context, picture, page, colors);
  if (layout) drawColumns(context, layout, roomFor(picture), colors);
  return canvas.toBuffer('image/png');
}

function drawPage(context: SKRSContext2D, width: number, height: number, { page, accents }: PictureLook) {
  const light = context.createLinearGradient(0, 0, width, height);
  // The index is the offset of the color, and a canvas takes offsets from 0 to 1 only, so a look
  // can give two page colors at most.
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
  // Without this, all that is drawn later would be as faint as the rings.
  context.globalAlpha = 1;
}

/**
 * Both the room for the cards and the drawn title come from this one call, so the cards start
 * below the title however far its type had to shrink.
 */
const titleIn = (context: SKRSContext2D, title: string, { width, height }: Box) =>
  fitted(context, 'bold', title, { width: width * 0.9, height: height * 0.2 }, 64);

function drawHead(context: SKRSContext2D, { title }: Picture, page: Box, { ink, accents }: PictureLook) {
  const { size, lines, height } = titleIn(context, title, page);
  context.fillStyle = ink;
  write(context, lines, size, page.x, page.y);
  context.fillStyle = accents[0] ?? ink;
  context.beginPath();
  context.roundRect(page.x, page.y + height + 10, 96, 8, 4);
  context.fill();
}

function drawSources(context: SKRSContext2D, { sources, isBrief }: Picture, page: Box, look: PictureLook) {
  context.fillStyle = look.soft;
  context.font = typeOf('plain', 20);
  const from = `${isBrief ? '要点' : ''}摘自你的资料：${sources.map((one) => `《${one}》`).join('')}`;
  // There is room for one line only, so a long list of sources ends where that line breaks.
  const [line = ''] = linesOf(context, from, page.width);
  context.fillText(line, page.x, page.y + page.height - 10);
}

/** A line of a card in its type, with the mark before it, and the place of its card among the others. */
type Piece = Told & {
  mark: string;
  size: number;
  left: number;
  lines: string[];
  height: number;
  place: number;
};
type Layout = { columns: Piece[][][]; size: number; width: number; worth: number };

/** Of type in pixels. */
const SIZES = Array.from({ length: 14 }, (_, place) => 20 + 2 * place);
const COLUMNS = [1, 2, 3, 4];
/** Between the title, what is said and where that is from. */
const [ABOVE, BELOW] = [50, 44];
/** In sizes of the type. */
const [NARROWEST, WIDEST] = [12, 44];
/**
 * EDGE is the margin inside a card, MARK the room for a number or bullet, INDENT the step for each
 * deeper level, GAP the space between cards and between columns, APART the space below each text,
 * and HEADING enlarges a card's top heading.
 */
const [EDGE, MARK, INDENT, GAP, APART, HEADING] = [0.9, 1.5, 0.8, 0.6, 0.3, 1.15];
/** What is left of a layout's worth for each card that goes on in the next column. */
const CUT = 0.8;

/** The ways in which all that is said has room. Large type and columns as full as each other are worth most. */
function layoutsOf(context: SKRSContext2D, cards: Told[][], room: Box, size: number): Layout[] {
  // A cheap estimate that spares measuring what can't fit: each unit of length is taken as a
  // square of the type's size, and short texts count as 12, since they take up a line anyway.
  const length = sum(cards.flat().map(({ text }) => Math.max(NARROWEST, lengthOf(text))));
  if (length * size ** 2 > room.width * room.height) return [];
  return COLUMNS.flatMap((count) => {
    const width = (room.width - (count - 1) * GAP * size) / count;
    // In a room 1208 wide, type of 20 rules out one column (1208 is over 880) but allows four of
    // 293; type of 30 allows one column and rules out four, where 288.5 is under 360.
    if (width < NARROWEST * size || width > WIDEST * size) return [];
    const set = setIn(context, cards, width, size);
    return [true, false].flatMap((isWhole) => {
      const columns = columnsOf(set, count, size, isWhole);
      const heights = columns.map((column) => heightIn(column, size));
      const [least, most] = [Math.min(...heights), Math.max(...heights)];
      // At size 30, columns of 100 and 400 are worth 30 * 0.5 = 15, less than even columns at size
      // 20. Even columns at size 30 with one card cut are worth 24.
      const worth = size * Math.sqrt(least / most) * CUT ** (columns.flat().length - cards.length);
      // An empty column has a height below zero, by the one gap that heightIn takes off, so a
      // layout that leaves a column unused is dropped here.
      return least < 0 || most > room.height ? [] : { columns, size, width, worth };
    });
  });
}

function setIn(context: SKRSContext2D, cards: Told[][], width: number, size: number): Piece[][] {
  // A single card gets no number, nor does a card of several lines without a heading; its lines
  // get bullets if there are three or more.
  const numbered = cards.filter(([first, second]) => cards.length > 1 && (first?.isHeading || !second));
  return cards.map((card, place) =>
    card.map((told, at) => {
      const own = told.isHeading && !told.level ? HEADING * size : size;
      // Levels 0 and 1 start equally far in, so a text stands right under its heading: 2.4 sizes,
      // or 48 pixels at size 20. Level 2 starts at 64.
      const left = (EDGE + MARK + Math.max(0, told.level - 1) * INDENT) * size;
      context.font = typeOf(told.isHeading ? 'bold' : 'plain', own);
      const lines = linesOf(context, told.text, width - left - 1.5 * EDGE * size);
      const number = at ? 0 : numbered.indexOf(card) + 1;
      const mark = number ? `${number}` : told.isHeading || card.length < 3 ? '' : '•';
      return { ...told, mark, size: own, left, lines, height: heightOf(lines, own) + APART * size, place };
    }),
  );
}

const textIn = (card: Piece[]) => sum(card.map(({ height }) => height));
const heightIn = (column: Piece[][], size: number) =>
  sum(column.map((card) => textIn(card) + (2 * EDGE + GAP) * size)) - GAP * size;

/** Cards in columns as high as each other; where these needn't stay whole, what is higher than a column goes on in the next. */
function columnsOf(cards: Piece[][], count: number, size: number, areWhole: boolean) {
  const columns = COLUMNS.slice(0, count).map((): Piece[][] => []);
  // Each card or line goes where its middle falls. With cards of 300 and 100 and a gap of 12, a
  // column's share is (400 - 12) / 2 = 194; the middles at 150 and 350 fall into the first and
  // second column.
  const each = heightIn(cards, size) / count;
  let [above, column] = [0, 0];
  for (const card of cards) {
    const whole = heightIn([card], size) + GAP * size;
    let top = above;
    for (const [at, piece] of card.entries()) {
      // A heading is weighed together with the line below it, so that it moves on sooner and is
      // less often left alone at the foot of a column.
      const own = piece.height + (piece.isHeading ? (card[at + 1]?.height ?? 0) : 0);
      const middle = areWhole || whole <= each ? above + whole / 2 : top + own / 2;
      // The column never goes back, which keeps the reading order, and never passes the last one.
      column = Math.min(count - 1, Math.max(column, Math.floor(middle / each)));
      top += piece.height;
      // A line joins the card above it only if both come from the same source card; otherwise it
      // opens a new one, which repeats the card's heading if the card was cut.
      const last = columns[column]?.at(-1);
      if (last?.[0]?.place === piece.place) last.push(piece);
      else columns[column]?.push([...(at ? card.slice(0, 1).filter((one) => one.isHeading) : []), piece]);
    }
    above += whole;
  }
  return columns;
}

/** The cards share what is left of the fullest column. */
function drawColumns(context: SKRSContext2D, { columns, size, width }: Layout, room: Box, look: PictureLook) {
  // Every card grows by the same amount, so the tightest column sets it: in a room of 460, three
  // cards 400 high leave 20 each and two cards 300 high leave 80, so all grow by 20.
  const free = Math.min(...columns.map((cards) => (room.height - heightIn(cards, size)) / cards.length));
  for (const [place, cards] of columns.entries()) {
    let top = room.y;
    for (const card of cards) {
      const height = textIn(card) + 2 * EDGE * size + free;
      drawCard(
        context,
        card,
        { x: room.x + place * (width + GAP * size), y: top, width, height },
        size,
        look,
      );
      top += height + GAP * size;
    }
  }
}

function drawCard(context: SKRSContext2D, card: Piece[], box: Box, type: number, look: PictureLook) {
  context.fillStyle = look.card;
  context.strokeStyle = look.edge;
  context.lineWidth = 2;
  context.beginPath();
  context.roundRect(box.x, box.y, box.width, box.height, type / 2);
  context.fill();
  context.stroke();
  // Centers the text in the card; the space below the last line is added back, or the text would
  // sit too high.
  let top = box.y + (box.height - textIn(card) + APART * type) / 2;
  for (const { mark, isHeading, size, left, lines, height, place } of card) {
    context.font = typeOf('bold', type);
    // The color goes by the card's place in the picture, so a card that goes on in the next column
    // keeps it.
    context.fillStyle = look.accents[place % look.accents.length] ?? look.ink;
    // The mark is set in the card's type but spaced by the line's own size, which puts it level
    // with the first line of a larger heading.
    write(context, [mark], size, box.x + left - MARK * type, top);
    context.font = typeOf(isHeading ? 'bold' : 'plain', size);
    context.fillStyle = isHeading ? look.ink : look.soft;
    write(context, lines, size, box.x + left, top);
    top += height;
  }
}
