/*
 * Turns a deck into complete HTML documents, one that views a single slide and one that prints
 * them all, and names the printed file. Both builders pass the deck through `slidesOf` first, so
 * places and indexes count the slides that are left, not the stored ones. They share the function
 * that draws a slide and differ in the styles around it and in the notes, which print leaves out.
 * Plain texts are escaped on their way in, while the markup and rules of a free slide go through
 * the sanitizers.
 */
import type { Slide, SlidesDeck } from '@/lib/api/library';
import { firstCharacters } from '@/lib/text';
import { accentOf, slidesOf } from './deck';
import { getSlidesThemeTokens } from './looks';
import { escapeHtml, sanitizeCustomCss, sanitizeCustomHtml } from './markup';

/** What a printed page holds, in points. */
export const EXPORT_PAGE = { width: 960, height: 540 };

/** Whatever a slide brings, nothing runs in its page, and only pictures and fonts are fetched for it. */
const HEAD = `<!doctype html><html lang="zh"><head><meta charset="utf-8">
<meta http-equiv="Content-Security-Policy" content="default-src 'none'; img-src * data:; font-src * data:; style-src 'unsafe-inline'">
<meta name="viewport" content="width=device-width, initial-scale=1, maximum-scale=1, user-scalable=no">`;
/**
 * The double quotes suit a style block; in a double-quoted `style` attribute they would end it.
 */
const FONTS = 'system-ui, -apple-system, "PingFang SC", "Noto Sans SC", sans-serif';

/**
 * The default serves a list that is missing; `slidesOf` has made all others arrays of strings.
 * `attributes` is written as it stands, so it must be fixed text that begins with a blank.
 */
const listOf = (items: string[] = [], attributes = '') =>
  `<ul${attributes}>${items.map((item) => `<li>${escapeHtml(item)}</li>`).join('')}</ul>`;
/**
 * An empty text gives no element, so no margin is left where it would stand.
 */
const shownIf = (text: string | undefined, tag: string, attributes = '') =>
  text ? `<${tag}${attributes}>${escapeHtml(text)}</${tag}>` : '';

/**
 * Draws the inside of one slide for screen and print alike; its size comes from the styles of the
 * calling builder. The slide must come out of `slidesOf`, since `escapeHtml` would throw on a
 * title that is a number.
 */
function renderSlideHtml(slide: Slide, theme: string) {
  const { layout, title = '', subtitle, bullets, left, right, quote = '', cite } = slide;
  // This goes into `style` attributes unescaped. That holds because a slide's own colour counts
  // only as `#` with six hex digits: `red;x` gives way to the theme's accent.
  const accent = accentOf(slide, theme);
  const heading = (tag: string) => `<${tag} style="color:${accent}">${escapeHtml(title)}</${tag}>`;
  // `kind` is glued to the class name, so it needs its leading blank.
  const body = (inner: string, kind = '') => `<div class="slide-inner${kind}">${inner}</div>`;
  switch (layout) {
    case 'cover':
      return body(heading('h1') + shownIf(subtitle, 'p', ' class="subtitle"'), ' cover');
    case 'bullets':
      return body(heading('h2') + listOf(bullets));
    case 'two-column':
      // An empty side still gives its list element, so the other side keeps its own column.
      return body(`${heading('h2')}<div class="two-col">${listOf(left)}${listOf(right)}</div>`);
    case 'quote':
      return body(
        `<blockquote style="border-left:4px solid ${accent}">${escapeHtml(quote)}</blockquote>${shownIf(cite, 'cite')}`,
        ' quote',
      );
    case 'summary':
      return body(heading('h2') + listOf(bullets, ' class="summary"'));
    case 'custom':
      // `.custom-slide` is the name that the rules of a free slide can build on. The title isn't
      // drawn here: it shows only if the markup has it.
      return body(sanitizeCustomHtml(slide.html), ' custom-slide');
    default:
      // A slide of an unknown layout stays as an empty box, so it still takes its page in print.
      return body('');
  }
}

/** What lies around a slide on the screen. */
export const surroundingsOf = (theme: string) =>
  theme === 'dark-tech' ? getSlidesThemeTokens(theme).bg : '#e8eef5';

/** How wide a slide becomes on the screen. Free layouts are made for that, and only enlarged for print. */
const FRAME = 520;

