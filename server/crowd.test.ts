// @vitest-environment node
import { afterAll, expect, test } from 'vitest';
import { FLOODS, flood, plainCalls, serverApart } from './crowd';

// What is held on to after an answer soon fills so little.
const server = await serverApart(200);
afterAll(server.close);
const [sender, other] = [await server.signIn('13700000001'), await server.signIn('13900000001')];

test.each(Object.entries(FLOODS))(
  '%s is refused or served by every call, and holds nobody up',
  async (_, sent) => {
    const flooding = flood(server, sender, sent);
    const times = await plainCalls(server, other, flooding);
    expect([...(await flooding)].filter(([, status]) => status >= 500)).toEqual([]);
    // A busy machine takes its time too; whatever reads a long list to its end takes many seconds.
    expect(times.at(-1)).toBeLessThan(3000);
  },
  // Each call is sent it once.
  180_000,
);

const part = (named: string, value: string) =>
  `--x\r\ncontent-disposition: form-data; ${named}\r\n\r\n${value}\r\n`;
const upload = (parts: string, headers?: { 'content-length': number }) =>
  server.ask({
    method: 'POST',
    path: '/study/contents/upload',
    token: sender,
    headers: { 'content-type': 'multipart/form-data; boundary=x', ...headers },
    body: `${parts}--x--\r\n`,
  });

test('neither what comes beside a file nor what waits to be made fills the memory', async () => {
  await upload(part('name="title"', `题${' '.repeat(1_000_000)}`).repeat(150));

  const text = '细胞膜主要由脂质和蛋白质组成。\n'.repeat(100_000);
  const { id } = JSON.parse((await upload(part('name="file"; filename="细胞.txt"', text))).text);
  const path = '/study/generate/quiz/async';
  const body = JSON.stringify({ source_content_id: id });
  const asked = Array.from({ length: 60 }, () => server.ask({ method: 'POST', path, token: sender, body }));
  const statuses = (await Promise.all(asked)).map(({ status }) => status);
  expect(new Set(statuses)).toEqual(new Set([200, 429]));
  expect((await server.ask({ method: 'GET', path: '/users/me', token: other })).status).toBe(200);
});

test('of forms that never end few are taken in', async () => {
  const fields = part('name="title"', `题${' '.repeat(99_000)}`).repeat(19);
  const statuses: number[] = [];
  for (let count = 0; count < 100; count++)
    upload(fields.concat(part('name="last"', '')), { 'content-length': 10_000_000 }).then(({ status }) =>
      statuses.push(status),
    );
  await expect.poll(() => statuses.length, { timeout: 20_000 }).toBe(80);
  expect((await server.ask({ method: 'GET', path: '/users/me', token: other })).status).toBe(200);
});
