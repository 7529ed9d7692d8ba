// @vitest-environment node
import { readFileSync } from 'node:fs';
import { createCanvas, loadImage, type SKRSContext2D } from '@napi-rs/canvas';
import { expect, test } from 'vitest';
import { makeIdPhoto, makeScan } from './photos';

/** A portrait of an astronaut, with a flag and a rocket behind her; its maker, a state's agency, gave it to everybody. */
const PORTRAIT = readFileSync(new URL('./samples/portrait.jpg', import.meta.url));

/**
 * JPEG loses detail, so the tests on what is drawn here compare with limits instead of exact
 * colours.
 */
function photo(width: number, height: number, draw: (context: SKRSContext2D) => void) {
  const canvas = createCanvas(width, height);
  draw(canvas.getContext('2d'));
  return canvas.toBuffer('image/jpeg');
}
/**
 * Decodes the result again, so that `at` can give one pixel as red, green, blue and opacity, each
 * from 0 to 255.
 */
async function opened(bytes: Uint8Array) {
  const picture = await loadImage(Buffer.from(bytes));
  const canvas = createCanvas(picture.width, picture.height);
  const context = canvas.getContext('2d');
  context.drawImage(picture, 0, 0);
  const { width, height } = picture;
  return { width, height, at: (x: number, y: number) => [...context.getImageData(x, y, 1, 1).data] };
}

const LINES = Array.from({ length: 40 }, (_, place) => place);

test('a scan is as large as the sheet was photographed, and as fine also in shadow', async () => {
  const scan = await opened(
    await makeScan(
      photo(2400, 3200, (context) => {
        context.fillStyle = '#4a3626';
        context.fillRect(0, 0, 2400, 3200);
        // The shadow: red rises from 141 at the sheet's left edge to 240 at its right, yet both
        // must end as white paper.
        const light = context.createLinearGradient(200, 0, 2200, 0);
        light.addColorStop(0, '#8d8a84');
        light.addColorStop(1, '#f0ede6');
        context.fillStyle = light;
        context.fillRect(200, 200, 2000, 2800);
        context.fillStyle = 'rgba(20, 20, 20, 0.8)';
        for (const place of LINES) context.fillRect(300, 400 + 12 * place, 1800, 5);
      }),
    ),
  );
  // Both deviations together stay below 20; edges are sought in a copy of half the size, where one
  // point is two of the photo.
  expect(Math.abs(scan.width - 2000) + Math.abs(scan.height - 2800)).toBeLessThan(20);
  for (const x of [150, 1850]) {
    // The sheet began at 200, so the first line, drawn at 400, is now near 200 and the last ends
    // near 673: rows 195 to 674 hold all 40. Lines that ran together would begin fewer times.
    const column = Array.from({ length: 480 }, (_, y) => (scan.at(x, 195 + y)[0] ?? 0) > 128);
    const begun = column.filter((isLight, y) => !isLight && column[y - 1]);
    expect(begun.length, `lines at ${x}`).toBeGreaterThan(38);
    expect(scan.at(x, 1500)[0]).toBeGreaterThan(245);
  }
});

test('what was chalked on a board is dark on white paper', async () => {
  const scan = await opened(
    await makeScan(
      photo(900, 600, (context) => {
        context.fillStyle = '#24433b';
        context.fillRect(0, 0, 900, 600);
        context.fillStyle = '#f0f0e8';
        // Covers far less than a quarter of the picture, so it isn't taken for a sheet and places
        // stay as drawn: 304 is within the stroke, 330 beside it.
        context.fillRect(200, 300, 500, 8);
      }),
    ),
  );
  expect(scan.at(450, 304)[0]).toBeLessThan(60);
  expect(scan.at(450, 330)[0]).toBeGreaterThan(240);
});

test('an ID photo shows the person alone, and nothing is made of a picture without one', async () => {
  // The colour #438edb as `at` gives it; PNG keeps it exactly, so equality can be asked for.
  const blue = [67, 142, 219, 255];
  const { width, height, at } = await opened(await makeIdPhoto(PORTRAIT, '#438edb'));
  expect(width / height).toBeCloseTo(5 / 7, 1);
  for (const [x, y] of [
    [0.03, 0.03],
    [0.97, 0.03],
    [0.15, 0.5],
    [0.9, 0.45],
  ] as const)
    expect(at(Math.round(width * x), Math.round(height * y)), `${x}, ${y}`).toEqual(blue);
  // Red of the ground is only 67, so more than 150 in the middle means that the person wasn't cut
  // away.
  const [red = 0, , , opaque] = at(Math.round(width / 2), Math.round(height / 2));
  expect([red > 150, opaque]).toEqual([true, 255]);

  const board = photo(900, 1200, (context) => {
    context.fillStyle = '#14532d';
    context.fillRect(0, 0, 900, 1200);
    context.fillStyle = '#d4af37';
    for (const place of LINES) context.fillRect((place % 5) * 180, Math.floor(place / 5) * 150, 90, 60);
  });
  // Rejects only after seven looks: the whole, then six squares of 600, from 0, 300 and 600 down
  // and 0 and 300 across.
  await expect(makeIdPhoto(board, '#438edb')).rejects.toThrow('没有找到人像');
});