/** A free layout fills its frame, and starts from the looks that a browser gives. */
const FREE = `.custom-slide { display: flex; flex-direction: column; overflow: hidden; }
.custom-slide > * { flex: 1; align-self: stretch; max-height: 100%; overflow: hidden; }
.custom-slide :is(h1, h2, h3, ul, ol, li) { font-size: revert; line-height: revert; margin: revert; padding: revert; }`;

/** One slide as a page of its own, with its notes below it. */
export function buildSlidesViewerHtml(deck: SlidesDeck, index: number) {
  const slides = slidesOf(deck);
  // With three slides, -1 gives the first and 9 the last. For an empty deck the inner result is
  // -1, which the outer `max` lifts to 0, so `slide` is undefined and has to be asked for with
  // `?.` below.
  const slide = slides[Math.max(0, Math.min(index, slides.length - 1))];
  const { text, muted, slideBg } = getSlidesThemeTokens(deck.theme);
  const isDark = deck.theme === 'dark-tech';
  // A free slide gets a frame without padding, and its own rules. They need no scope, as it is
  // alone in the page, and they stand last, so they win over general rules of equal weight.
  const isFree = slide?.layout === 'custom';
  const notes = slide?.notes
    ? `<div class="notes"><strong>备注</strong><br>${escapeHtml(slide.notes)}</div>`
    : '';
  // The 24px are the padding of `.page` on both sides. In a window of 400 by 204 without notes,
  // `--room` is 180 * 16 / 9 + 24 = 344, so the frame is 320 by 180 and just fits. With notes
  // `--beside` is 1 and `--room` 204: the frame shrinks to 180 by about 101, and the rest of the
  // height goes to the gap and the notes.
  return `${HEAD}<style>
* { box-sizing: border-box; }
html, body { height: 100%; margin: 0; overflow: hidden; }
/* A slide is as wide as the window, or as a low one has room for; below the width of a small phone all of it shrinks. */
:root { --beside: ${notes ? 1 : 16 / 9}; --room: min(100vw, (100vh - 24px) * var(--beside) + 24px); --dot: min(1px, (var(--room) - 24px) / 296); }
body { background: ${surroundingsOf(deck.theme)}; color: ${text}; font-family: ${FONTS}; }
.page { min-height: 100%; max-height: 100%; padding: 12px; display: flex; flex-direction: column; align-items: center; justify-content: center; gap: 12px; }
.frame { flex: none; width: min(var(--room) - 24px, ${FRAME}px); aspect-ratio: 16 / 9; padding: clamp(10 * var(--dot), var(--room) * 0.03, 22px); overflow: hidden; background: ${slideBg}; border: 1px solid rgba(15, 23, 42, 0.08); border-radius: 16px; box-shadow: 0 8px 24px rgba(15, 23, 42, 0.1); }
.frame-custom { padding: 0; }
.slide-inner { width: 100%; height: 100%; overflow: hidden auto; }
/* What goes on below fades out at the edge, and has a bar beside it wherever the browser draws one. */
.slide-inner:not(.custom-slide)::after { content: ""; display: block; position: sticky; bottom: 0; height: calc(20 * var(--dot)); background: linear-gradient(${slideBg}00, ${slideBg}); }
.slide-inner::-webkit-scrollbar { width: 4px; }
.slide-inner::-webkit-scrollbar-thumb { background: ${muted}; border-radius: 2px; }
h1 { margin: 0 0 calc(10 * var(--dot)); font-size: clamp(20 * var(--dot), var(--room) * 0.05, 30px); line-height: 1.25; }
h2 { margin: 0 0 calc(8 * var(--dot)); font-size: clamp(16 * var(--dot), var(--room) * 0.04, 24px); line-height: 1.3; }
.subtitle { margin: 0; font-size: clamp(13 * var(--dot), var(--room) * 0.035, 17px); color: ${muted}; }
ul, ol { margin: calc(6 * var(--dot)) 0 0; padding-left: 1.1em; }
li { margin: calc(4 * var(--dot)) 0; font-size: clamp(13 * var(--dot), var(--room) * 0.032, 16px); line-height: 1.45; }
blockquote { margin: 0; padding-left: 12px; font-size: clamp(14 * var(--dot), var(--room) * 0.035, 18px); line-height: 1.5; }
cite { display: block; font-style: normal; margin-top: calc(10 * var(--dot)); font-size: calc(13 * var(--dot)); color: ${muted}; }
h1, h2, h3, p, li, blockquote { overflow-wrap: anywhere; }
.two-col { display: grid; grid-template-columns: 1fr 1fr; gap: calc(10 * var(--dot)); }
.notes { width: 100%; max-width: 520px; padding: 12px; overflow-y: auto; font-size: 13px; line-height: 1.5; color: ${muted}; background: ${isDark ? 'rgba(255,255,255,0.1)' : 'rgba(15,23,42,0.06)'}; border-radius: 12px; }
@media (min-aspect-ratio: 5/2) { :root { --beside: ${16 / 9}; } .page { flex-direction: row; } .notes { flex: 1; max-height: 100%; } }
${FREE}
${isFree ? sanitizeCustomCss(slide.css) : ''}
</style></head><body><div class="page"><div class="frame${isFree ? ' frame-custom' : ''}">${
    slide ? renderSlideHtml(slide, deck.theme) : '<div class="slide-inner"><p>空</p></div>'
  }</div>${notes}</div></body></html>`;
}

