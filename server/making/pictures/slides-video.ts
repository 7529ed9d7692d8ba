import { setImmediate } from 'node:timers/promises';
import { createCanvas, type SKRSContext2D } from '@napi-rs/canvas';
import encoding from 'h264-mp4-encoder';
import type { Slide, SlidesDeck } from '@/lib/api/library';
import { stripHtml } from '@/lib/practice/question-text';
import { accentOf, slidesOf } from '@/lib/slides/deck';
import { getSlidesThemeTokens } from '@/lib/slides/looks';
import { sanitizeCustomHtml } from '@/lib/slides/markup';
import { fitted, heightOf, linesOf, typeOf, write } from './drawn-text';

const [WIDTH, HEIGHT] = [1280, 720];
const EDGE = 72;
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

/** Beside a point, and above it by the size of its type. */
const [INDENT, GAP] = [40, 0.5];

function drawSlide(context: SKRSContext2D, slide: Slide, theme: string) {
  const { slideBg, text, muted } = getSlidesThemeTokens(theme);
  const accent = accentOf(slide, theme);
  context.fillStyle = slideBg;
  context.fillRect(0, 0, WIDTH, HEIGHT);
  context.fillStyle = accent;
  context.fillRect(0, 0, 14, HEIGHT);

  const isCover = slide.layout === 'cover';
  const isQuote = slide.layout === 'quote';
  const { heading, columns } = partedWords(slide);
  const foot = slide.notes?.trim() ? HEIGHT - FOOT : HEIGHT;
  const room = foot - EDGE;
  const head = fitted(
    context,
    'bold',
    heading,
    { width: LINE, height: isQuote ? 0.8 * room : room / 4 },
    isCover ? 64 : isQuote ? 44 : 50,
  );
  const top = isCover ? (foot - head.height) / 2 : EDGE;
  context.fillStyle = isQuote ? text : accent;
  write(context, head.lines, head.size, EDGE, top);

  const isPoint = !isCover && !isQuote;
  const indent = isPoint ? INDENT : 0;
  const width = (WIDTH - EDGE) / columns.length - EDGE - indent;
  const begin = top + head.height;
  const [longest = []] = columns.toSorted((one, other) => other.join('').length - one.join('').length);
  const gaps = (longest.length + 1) * GAP;
  const space = { width, height: foot - begin, gaps };
  const { size } = fitted(context, 'plain', longest.join('\n'), space, isPoint ? 34 : 36);
  context.fillStyle = isPoint ? text : muted;
  for (const [place, column] of columns.entries()) {
    const x = EDGE + place * (width + indent + EDGE);
    let y = begin;
    for (const words of column) {
      y += GAP * size;
      if (isPoint) write(context, ['•'], size, x, y);
      const lines = linesOf(context, words, width);
      write(context, lines, size, x + indent, y);
      y += heightOf(lines, size);
    }
  }
}

function partedWords(slide: Slide) {
  const { layout, title = '', left = [], right = [] } = slide;
  if (layout === 'two-column') return { heading: title, columns: [left, right] };
  const [heading = '', ...others] = wordsOn(slide).filter((words) => words.trim());
  return { heading, columns: [others] };
}

function drawSubtitle(context: SKRSContext2D, lines: string[]) {
  if (!lines.length) return;
  context.fillStyle = '#334155';
  context.fillRect(0, HEIGHT - FOOT, WIDTH, FOOT);
  context.font = typeOf('plain', SUBTITLE);
  context.fillStyle = '#ffffff';
  context.textAlign = 'center';
  write(context, lines, SUBTITLE, WIDTH / 2, HEIGHT - FOOT + (FOOT - heightOf(lines, SUBTITLE)) / 2);
  context.textAlign = 'left';
}
