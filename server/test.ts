import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterAll } from 'vitest';
import type { LoginResponse } from '@/lib/sign-in/kept';
import { type Settings, startServer } from './server';

const SMS_CODE = '123456';
let people = 0;

/** A server of the test's own on an empty folder, and people who ask it. */
export async function testServer(settings: Partial<Settings> = {}) {
  const data = mkdtempSync(join(tmpdir(), 'quorvel-'));
  const server = await startServer({ port: 0, data, smsCode: SMS_CODE, ...settings });
  afterAll(async () => {
    await server.close();
    rmSync(data, { recursive: true });
  });

  /** `ask<Folder>('POST /study/folders', { title: '…' })`; a form goes out as it is. */
  const asker =
    (token?: string) =>
    async <Body = unknown>(endpoint: string, body?: object): Promise<{ status: number; body: Body }> => {
      const [method, path] = endpoint.split(' ');
      const isForm = body instanceof FormData;
      const answer = await fetch(`${server.url}/api/v1${path}`, {
        method,
        headers: {
          ...(!isForm && { 'content-type': 'application/json' }),
          ...(token && { authorization: `Bearer ${token}` }),
        },
        body: isForm ? body : body && JSON.stringify(body),
      });
      const text = await answer.text();
      const isJson = answer.headers.get('content-type')?.includes('json');
      return { status: answer.status, body: isJson ? JSON.parse(text) : text };
    };
  const guest = asker();

  /** A newcomer begins with what whoever only looks around gets, unless they are preparing for something. */
  async function signIn(phone = `139${String(++people).padStart(8, '0')}`, exam_category = 'just_looking') {
    await guest('POST /users/send-code', { phone });
    const { body } = await guest<Required<LoginResponse>>('POST /users/login', { phone, code: SMS_CODE });
    const ask = asker(body.access_token);
    if (body.is_new_user) await ask('POST /onboarding/profile', { exam_category });
    return { ...body, ask };
  }
  return { ...server, data, guest, signIn, asker };
}