/** Every slide on a printed page of its own. */
export function buildSlidesExportHtml(deck: SlidesDeck) {
  // Rules and sections both number their slides by this list. If one of them used another,
  // `custom-1` would style the wrong slide.
  const slides = slidesOf(deck);
  const { bg, text, muted, slideBg } = getSlidesThemeTokens(deck.theme);
  const { width, height } = EXPORT_PAGE;
  // A block for each: rules that are left open reach no further than their own slide.
  const rules = slides.map(({ layout, css }, place) =>
    layout === 'custom' && css
      ? `<style>.export-slide.custom-${place} { ${sanitizeCustomCss(css)} }</style>`
      : '',
  );
  // A free slide has its class even without rules of its own; no block then refers to it.
  const sections = slides.map(
    (slide, place) =>
      `<section class="export-slide${slide.layout === 'custom' ? ` custom-${place}` : ''}">${renderSlideHtml(slide, deck.theme)}</section>`,
  );
  // The slides' own blocks follow the shared styles, so they win at equal weight. A free layout is
  // laid out at up to 520px and zoomed by 720 / 520, about 1.38, which brings it to the 720px that
  // other slides may take.
  return `${HEAD}<style>
@page { size: ${width}px ${height}px; margin: 0; }
* { box-sizing: border-box; print-color-adjust: exact; -webkit-print-color-adjust: exact; }
body { margin: 0; background: ${bg}; color: ${text}; font-family: ${FONTS}; }
/* Room below a slide that just fills its page would be a page of its own. */
.export-slide { min-height: 100vh; padding: 32px 32px 0; display: flex; align-items: center; justify-content: center; break-after: page; }
.export-slide:last-child { break-after: auto; }
.slide-inner { width: 100%; max-width: 720px; }
h1 { margin: 0 0 16px; font-size: 32px; line-height: 1.25; }
h2 { margin: 0 0 12px; font-size: 26px; line-height: 1.3; }
.subtitle { margin: 0; font-size: 20px; color: ${muted}; }
ul, ol { margin: 8px 0 0; padding-left: 1.1em; }
li { margin: 8px 0; font-size: 18px; line-height: 1.45; }
blockquote { margin: 0; padding-left: 16px; font-size: 22px; line-height: 1.5; }
cite { display: block; font-style: normal; margin-top: 12px; font-size: 16px; color: ${muted}; }
h1, h2, h3, p, li, blockquote { overflow-wrap: anywhere; }
.two-col { display: grid; grid-template-columns: 1fr 1fr; gap: 24px; }
${FREE}
.custom-slide { max-width: ${FRAME}px; zoom: ${720 / FRAME}; aspect-ratio: 16 / 9; background: ${slideBg}; }
</style>${rules.join('')}</head><body>${sections.join('')}</body></html>`;
}

/** "第一章: 概论" of content 42 gives "第一章_ 概论-42.pdf". */
export function slidesFileName(title: string, contentId: number) {
  // The order matters at the ends, where blanks are first folded and then cut: " a/b  c " turns
  // into " a_b  c ", " a_b c " and at last "a_b c".
  const name = title
    .replace(/[/\\?%*:|"<>]/g, '_')
    .replace(/\s+/g, ' ')
    .trim();
  // A title of nothing but blanks is empty by now and takes the fallback. The id is added after
  // the cut, so a long title can't push it out, and decks of the same title keep different names.
  return `${firstCharacters(name, 60) || '幻灯片'}-${contentId}.pdf`;
}
