// @vitest-environment node
import { createCanvas, loadImage } from '@napi-rs/canvas';
import readQr from 'jsqr';
import { expect, test } from 'vitest';
import type { SharedThing, ShareRedirectLink } from '@/lib/api/share-links';
import { testServer } from '../test';

const { signIn, url, banks } = await testServer();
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

test('a code leads to a public folder, to one’s own, and to a file that somebody hands on', async () => {
  const [owner, other] = [await signIn(), await signIn()];
  const { body: folder } = await owner.ask<{ id: number }>('POST /study/folders', { title: '政治' });
  const { body: link } = await share(owner, 'folder', folder.id);
  expect((await share(owner, 'folder', folder.id)).body).toEqual(link);
  expect((await share(other, 'folder', folder.id)).status).toBe(404);
  expect(await wordsIn(link.qrcode_url ?? '')).toBe(`${url}/s/${link.code}`);

  const opened = (person: Person, code = link.code) => person.ask<SharedThing>(`GET /share-redirect/${code}`);
  expect((await opened(owner)).body).toMatchObject({ path: `/folder/${folder.id}` });
  expect((await opened(other)).body.path).toBe(`/folder/shared/${link.code}`);
  const preview = `GET /study/folders/by-share-token/${link.code}`;
  expect((await other.ask(preview)).body).toMatchObject({ folder: { title: '政治' } });

  type Public = { share_token: string };
  const visibility = `POST /study/folders/${folder.id}/discover-visibility`;
  const { share_token } = (await owner.ask<Public>(visibility, { is_public: true })).body;
  expect((await opened(other)).body.path).toBe(`/folder/shared/${share_token}`);
  expect((await share(other, 'folder', folder.id)).status).toBe(200);
  const passedOn = (await share(other, 'folder', folder.id)).body.code;
  await owner.ask(visibility, { is_public: false });
  expect((await other.ask(`GET /study/folders/by-share-token/${passedOn}`)).status).toBe(404);
  // Nor does its owner's poster open it from then on.
  expect((await opened(other)).status).toBe(404);
  expect((await other.ask(preview)).status).toBe(404);
  const { code: anew } = (await share(owner, 'folder', folder.id)).body;
  expect((await other.ask(`GET /study/folders/by-share-token/${anew}`)).status).toBe(200);
  await owner.ask(`DELETE /study/folders/${folder.id}`);
  expect((await opened(other, anew)).status).toBe(404);
  expect((await other.ask(`GET /study/folders/by-share-token/${anew}`)).status).toBe(404);
  expect((await fetch(`${url}/s/unknown/qrcode.png`)).status).toBe(404);

  const form = new FormData();
  form.append('file', new Blob(['物质决定意识']), '讲义.txt');
  const { body: file } = await owner.ask<{ id: number }>('POST /study/contents/upload', form);
  const { code } = (await share(owner, 'pdf', file.id)).body;
  expect((await opened(owner, code)).body.path).toContain(`sourceId=${file.id}`);
  expect((await opened(other, code)).body).toMatchObject({
    title: '讲义',
    file: { content: { extracted_text: '物质决定意识' } },
  });
  expect((await other.ask(`GET /study/contents/${file.id}`)).status).toBe(404);
  await owner.ask(`DELETE /study/contents/${file.id}`);
  expect((await opened(other, code)).status).toBe(404);
});

test('the code of one’s own bank lets friends practise it, and nobody else', async () => {
  const [owner, friend, stranger] = [await signIn(), await signIn(), await signIn()];
  const bank = banks.add({ user_id: owner.user.id, title: '错题本' });
  const { code } = (await share(owner, 'bank', bank.id)).body;
  const page = `/question-bank/${bank.id}`;
  expect((await fetch(`${url}/api/v1/share-redirect/${code}`)).status).toBe(401);
  for (let time = 0; time < 2; time++)
    expect((await friend.ask(`GET /share-redirect/${code}`)).body).toMatchObject({ path: page });
  expect((await friend.ask(`GET /question-banks/${bank.id}`)).status).toBe(200);
  expect((await friend.ask('GET /question-banks')).body).toMatchObject({ items: [{ title: '错题本' }] });
  expect((await share(friend, 'bank', bank.id)).body.code).toBe(code);

  expect((await stranger.ask(`GET /question-banks/${bank.id}`)).status).toBe(404);
  expect((await share(stranger, 'bank', bank.id)).status).toBe(404);
});
