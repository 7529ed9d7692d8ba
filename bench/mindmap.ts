import { mkdtempSync, readFileSync, rmSync } from 'node:fs';
import { createRequire } from 'node:module';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { chromium as driver, type Page } from '@playwright/test';
import type { SkFont } from '@shopify/react-native-skia';
import startCanvas from 'canvaskit-wasm/bin/full/canvaskit.js';
import { chromium } from '../e2e/chromium';
import { buildLayout } from '../lib/mindmap/layout';
import { openPens } from '../lib/mindmap/pens';
import { type MindmapNode, parseMarkdownHeadingsToMindmapTree } from '../lib/mindmap/tree';
import { startServer } from '../server/server';
import { signIn } from './sign-in';

const ROUNDS = 9;
const SENTENCE = [...'绿色植物利用光能把二氧化碳和水变成储存着能量的有机物并且放出氧气'];

/** A map of a thousand nodes, with titles of 4 to 17 characters. */
function largeMap() {
  let count = 0;
  const title = () => {
    const from = ++count % 16;
    return SENTENCE.slice(from, from + 4 + (count % 14)).join('');
  };
  const part = (marks: string, children: string[]) => [`${marks} ${title()}`, ...children].join('\n');
  const ten = (make: () => string) => Array.from({ length: 10 }, make);
  const leaves = () => ten(() => part('####', [])).slice(1);
  return part(
    '#',
    ten(() =>
      part(
        '##',
        ten(() => part('###', leaves())),
      ),
    ),
  );
}

/** Milliseconds until every node has its place, for the first time and later, with the letters of the app. */
async function layoutTimes(tree: MindmapNode) {
  const { resolve } = createRequire(import.meta.url);
  const canvas = await startCanvas({ locateFile: (file) => resolve(`canvaskit-wasm/bin/full/${file}`) });
  const bytes = readFileSync('assets/fonts/NotoSansSC_500Medium.ttf');
  const face = canvas.Typeface.MakeFreeTypeFaceFromData(new Uint8Array(bytes).buffer);
  const fontsOf = (_: string, size: number) => {
    const font = new canvas.Font(face, size);
    const getGlyphIDs = (text: string) => [...font.getGlyphIDs(text)];
    const getTextWidth = (text: string) =>
      font.getGlyphWidths(getGlyphIDs(text)).reduce((sum, width) => sum + width, 0);
    return [{ getGlyphIDs, getTextWidth } as unknown as SkFont];
  };
  const { measure } = openPens(fontsOf);
  return Array.from({ length: ROUNDS }, () => {
    const start = performance.now();
    buildLayout(tree, measure);
    return performance.now() - start;
  });
}

/** Milliseconds between the frames that a browser shows while a finger drags the map up and down. */
async function frameTimes(page: Page) {
  await page.mouse.move(195, 440);
  for (let turn = 0; turn < 14; turn++) await page.mouse.wheel(0, -200);
  await page.waitForTimeout(500);
  const frames = page.evaluate(async () => {
    const times: number[] = [];
    let last = await new Promise(requestAnimationFrame);
    while (times.length < 120) {
      const now = await new Promise(requestAnimationFrame);
      times.push(now - last);
      last = now;
    }
    return times;
  });
  await page.mouse.down();
  for (let step = 0; step < 120; step++)
    await page.mouse.move(195 + step / 4, 440 + 200 * Math.sin(step / 10));
  await page.mouse.up();
  return frames;
}

const text = largeMap();
const tree = parseMarkdownHeadingsToMindmapTree(text) as MindmapNode;
const [first = 0, ...later] = await layoutTimes(tree);

const data = mkdtempSync(join(tmpdir(), 'quorvel-'));
const server = await startServer({ port: 0, data, smsCode: '123456' });
const { user, kept } = await signIn(server.url);
const place = { user_id: user.id, folder_id: null };
const map = server.contents.add(place, { title: '光合作用', content_format: 'mindmap', text });
const browser = await driver.launch({ executablePath: chromium() });
const page = await browser.newPage({ viewport: { width: 390, height: 844 } });
await page.addInitScript((kept) => Object.assign(localStorage, kept), kept);
await page.goto(`${server.url}/mindmap-content?contentId=${map.id}`);
await page.locator('canvas').waitFor();
const frames = await frameTimes(page);
await browser.close();
await server.close();
rmSync(data, { recursive: true });

const shortest = Math.min(...later);
console.log(
  `a map of ${text.split('\n').length} nodes is laid out in ${first.toFixed(1)} ms, later in ${shortest.toFixed(1)} ms`,
);
console.log(`dragged, its longest frame takes ${Math.max(...frames).toFixed(1)} ms`);
