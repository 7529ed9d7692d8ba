import type { Slide } from '@/lib/api/library';
import { getSlidesThemeTokens } from '@/lib/slides/looks';
import { htmlOf } from '../banks/html';
import { inTurns } from './courses/neighbours';

type Draft = Omit<Slide, 'id'>;
type Colors = ReturnType<typeof getSlidesThemeTokens>;

/** As many lines as a slide has room for on a phone. */
const MOST_LINES = 4;
/** What is longer has no room side by side, nor in large type. */
const LONGEST_CARD = 30;
const SMALL = 'font-size:clamp(10px,2.9vw,15px);line-height:1.45;margin:0';
const LARGE = 'font-size:clamp(15px,4.6vw,24px);line-height:1.35;margin:0';
const MEDIUM = 'font-size:clamp(12px,3.5vw,18px);line-height:1.4;margin:0';
const typeFor = (text: string) => (text.length > LONGEST_CARD ? MEDIUM : LARGE);

/** A slide with a layout of its own. Its looks stand in its markup, so that they go wherever it is shown. */
export function freeSlide(slide: Draft, place: number, theme: string): Draft {
  const { title, quote, notes } = slide;
  return {
    layout: 'custom',
    title: title ?? quote,
    html: markupOf(slide, place, getSlidesThemeTokens(theme)),
    notes,
  };
}

/** Neighbours share a line where there are too many. */
function linesOn({ bullets, left, right }: Draft) {
  const lines = [bullets, left, right].flatMap((list) => list ?? []);
  return inTurns(lines, Math.ceil(lines.length / MOST_LINES)).map((some) => some.join('；'));
}

function markupOf(slide: Draft, place: number, colors: Colors) {
  const { layout, title = '', subtitle = '', quote = '', cite = '' } = slide;
  const { accent, muted, text, slideBg } = colors;
  if (layout === 'cover')
    return page(
      `background:linear-gradient(135deg,${accent},${text});color:${slideBg}`,
      `<h1 style="${LARGE}">${htmlOf(title)}</h1>` +
        `<div style="width:48px;height:4px;margin:4% 0;background:${slideBg}"></div>` +
        `<p style="${SMALL}">${htmlOf(subtitle)}</p>`,
    );
  if (layout === 'quote')
    return page(
      `color:${text}`,
      `<div style="font-size:clamp(32px,10vw,56px);line-height:0.8;color:${accent}">“</div>` +
        `<p style="${typeFor(quote)}">${htmlOf(quote)}</p>` +
        `<p style="${SMALL};margin-top:3%;color:${muted}">${htmlOf(cite)}</p>`,
    );
  const lines = linesOn(slide);
  const heading = `<h2 style="${typeFor(title)};margin-bottom:3%;color:${accent}">${htmlOf(title)}</h2>`;
  const areCards = place % 2 > 0 && lines.every(({ length }) => length <= LONGEST_CARD);
  return page(`color:${text}`, heading + (areCards ? cards : timeline)(lines, colors));
}

const page = (style: string, inner: string) =>
  '<div style="height:100%;box-sizing:border-box;padding:4% 6%;display:flex;flex-direction:column;' +
  `justify-content:safe center;overflow:auto;${style}">${inner}</div>`;

const cards = (lines: string[], { accent, bg }: Colors) =>
  `<div style="display:grid;grid-template-columns:1fr 1fr;gap:8px">${lines
    .map(
      (line, place) =>
        `<div style="padding:6px 8px;border-radius:8px;background:${bg}"><p style="${SMALL}">` +
        `<b style="color:${accent}">${place + 1}</b> ${htmlOf(line)}</p></div>`,
    )
    .join('')}</div>`;

const timeline = (lines: string[], { accent }: Colors) =>
  `<div style="border-left:3px solid ${accent}">${lines
    .map((line) => `<p style="${SMALL};padding:3px 0 3px 12px">${htmlOf(line)}</p>`)
    .join('')}</div>`;
