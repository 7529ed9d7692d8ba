import { execFileSync } from 'node:child_process';
import { type APIRequestContext, test as base, expect, type Page } from '@playwright/test';

const SMS_CODE = '123456';
let next = 0;

export const newPhone = () => `13${String(Date.now()).slice(-7)}${String(process.pid % 10)}${next++ % 10}`;

type Account = {
  phone: string;
  user: { id: number };
  access_token: string;
  refresh_token: string;
  /** Asks the server as this person: `api.ask('POST /study/folders', { title: '…' })`. */
  ask: <Answer = unknown>(endpoint: string, data?: object) => Promise<Answer>;
  /** Sends a file into the library: `api.upload('讲义.pdf', { folder_id })`. */
  upload: (name: string, more?: { folder_id?: number; body?: string | Buffer }) => Promise<{ id: number }>;
};

export async function signUp(request: APIRequestContext, phone = newPhone()): Promise<Account> {
  await request.post('/api/v1/users/send-code', { data: { phone } });
  const answer = await request.post('/api/v1/users/login', { data: { phone, code: SMS_CODE } });
  const { user, access_token, refresh_token, is_new_user } = await answer.json();
  const headers = { authorization: `Bearer ${access_token}` };
  const data = { exam_category: 'just_looking' };
  if (is_new_user) await request.post('/api/v1/onboarding/profile', { headers, data });
  return {
    phone,
    user,
    access_token,
    refresh_token,
    async ask(endpoint, data) {
      const [method, path] = endpoint.split(' ');
      const reply = await request.fetch(`/api/v1${path}`, { method, headers, data });
      expect(reply.ok(), `${endpoint}: ${reply.status()}`).toBe(true);
      return reply.json();
    },
    async upload(name, { folder_id, body = name } = {}) {
      const file = { name, mimeType: 'application/octet-stream', buffer: Buffer.from(body) };
      const multipart = { file, ...(folder_id && { folder_id }) };
      const reply = await request.post('/api/v1/study/contents/upload', { headers, multipart });
      expect(reply.ok(), `${name}: ${reply.status()}`).toBe(true);
      return reply.json();
    },
  };
}

/** Opens the browser as this person, who has been here before. */
export const beSignedIn = (page: Page, { user, access_token, refresh_token }: Account) =>
  page.addInitScript(
    (kept) => {
      // A reload keeps what the test has done meanwhile.
      if (sessionStorage.started) return;
      sessionStorage.started = 'yes';
      Object.assign(localStorage, kept);
    },
    {
      'secure.access_token': access_token,
      'secure.refresh_token': refresh_token,
      user_info: JSON.stringify(user),
      onboardingCompleted: 'true',
    },
  );

/** What an operator does by hand: `operate('approve', 7)`. */
export const operate = (...words: (string | number)[]) =>
  execFileSync('npm', ['run', '-s', 'operate', '--', ...words.map(String)], {
    env: { ...process.env, DATA: 'data/test' },
    encoding: 'utf8',
  });

/** What can be pressed, by its name; a row of a list by its title, with which its name begins. */
export const button = (page: Page, name: string) =>
  page.getByRole('button', { name: new RegExp(`^${name.replace(/[+().]/g, '\\$&')}(，|$)`) });

/** Each test has a new account of its own, and begins signed in with it. */
export const test = base.extend<{ account: Account }>({
  account: [
    async ({ page, request }, use) => {
      const account = await signUp(request);
      await beSignedIn(page, account);
      await use(account);
    },
    { auto: true },
  ],
});

/** Tests that begin as a guest. */
export { base as guestTest, expect };

/** The next call to this address reaches the server, and its answer gets lost. */
export const loseAnswer = (page: Page, address: string) =>
  page.route(
    address,
    async (route) => {
      await route.fetch();
      await route.abort();
    },
    { times: 1 },
  );

/**
 * A page is deaf to a quick second press just after it has come. Buttons are waited for; what lies in a frame or on a
 * canvas, or is pressed by hand, isn't.
 */
export const settled = (page: Page) => page.waitForTimeout(500);
