import { spawn } from 'node:child_process';
import { mkdtempSync, rmSync } from 'node:fs';
import { request } from 'node:http';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { CALLS, filled } from './calls';

type Asked = { method: string; path: string; token?: string; headers?: object; body?: string };

/** A server in a process of its own, as learners have it, with so many megabytes to work in. */
export async function serverApart(memory: number) {
  const data = mkdtempSync(join(tmpdir(), 'quorvel-'));
  const child = spawn(
    process.execPath,
    [`--max-old-space-size=${memory}`, '--import', 'tsx', 'server/main.ts'],
    {
      env: { ...process.env, PORT: '0', DATA: data, SMS_CODE: '123456' },
      stdio: ['ignore', 'pipe', 'inherit'],
    },
  );
  const ended = new Promise((resolve) => child.on('exit', resolve));
  const url = await new Promise<string>((resolve, reject) => {
    ended.then(() => reject(new Error('the server has ended')));
    child.stdout.on('data', (text) => {
      const [address] = /http:\S+/.exec(String(text)) ?? [];
      if (address) resolve(address);
    });
  });

  /** Answers the status; 0 where the line broke off, as it does for whoever goes on sending what was refused. */
  const ask = ({ method, path, token, headers, body }: Asked) =>
    new Promise<{ status: number; text: string }>((resolve) => {
      const asked = request(`${url}/api/v1${path}`, {
        method,
        agent: false,
        headers: {
          ...(token && { authorization: `Bearer ${token}` }),
          ...(body && { 'content-type': 'application/json', 'content-length': Buffer.byteLength(body) }),
          ...headers,
        },
      });
      const broken = () => resolve({ status: 0, text: '' });
      asked.on('error', broken).on('response', (answer) => {
        let text = '';
        answer.on('data', (piece) => (text += piece)).on('error', broken);
        answer.on('end', () => resolve({ status: answer.statusCode ?? 0, text }));
      });
      asked.end(body);
    });

  return {
    ask,
    async signIn(phone: string): Promise<string> {
      const post = (path: string, body: object) => ask({ method: 'POST', path, body: JSON.stringify(body) });
      await post('/users/send-code', { phone });
      return JSON.parse((await post('/users/login', { phone, code: '123456' })).text).access_token;
    },
    async close() {
      child.kill();
      await ended;
      rmSync(data, { recursive: true });
    },
  };
}
export type ServerApart = Awaited<ReturnType<typeof serverApart>>;

/** Milliseconds that a learner's plain calls take, one after the other, while something else goes on. */
export async function plainCalls({ ask }: ServerApart, token: string, meanwhile: Promise<unknown>) {
  let isOver = false;
  const end = () => {
    isOver = true;
  };
  meanwhile.then(end, end);
  const times: number[] = [];
  while (!isOver) {
    const start = performance.now();
    const { status } = await ask({ method: 'GET', path: '/users/me', token });
    if (status !== 200) throw new Error(`a plain call was answered ${status}`);
    times.push(performance.now() - start);
  }
  return times.sort((one, other) => one - other);
}

const LISTS = [
  'ids',
  'item_ids',
  'bank_ids',
  'ordered_item_ids',
  'selected_cids',
  'image_urls',
  'items',
  'events',
  'history',
  'flashcard_records',
  'rules',
  'slides',
  'sources',
  'options',
];
const times = (count: number, value: string, between = ',') => Array(count).fill(value).join(between);
const bodyOf = (list: string) => `{"message":"?",${LISTS.map((name) => `"${name}":${list}`).join()}}`;

type Flood = Pick<Asked, 'headers' | 'body'> & { query?: string };
/** What no screen sends, and anybody could. */
export const FLOODS: Record<string, Flood> = {
  'a list of 10 MB': {
    body: `{"message":"?","events":[${times(3_400_000, '{}')}]}`,
    query: `?ids=${times(400_000, '9')}`,
  },
  'a list of 1 MB': { body: bodyOf(`[${times(24_000, '{}')}]`) },
  'an object within an object': { body: bodyOf(`${'{"a":'.repeat(10_000)}1${'}'.repeat(10_000)}`) },
  'a long header': { headers: { 'idempotency-key': 'x'.repeat(1_000_000) } },
  'a thousand repeats': {
    body: bodyOf(`[${times(1000, '9')}]`),
    query: `?ids=${times(1000, '9')}&${times(1000, 'item_ids=9', '&')}`,
  },
};

/** Sends it to every call that the app knows, and answers their statuses. */
export async function flood({ ask }: ServerApart, token: string, { query = '', headers, body }: Flood) {
  const statuses = new Map<string, number>();
  for (const call of CALLS) {
    const { method, path } = filled(call);
    const asked = { method, path: path + query, headers, token };
    statuses.set(call, (await ask(method === 'GET' ? asked : { ...asked, body })).status);
  }
  return statuses;
}
