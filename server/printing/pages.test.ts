// @vitest-environment node
import { createCanvas } from '@napi-rs/canvas';
import { getDocument, OPS } from 'pdfjs-dist/legacy/build/pdf.mjs';
import { expect, test } from 'vitest';
import { writePages } from './pages';
import type { Drawn, Line } from './parts';

/** The words of each page, and how far above its foot its pictures end. */
async function read(bytes: Buffer) {
  const pdf = await getDocument({ data: new Uint8Array(bytes), verbosity: 0 }).promise;
  return Promise.all(
    Array.from({ length: pdf.numPages }, async (_, place) => {
      const page = await pdf.getPage(place + 1);
      const { items } = await page.getTextContent();
      const { fnArray, argsArray } = await page.getOperatorList();
      const feet: number[] = [];
      let moved = 0;
      for (const [at, what] of fnArray.entries()) {
        // PDFKit places a picture by a transform just before painting it. The sixth number is the
        // picture's lower edge, counted from the top of the page, so one at 700 ends 141.89 above
        // the foot.
        if (what === OPS.transform) moved = argsArray[at][5];
        if (what === OPS.paintImageXObject) feet.push(841.89 - moved);
      }
      return { text: items.map((item) => ('str' in item ? item.str : '')).join(''), feet };
    }),
  );
}

test('no page ends within a question, after a heading or in a picture', async () => {
  const bytes = createCanvas(9, 9).toBuffer('image/jpeg');
  // Heights run from 60 to 467, under the 480 at which a picture would shrink, so that the ends of
  // pages fall at ever other places among the questions.
  const question = (place: number): (Line | Drawn)[] => [
    { kind: 'section', text: `章${place}` },
    { kind: 'stem', text: `题${place}` },
    { kind: 'drawn', bytes, width: 240, height: 60 + 37 * place },
    ...['A', 'B', 'C', 'D'].map((text) => ({ kind: 'option', text }) as const),
    { kind: 'answer', text: `答案${place}` },
  ];
  const pages = await read(
    await writePages(Array.from({ length: 12 }, (_, place) => question(place)).flat()),
  );
  expect(pages.map(({ text }) => text).join('')).toMatch(/^(章(\d+)题\2ABCD答案\2)+$/);
  for (const { text, feet } of pages) {
    // The same pattern for a single page means that it begins with a heading and ends with the
    // answer to its last question; `\2` asks for the same number throughout.
    expect(text).toMatch(/^(章(\d+)题\2ABCD答案\2)+$/);
    expect(feet).toHaveLength(text.match(/题/g)?.length ?? 0);
    // 50 is the lower margin of a page.
    for (const foot of feet) expect(foot).toBeGreaterThan(50);
  }
});

test('what is longer than a page goes on over the next ones, whole', async () => {
  // 4500 characters, at about 45 to a line, make 100 lines of 15.95 points: 1595 in all, where a
  // page holds 741.89.
  const text = '很长的题干'.repeat(900);
  const pages = await read(
    await writePages([
      { kind: 'section', text: '章' },
      { kind: 'stem', text },
    ]),
  );
  expect(pages.length).toBeGreaterThan(2);
  expect(pages.map((page) => page.text).join('')).toBe(`章${text}`);
});

test('where an answer is to be written, there is room for it on the page of its question', async () => {
  // A question with its room takes 172.26 points, gaps included. Four fit in the 741.89 of a page
  // and a fifth doesn't, hence the two pages of four.
  const asked = Array.from({ length: 8 }, (_, place): Line[] => [
    { kind: 'stem', text: `题${place}` },
    { kind: 'room', text: '' },
  ]);
  const pages = await read(await writePages(asked.flat()));
  expect(pages.map((page) => page.text)).toEqual(['题0题1题2题3', '题4题5题6题7']);
});
