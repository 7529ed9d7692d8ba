/** Makes the app's pictures and its introduction video from assets/drawings, with Chromium and ffmpeg. */
import { execFileSync } from 'node:child_process';
import { readFile } from 'node:fs/promises';
import { fileURLToPath } from 'node:url';
import { chromium, type Page } from '@playwright/test';
import settings from '../playwright.config';

const assets = new URL('../assets/', import.meta.url);
const place = (path: string) => fileURLToPath(new URL(path, assets));

const accent = '#6F8DFF';
const blue = 'linear-gradient(#86A0FF, #4F6EF5)';
const grey = '#8E8E8F';

type Picture = {
  drawing: string;
  to: string;
  size: number;
  /** What `currentColor` is in the drawing. */
  color?: string;
  ground?: string;
  /** How much of the picture's side the drawing takes. */
  share?: number;
};

const pictures: Picture[] = [
  { drawing: 'feather', to: 'images/icon.png', size: 1024, color: '#fff', ground: blue, share: 0.78 },
  { drawing: 'feather', to: 'images/icon-front.png', size: 1024, color: '#fff', share: 0.5 },
  { drawing: 'feather', to: 'images/splash.png', size: 512, color: accent },
  { drawing: 'feather', to: 'images/quorvellogo.jpg', size: 512, color: '#fff', ground: blue, share: 0.78 },
  { drawing: 'home', to: 'images/bottom/home.png', size: 78, color: grey },
  { drawing: 'home', to: 'images/bottom/home-picked.png', size: 78, color: accent },
  { drawing: 'explore', to: 'images/bottom/explore.png', size: 78, color: grey },
  { drawing: 'explore', to: 'images/bottom/explore-picked.png', size: 78, color: accent },
  { drawing: 'phone', to: 'icons/phone.png', size: 72 },
  { drawing: 'woman', to: 'images/default_avatar.jpg', size: 256 },
  { drawing: 'man', to: 'images/default-avatar-male.jpg', size: 256 },
  ...['pdf', 'word', 'text', 'markdown', 'flashcard', 'quiz', 'folder'].map((drawing) => ({
    drawing,
    to: `images/files/${drawing}.png`,
    size: 90,
  })),
];

const ffmpeg = (input: Buffer, ...options: string[]) =>
  execFileSync('ffmpeg', ['-y', '-loglevel', 'error', '-f', 'image2pipe', ...options], { input });

async function draw(page: Page, { drawing, to, size, color = 'black', ground = 'none', share = 1 }: Picture) {
  const svg = await readFile(place(`drawings/${drawing}.svg`), 'utf8');
  await page.setViewportSize({ width: size, height: size });
  await page.setContent(`<style>
    body { margin: 0; height: 100vh; display: grid; place-items: center; background: ${ground}; color: ${color} }
    svg { width: ${share * 100}% }
  </style>${svg}`);
  if (to.endsWith('.jpg')) await page.screenshot({ path: place(to), quality: 92 });
  // Flat colours pack a third smaller without a row filter.
  else ffmpeg(await page.screenshot({ omitBackground: true }), '-i', '-', '-pred', 'none', place(to));
}

async function film(page: Page, { seconds, rate }: { seconds: number; rate: number }) {
  await page.setViewportSize({ width: 540, height: 1080 });
  await page.goto(new URL('drawings/introduction.html', assets).href);
  await page.evaluate(() => document.fonts.ready);
  const frames: Buffer[] = [];
  for (let frame = 0; frame < seconds * rate; frame++) {
    await page.evaluate(
      (time) => {
        for (const motion of document.getAnimations()) {
          motion.pause();
          motion.currentTime = time;
        }
      },
      (frame * 1000) / rate,
    );
    frames.push(await page.screenshot());
  }
  ffmpeg(
    Buffer.concat(frames),
    ...['-framerate', `${rate}`, '-i', '-', '-pix_fmt', 'yuv420p'],
    ...['-c:v', 'libx264', '-preset', 'veryslow', '-crf', '22', '-movflags', '+faststart'],
    place('videos/introduction.mp4'),
    ...['-pix_fmt', 'yuv420p', '-c:v', 'libvpx-vp9', '-crf', '32', '-b:v', '0'],
    place('videos/introduction.webm'),
  );
}

const browser = await chromium.launch(settings.use?.launchOptions);
const page = await browser.newPage();
for (const picture of pictures) await draw(page, picture);
await film(page, { seconds: 6, rate: 30 });
await browser.close();
