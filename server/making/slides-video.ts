import { setImmediate } from 'node:timers/promises';
import { createCanvas, type SKRSContext2D } from '@napi-rs/canvas';
import encoding from 'h264-mp4-encoder';
import type { Slide, SlidesDeck } from '@/lib/api/library';
import { stripHtml } from '@/lib/practice/question-text';
import { accentOf, slidesOf } from '@/lib/slides/deck';
import { getSlidesThemeTokens } from '@/lib/slides/looks';
import { sanitizeCustomHtml } from '@/lib/slides/markup';
import { linesOf, typeOf } from './drawn-text';

const [WIDTH, HEIGHT] = [1280, 720];
const EDGE = 96;
/** As long as a line gets. */
const LINE = WIDTH - 2 * EDGE;
/** Where the words spoken stand. */
const FOOT = 150;
const SUBTITLE = 34;
/** Of Chinese, in a second. */
const READ = 5;
const SHORTEST = 3;
/** With many more, it would take minutes to make. */
const ENOUGH_FRAMES = 600;
/** So many frames build on one that is whole. */
const WHOLE_EVERY = 20;

/** A deck as a video without a voice: each slide stays as long as its notes take to read, which stand below it. */
export async function makeSlidesVideo(deck: SlidesDeck): Promise<Uint8Array> {
  const canvas = createCanvas(WIDTH, HEIGHT);
  const context = canvas.getContext('2d');
  const scenes = slidesOf(deck).flatMap((slide) => scenesOf(context, slide));
  const whole = scenes.reduce((sum, { seconds }) => sum + seconds, 0);
  // One picture a second; each stays longer where they would become too many.
  const stay = Math.max(1, Math.round(whole / Math.max(ENOUGH_FRAMES, scenes.length)));

  const encoder = await encoding.createH264MP4Encoder();
  Object.assign(encoder, {
    width: WIDTH,
    height: HEIGHT,
    frameRate: 1,
    speed: 10,
    quantizationParameter: 24,
    groupOfPictures: WHOLE_EVERY,
  });
  encoder.initialize();
  try {
    for (const [place, { slide, subtitle, seconds }] of scenes.entries()) {
      if (slide !== scenes[place - 1]?.slide) drawSlide(context, slide, deck.theme);
      drawSubtitle(context, subtitle);
      const picture = context.getImageData(0, 0, WIDTH, HEIGHT).data;
      const frames = Math.max(1, Math.round(seconds / stay));
      for (let frame = 0; frame < frames; frame++) encoder.addFrameRgba(picture);
      // The memory of a picture only becomes free in between.
      await setImmediate();
    }
    encoder.finalize();
    return withWholeFrames(slowedDown(encoder.FS.readFile(encoder.outputFilename), stay));
  } finally {
    encoder.delete();
  }
}

/** The encoder lets no picture stay longer than a second; the two clocks at the end of its file can go slower. */
function slowedDown(video: Uint8Array, times: number) {
  const bytes = Buffer.from(video);
  for (const clock of ['mvhd', 'mdhd']) {
    const ticksInSecond = bytes.lastIndexOf(clock) + 16;
    bytes.writeUInt32BE(Math.round(bytes.readUInt32BE(ticksInSecond) / times), ticksInSecond);
  }
  return bytes;
}

/** The encoder doesn't tell which frames are whole, so players would begin at any when somebody jumps. */
function withWholeFrames(video: Buffer) {
  const startOf = (box: string) => video.lastIndexOf(box) - 4;
  const count = Math.ceil(video.readUInt32BE(startOf('stsz') + 16) / WHOLE_EVERY);
  const table = Buffer.alloc(16 + 4 * count);
  table.writeUInt32BE(table.length);
  table.write('stss', 4);
  table.writeUInt32BE(count, 12);
  for (let order = 0; order < count; order++) table.writeUInt32BE(order * WHOLE_EVERY + 1, 16 + 4 * order);
  const end = startOf('stbl') + video.readUInt32BE(startOf('stbl'));
  // The table lies in each of these, and they behind the frames.
  for (const box of ['moov', 'trak', 'mdia', 'minf', 'stbl'])
    video.writeUInt32BE(video.readUInt32BE(startOf(box)) + table.length, startOf(box));
  return Buffer.concat([video.subarray(0, end), table, video.subarray(end)]);
}

type Scene = { slide: Slide; subtitle: string[]; seconds: number };

