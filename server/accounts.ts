import { createHash, randomBytes, randomInt } from 'node:crypto';
import { refuse } from './refusal';
import type { Store, User } from './store';

const REFRESH_DAYS = 60;
const CODE_MINUTES = 5;
const CODE_TRIES = 5;

type Settings = { fixedCode?: string; sign: (userId: number) => string };
type Sent = { code: string; at: number; tries: number };

/** Who may come in: SMS codes, and the tokens that they are exchanged for. */
export function openAccounts(store: Store, { fixedCode, sign }: Settings) {
  const sent = new Map<string, Sent>();
  const hashOf = (token: string) => createHash('sha256').update(token).digest('hex');

  function tokensFor(user: User, replaces?: number) {
    const refresh_token = randomBytes(32).toString('base64url');
    const until = Date.now() + REFRESH_DAYS * 24 * 3600_000;
    store.refreshTokens.add({ user_id: user.id, hash: hashOf(refresh_token), until, replaces });
    return { access_token: sign(user.id), refresh_token };
  }

  return {
    sendCode(phone: string) {
      if (!/^1[3-9]\d{9}$/.test(phone)) refuse(400, '请输入正确的手机号');
      const before = sent.get(phone);
      if (!fixedCode && before && Date.now() - before.at < 60_000)
        refuse(429, '验证码发送太频繁，请稍后再试');
      const code = fixedCode ?? String(randomInt(1e6)).padStart(6, '0');
      sent.set(phone, { code, at: Date.now(), tries: 0 });
      if (!fixedCode) console.log(`验证码 ${phone}: ${code}`);
    },

    signIn(phone: string, code: string) {
      const waiting = sent.get(phone);
      if (!waiting || Date.now() - waiting.at > CODE_MINUTES * 60_000)
        refuse(400, '验证码已过期，请重新获取');
      if (++waiting.tries > CODE_TRIES) refuse(429, '错误次数过多，请重新获取验证码');
      if (code !== waiting.code) refuse(400, '验证码错误');
      store.afterwards(() => sent.delete(phone));
      const known = store.users.first({ phone });
      const user = known ?? newUser(store, phone);
      return { ...tokensFor(user), user, isNew: !known };
    },

    /** A lost answer costs nobody the sign-in: a token stays good until one that was given for it is used. */
    refresh(token: string) {
      const kept = store.refreshTokens.first({ hash: hashOf(token) });
      const user = kept && kept.until > Date.now() ? store.users.get(kept.user_id) : undefined;
      if (!kept || !user) refuse(401, '登录已过期，请重新登录');
      const { id, replaces } = kept;
      if (replaces) {
        store.refreshTokens.remove(replaces);
        for (const other of store.refreshTokens.where({ replaces }))
          if (other.id !== id) store.refreshTokens.remove(other.id);
      }
      return { ...tokensFor(user, id), user };
    },
  };
}

export type Accounts = ReturnType<typeof openAccounts>;

export function newUser(store: Store, phone: string, more: Partial<User> = {}): User {
  const user = store.users.add({
    phone,
    nickname: `学员${phone.slice(-4)}`,
    ...more,
  });
  const displayed = String(100_000 + user.id);
  return store.users.change(user.id, { uid: displayed, user_displayid: displayed }) ?? user;
}
