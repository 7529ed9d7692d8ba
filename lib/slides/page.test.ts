/*
 * Feeds hostile and broken input to the two sanitizers, then checks both page builders and the
 * file name on small decks. The decks are cast to their type, so they can hold null or wrongly
 * typed fields. The builders are checked by fragments of the page, so styles outside these can
 * change freely.
 */
import { expect, test } from 'vitest';
import type { SlidesDeck } from '@/lib/api/library';
import { sanitizeCustomCss, sanitizeCustomHtml } from './markup';
import { buildSlidesExportHtml, buildSlidesViewerHtml, slidesFileName } from './page';

// Markup is parsed and written anew, so attributes come back quoted and with lower-case names.
// Entities are decoded before an address is judged, which is why `&#106;avascript:` ends as `#`.
test.each([
  ['<p style="color:red">力<br><img src="a.png"></p>', '<p style="color:red">力<br><img src="a.png"></p>'],
  ['<script>alert(1)</script><b>力</b><iframe srcdoc="x">y</iframe>', '<b>力</b>'],
  ['<img src=x onerror="alert(1)" OnLoad=alert(1)>', '<img src="x">'],
  ['<a href=" java\tscript:alert(1)">a</a>', '<a href="#">a</a>'],
  ['<a href=&#106;avascript:alert(1)>a</a>', '<a href="#">a</a>'],
  ['<img alt="javascript: 入门">', '<img alt="javascript: 入门">'],
  ['<p title="</noscript><img src=x onerror=alert(1)>">a</p>', expect.not.stringContaining('<img')],
  ['<ifr<iframe>ame srcdoc="<script>1</script>">', expect.not.stringMatching(/<(i|s)/)],
  ['<html><body style="display:none">力</body></html><plaintext>学', '力学'],
  [null, ''],
])('of %j stays %j', (html, clean) => expect(sanitizeCustomHtml(html)).toEqual(clean));

// In the third row the first brace closes nothing and goes, the quoted one is text, and of the two
// after it only the second goes.
test.each([
  ['@import "x.css"; p { color: red }', ' p { color: red }'],
  ['p { background: url( "javascript:alert") }', 'p { background: url(#) }'],
  ['} p { content: "}" } } b {}', ' p { content: "}" }  b {}'],
  ['p {} </sty</style>le><script>', 'p {} <script>'],
])('of the rules %j stays %j', (css, clean) => expect(sanitizeCustomCss(css)).toEqual(clean));

test('rules hidden within each other many times over are none', () =>
  expect(sanitizeCustomCss(`${'@im'.repeat(30)}${'@import;port;'.repeat(30)}`)).toBe(''));

test('markup that never ends is read in no time', () => {
  const start = Date.now();
  for (const piece of ['<', '<script', '<a href="', 'url(javascript:', '@import', '</style'])
    sanitizeCustomHtml(piece.repeat(20_000)) && sanitizeCustomCss(piece.repeat(20_000));
  // Blanks can be split between two parts of the pattern only around a quote, so one long run is
  // not tried in every division.
  sanitizeCustomCss(`url(${' '.repeat(100_000)}`);
  expect(Date.now() - start).toBeLessThan(2000);
});

const deck = (...slides: unknown[]) => ({ version: 1, theme: 'minimal-light', slides }) as SlidesDeck;
const free = (css: string) => ({ layout: 'custom', html: '<h1>力</h1>', css });

test('a page shows the slide asked for, or the nearest that there is', () => {
  const three = deck(
    { layout: 'cover', title: '<b>' },
    null,
    { layout: 'bullets', title: '二', bullets: [7], accent: 'red;x' },
    { layout: 'quote', quote: '三', notes: '记住' },
  );
  expect(buildSlidesViewerHtml(three, -1)).toContain('<h1 style="color:#2563eb">&lt;b&gt;</h1>');
  // Null is dropped before the index counts, so 1 is the bullets slide.
  expect(buildSlidesViewerHtml(three, 1)).toContain('<li>7</li>');
  expect(buildSlidesViewerHtml(three, 9)).toContain('<strong>备注</strong><br>记住');
  expect(buildSlidesViewerHtml(deck(), 0)).toContain('<p>空</p>');
});

test('a printed deck has a page for each slide, and free ones keep their rules to themselves', () => {
  const page = buildSlidesExportHtml(
    deck({ layout: 'bullets', title: '一', notes: '不印' }, free('.custom-slide { color: red }'), free('')),
  );
  expect(page.match(/<section/g)).toHaveLength(3);
  // The number is the slide's place from 0, and its rules are nested in that class.
  expect(page).toContain('.export-slide.custom-1 { .custom-slide { color: red } }');
  expect(page).toContain('<section class="export-slide custom-2">');
  expect(page).not.toContain('不印');
});

test.each([
  ['第一章: 概论', '第一章_ 概论-42.pdf'],
  [' a/b  c ', 'a_b c-42.pdf'],
  ['', '幻灯片-42.pdf'],
  ['力'.repeat(70), `${'力'.repeat(60)}-42.pdf`],
])('the deck %j is kept as %s', (title, name) => expect(slidesFileName(title, 42)).toBe(name));
