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

test('a refresh token stays good until one that was given for it is used', async () => {
  const { refresh_token } = await signIn();
  const renew = async (refresh_token: string) => {
    const { status, body } = await guest<SignedIn>('POST /users/refresh', { refresh_token });
    return { status, ...body };
  };
  const lost = await renew(refresh_token);
  vi.useFakeTimers({ now: Date.now() + 24 * 3600_000, toFake: ['Date'] });
  const arrived = await renew(refresh_token);
  expect((await asker(arrived.access_token)('GET /users/me')).status).toBe(200);
  expect((await renew(arrived.refresh_token)).status).toBe(200);
  for (const old of [refresh_token, lost.refresh_token]) expect((await renew(old)).status).toBe(401);
  expect((await renew(arrived.refresh_token)).status).toBe(200);
  vi.useRealTimers();
});

test('the token alone says who asks', async () => {
  const [one, other] = [await signIn(), await signIn()];
  const me = await one.ask<UserInfo>(`GET /users/me?user_id=${other.user.id}`);
  expect(me.body.id).toBe(one.user.id);
  expect((await guest('GET /users/me')).status).toBe(401);
  expect((await asker('not.a.token')('GET /users/me')).status).toBe(401);
});
