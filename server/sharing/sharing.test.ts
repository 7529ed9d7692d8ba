// @vitest-environment node
import { createCanvas, loadImage } from '@napi-rs/canvas';
import readQr from 'jsqr';
import { expect, test } from 'vitest';
import type { ShareRedirectLink } from '@/lib/api/share-links';
import { testServer } from '../test';

const { signIn, url } = await testServer();
type Person = Awaited<ReturnType<typeof signIn>>;

const share = ({ ask }: Person, kind: string, target_id: number) =>
  ask<ShareRedirectLink>('POST /share-redirect', { kind, target_id: String(target_id) });

async function wordsIn(picture: string) {
  const image = await loadImage(Buffer.from(await (await fetch(picture)).arrayBuffer()));
  const canvas = createCanvas(image.width, image.height).getContext('2d');
  canvas.drawImage(image, 0, 0);
  const { data, width, height } = canvas.getImageData(0, 0, image.width, image.height);
  return readQr(data, width, height)?.data;
}

test('the code leads to a public folder, and says what a private one is', async () => {
  const [owner, other] = [await signIn(), await signIn()];
  const { body: folder } = await owner.ask<{ id: number }>('POST /study/folders', { title: '<政治>' });
  const { body: link } = await share(owner, 'folder', folder.id);
  expect((await share(owner, 'folder', folder.id)).body).toEqual(link);
  expect((await share(other, 'folder', folder.id)).status).toBe(404);

  const address = `${url}/s/${link.code}`;
  expect(await wordsIn(link.qrcode_url ?? '')).toBe(address);
  const page = await (await fetch(address)).text();
  expect(page).toContain('&lt;政治>');
  expect(page).toContain('只有主人能打开');

  type Public = { share_token: string };
  const visibility = `POST /study/folders/${folder.id}/discover-visibility`;
  const { share_token } = (await owner.ask<Public>(visibility, { is_public: true })).body;
  const opened = await fetch(address, { redirect: 'manual' });
  expect(opened.headers.get('location')).toBe(`/folder/shared/${share_token}`);
  expect((await share(other, 'folder', folder.id)).status).toBe(200);

  await owner.ask(`DELETE /study/folders/${folder.id}`);
  const vanished = await fetch(address);
  expect([vanished.status, vanished.headers.get('content-type')]).toEqual([404, 'text/html; charset=utf-8']);
  expect((await fetch(`${url}/s/unknown/qrcode.png`)).status).toBe(404);
});
