import { readFileSync } from 'node:fs';
import { createServer } from 'node:http';
import { extname, join } from 'node:path';
import { gzipSync } from 'node:zlib';
import { type Browser, chromium as driver } from '@playwright/test';
import { chromium } from '../e2e/chromium';

const ROUNDS = 7;
const TYPES: Record<string, string> = { '.js': 'text/javascript', '.html': 'text/html', '.ttf': 'font/ttf' };

/** Serves a built site, packed as a web host would. */
function serve(folder: string): Promise<string> {
  const packed = new Map<string, Buffer>();
  const server = createServer(({ url = '/' }, answer) => {
    const path = url.includes('.') ? url.split('?')[0] : '/index.html';
    const file = join(folder, decodeURIComponent(path ?? ''));
    try {
      const body = packed.get(file) ?? gzipSync(readFileSync(file));
      packed.set(file, body);
      const type = TYPES[extname(file)] ?? 'application/octet-stream';
      answer.writeHead(200, { 'content-type': type, 'content-encoding': 'gzip' }).end(body);
    } catch {
      answer.writeHead(404).end();
    }
  });
  server.unref();
  return new Promise((resolve) =>
    server.listen(0, () => resolve(`http://localhost:${(server.address() as { port: number }).port}/`)),
  );
}

/** Milliseconds until a first button stands there and the page has time for a finger, on a middling phone. */
async function untilPressable(browser: Browser, url: string) {
  const context = await browser.newContext({ viewport: { width: 390, height: 844 } });
  const page = await context.newPage();
  const phone = await context.newCDPSession(page);
  await phone.send('Emulation.setCPUThrottlingRate', { rate: 4 });
  const bytesPerSecond = (10 * 1024 * 1024) / 8;
  await phone.send('Network.emulateNetworkConditions', {
    offline: false,
    latency: 40,
    downloadThroughput: bytesPerSecond,
    uploadThroughput: bytesPerSecond,
  });
  await page.goto(url, { waitUntil: 'commit' });
  await page.waitForFunction(() => document.querySelector('[role=button]'), null, { polling: 'raf' });
  const time = await page.evaluate(
    () => new Promise<number>((resolve) => setTimeout(() => resolve(performance.now()))),
  );
  await context.close();
  return time;
}

const middle = (times: number[]) => times.sort((a, b) => a - b)[times.length >> 1] ?? 0;

/** Kilobytes of what a browser runs before the first screen. */
function firstScripts(folder: string) {
  const page = readFileSync(join(folder, 'index.html'), 'utf8');
  const scripts = [...page.matchAll(/ src="([^"]+\.js)"/g)].map(([, path = '']) => join(folder, path));
  return Math.round(scripts.reduce((sum, path) => sum + gzipSync(readFileSync(path)).length, 0) / 1024);
}

const browser = await driver.launch({ executablePath: chromium() });
const [app, empty] = await Promise.all([serve('dist'), serve('dist-empty')]);
const times = { app: [] as number[], empty: [] as number[] };
for (let round = 0; round < ROUNDS; round++) {
  times.empty.push(await untilPressable(browser, empty));
  times.app.push(await untilPressable(browser, app));
}
await browser.close();

const [ours, theirs] = [middle(times.app), middle(times.empty)];
console.log(`first screen: ${Math.round(ours)} ms, an empty page ${Math.round(theirs)} ms`);
console.log(`ratio: ${(ours / theirs).toFixed(2)}`);
console.log(`scripts: ${firstScripts('dist')} KB packed, the empty page's ${firstScripts('dist-empty')} KB`);
