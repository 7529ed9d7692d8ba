// @vitest-environment node
import { expect, test, vi } from 'vitest';
import type { UserInfo } from '@/lib/person';
import type { LoginResponse } from '@/lib/sign-in/kept';
import { testServer } from './test';

type SignedIn = Required<LoginResponse>;

const { guest, signIn, asker } = await testServer();

test('a phone number comes in with its code only, and keeps its account', async () => {
  const phone = '13800000001';
  expect(await guest('POST /users/send-code', { phone: '123' })).toMatchObject({ status: 400 });
  await guest('POST /users/send-code', { phone });
  const wrong = await guest('POST /users/login', { phone, code: '000000' });
  expect(wrong).toEqual({ status: 400, body: { detail: '验证码错误' } });
  const first = await guest<SignedIn>('POST /users/login', { phone, code: '123456' });
  expect(first.body).toMatchObject({ success: true, is_new_user: true, user: { phone } });
  const again = await guest('POST /users/login', { phone, code: '123456' });
  expect(again.status).toBe(400);
  const later = await signIn(phone);
  expect([later.is_new_user, later.user.id]).toEqual([false, first.body.user.id]);
});

test('after a few wrong codes a new one is needed', async () => {
  const phone = '13800000002';
  await guest('POST /users/send-code', { phone });
  for (let tries = 0; tries < 5; tries++) await guest('POST /users/login', { phone, code: '000000' });
  expect((await guest('POST /users/login', { phone, code: '123456' })).status).toBe(429);
});

test('a used refresh token stays good for a minute, and for no longer', async () => {
  const { refresh_token } = await signIn();
  const renewed = await guest<SignedIn>('POST /users/refresh', { refresh_token });
  expect((await asker(renewed.body.access_token)('GET /users/me')).status).toBe(200);
  expect((await guest('POST /users/refresh', { refresh_token })).status).toBe(200);
  vi.useFakeTimers({ now: Date.now() + 61_000, toFake: ['Date'] });
  expect((await guest('POST /users/refresh', { refresh_token })).status).toBe(401);
  const { refresh_token: newest } = renewed.body;
  expect((await guest('POST /users/refresh', { refresh_token: newest })).status).toBe(200);
  vi.useRealTimers();
});

test('the token alone says who asks', async () => {
  const [one, other] = [await signIn(), await signIn()];
  const me = await one.ask<UserInfo>(`GET /users/me?user_id=${other.user.id}`);
  expect(me.body.id).toBe(one.user.id);
  expect((await guest('GET /users/me')).status).toBe(401);
  expect((await asker('not.a.token')('GET /users/me')).status).toBe(401);
});