/** Two lines of its notes at a time. */
function scenesOf(context: SKRSContext2D, slide: Slide): Scene[] {
  context.font = typeOf('plain', SUBTITLE);
  const lines = linesOf(context, slide.notes ?? '', LINE);
  if (!lines.length) return [{ slide, subtitle: [], seconds: timeFor(wordsOn(slide).join('')) }];
  return Array.from({ length: Math.ceil(lines.length / 2) }, (_, place) => {
    const subtitle = lines.slice(2 * place, 2 * place + 2);
    return { slide, subtitle, seconds: timeFor(subtitle.join('')) };
  });
}
const timeFor = (text: string) => Math.max(SHORTEST, [...text].length / READ);

const wordsOn = ({ layout, title, subtitle, bullets, left, right, quote, cite, html }: Slide) =>
  layout === 'custom'
    ? stripHtml(sanitizeCustomHtml(html)).split('\n')
    : [title, subtitle, bullets, left, right, quote, cite].flatMap((words) => words ?? []);

function drawSlide(context: SKRSContext2D, slide: Slide, theme: string) {
  const { slideBg, text, muted } = getSlidesThemeTokens(theme);
  const accent = accentOf(slide, theme);
  context.fillStyle = slideBg;
  context.fillRect(0, 0, WIDTH, HEIGHT);
  context.fillStyle = accent;
  context.fillRect(0, 0, 14, HEIGHT);

  const isCover = slide.layout === 'cover';
  const isQuote = slide.layout === 'quote';
  const isPoint = !isCover && !isQuote;
  const { heading, columns } = partedWords(slide);
  const head: Part = {
    words: heading,
    size: isCover ? 64 : isQuote ? 44 : 50,
    face: 'bold',
    color: isQuote ? text : accent,
  };
  const below = columns.map((column) =>
    column.map((words): Part => {
      return { words, size: isPoint ? 34 : 36, face: 'plain', color: isPoint ? text : muted, isPoint };
    }),
  );
  const width = (WIDTH - EDGE) / columns.length - EDGE;
  const heightAt = (scale: number) =>
    heightOf(context, [head], LINE, scale) +
    Math.max(...below.map((parts) => heightOf(context, parts, width, scale)));
  // What is too much for the frame is written smaller.
  let scale = 1;
  while (scale > 0.4 && heightAt(scale) > HEIGHT - FOOT - EDGE) scale -= 0.1;
  const top = isCover ? Math.max(EDGE, (HEIGHT - FOOT - heightAt(scale)) / 2) : EDGE;
  drawParts(context, [head], { x: EDGE, y: top, width: LINE }, scale);
  const y = top + heightOf(context, [head], LINE, scale);
  for (const [place, parts] of below.entries())
    drawParts(context, parts, { x: EDGE + place * (width + EDGE), y, width }, scale);
}

function partedWords(slide: Slide) {
  const { layout, title = '', left = [], right = [] } = slide;
  if (layout === 'two-column') return { heading: title, columns: [left, right] };
  const [heading = '', ...others] = wordsOn(slide).filter((words) => words.trim());
  return { heading, columns: [others] };
}

type Part = { words: string; size: number; face: 'plain' | 'bold'; color: string; isPoint?: boolean };
const GAP = 20;

function drawParts(
  context: SKRSContext2D,
  parts: Part[],
  { x, y, width }: { x: number; y: number; width: number },
  scale: number,
) {
  let next = y;
  context.textBaseline = 'top';
  for (const part of parts) {
    const { lines, step, indent } = laidOut(context, part, width, scale);
    context.fillStyle = part.color;
    if (part.isPoint && lines.length) context.fillText('•', x, next);
    for (const line of lines) {
      context.fillText(line, x + indent, next);
      next += step;
    }
    next += GAP * scale;
  }
}

function laidOut(context: SKRSContext2D, { words, size, face, isPoint }: Part, width: number, scale: number) {
  context.font = typeOf(face, size * scale);
  const indent = isPoint ? 40 * scale : 0;
  return { lines: linesOf(context, words, width - indent), step: size * scale * 1.4, indent };
}
const heightOf = (context: SKRSContext2D, parts: Part[], width: number, scale: number) =>
  parts.reduce((height, part) => {
    const { lines, step } = laidOut(context, part, width, scale);
    return height + lines.length * step + GAP * scale;
  }, 0);

function drawSubtitle(context: SKRSContext2D, lines: string[]) {
  if (!lines.length) return;
  context.fillStyle = '#334155';
  context.fillRect(0, HEIGHT - FOOT, WIDTH, FOOT);
  context.font = typeOf('plain', SUBTITLE);
  context.fillStyle = '#ffffff';
  context.textAlign = 'center';
  context.textBaseline = 'top';
  const height = lines.length * SUBTITLE * 1.4;
  for (const [place, line] of lines.entries())
    context.fillText(line, WIDTH / 2, HEIGHT - FOOT + (FOOT - height) / 2 + place * SUBTITLE * 1.4);
  context.textAlign = 'left';
}
