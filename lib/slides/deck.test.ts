/*
 * Follows a stored deck from its text through parsing and cleaning to the one line that sums up
 * each slide.
 */
import { expect, test } from 'vitest';
import { parseSlidesDeckJson, slideSummaryLine, slidesOf } from './deck';

// The last two are valid JSON: one fails on a version that is text, the other on slides that are
// no array.
test.each(['', ' ', '{', 'null', '3', '{"version":"1","slides":[]}', '{"version":1,"slides":{}}'])(
  '%j is no deck',
  (text) => expect(parseSlidesDeckJson(text)).toBeNull(),
);

test.each<[string, object]>([
  ['力 · 第一课', { layout: 'cover', title: '力', subtitle: '第一课' }],
  ['一', { layout: 'bullets', title: '力', bullets: ['一', '二'] }],
  ['力', { layout: 'summary', title: '力', bullets: 7 }],
  ['3', { layout: 'two-column', title: '力', left: [3] }],
  [`${'力'.repeat(80)}…`, { layout: 'quote', quote: '力'.repeat(81) }],
  [
    "Newton's law 第二定律 <F>",
    { layout: 'custom', html: "<b>Newton's law</b><b>第二定律</b> &lt;F&gt;<style>b {}</style>" },
  ],
  ['', { layout: 'spiral', title: '力' }],
])('%s sums up %j', (line, slide) => {
  // Null and 7 stand before the slide, so the single expected line also proves that what is no
  // object is dropped.
  const deck = parseSlidesDeckJson(JSON.stringify({ version: 1, slides: [null, 7, slide] }));
  expect(deck && slidesOf(deck).map(slideSummaryLine)).toEqual([line]);
});
