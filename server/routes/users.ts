/*
 * Covers signing in, the profile and its picture, notifications, linking the mini program, and the
 * public view of other users. `accounts` deals with codes and tokens; the handlers add what
 * belongs to the answer and shape the user with `shown`. Picture files are tied to the user row:
 * whenever the address there is replaced or cleared, the old file is handed to `leftovers`.
 * Linking takes two calls, one that issues a code and one that redeems it, which share the map
 * `bindCodes`.
 */
import { randomInt } from 'node:crypto';
import type { MiniprogramBind, NotificationPage, PublicUserProfile } from '@/lib/api/account';
import type { Course } from '@/lib/api/courses';
import type { UserInfo } from '@/lib/person';
import type { LoginResponse } from '@/lib/sign-in/kept';
import { firstCharacters } from '@/lib/text';
import type { Context } from '../context';
import { addressOf } from '../files';
import { gone, refuse } from '../refusal';
import type { Sent } from '../sent';
import { type Shown, without } from '../shown';
import type { User } from '../store';

const BIND_SECONDS = 600;
const PICTURE = /^image\/(jpeg|png|webp|gif)$/;
const LARGEST_AVATAR = 5 * 1024 ** 2;
const NICKNAME_LENGTH = 50;
const LONGEST_INTRODUCTION = 2000;
const MOST_MINUTES = 24 * 60;

export function userRoutes({ route, store, accounts, files, leftovers, folders, courses }: Context) {
  // Fields that clients don't get are dropped here, and the stored picture address is completed
  // with the origin of the request.
  const shown = (user: User, origin: string): Shown<UserInfo> => ({
    ...without(user, 'created_at', 'exam_category', 'identity_summary', 'model'),
    avatar_url: addressOf(origin, user.avatar_url),
  });

  route.open('POST /users/send-code')<{ success: boolean; message: string }>(({ body }) => {
    accounts.sendCode(body.text('phone') ?? '');
    return { success: true, message: '验证码已发送' };
  });
  // A newcomer comes with everything that newcomers get, or not at all.
  route.open('POST /users/login')<LoginResponse>(({ body, origin }) =>
    store.together(() => {
      const { user, isNew, ...tokens } = accounts.signIn(body.text('phone') ?? '', body.text('code') ?? '');
      // Both gifts depend on `isNew`, so signing in again doesn't hand them out twice.
      if (isNew) folders.giveStarters(user);
      return {
        success: true,
        message: isNew ? '注册成功' : '登录成功',
        ...tokens,
        user: shown(user, origin),
        is_new_user: isNew,
        default_guide_course_id: isNew ? courses.giveGuide(user) : null,
      };
    }),
  );
  route.open('POST /users/refresh')<LoginResponse>(({ body, origin }) => {
    const { user, ...tokens } = accounts.refresh(body.text('refresh_token') ?? '');
    return { success: true, ...tokens, user: shown(user, origin) };
  });
  route.open('GET /users/sms-status')<{ available: boolean }>(() => ({ available: true }));

  route('GET /users/me')<UserInfo>(({ user, origin }) => shown(user, origin));
  route('PATCH /users/me')<UserInfo>(({ user, body, origin }) => {
    const changed = store.users.change(user.id, profileChanges(body)) ?? user;
    // The file is let go only after the row no longer points to it, and only if this request
    // removed the picture.
    if (user.avatar_url && !changed.avatar_url) leftovers.release(user.avatar_url);
    return shown(changed, origin);
  });
  route('POST /users/me/avatar')<{ avatar_url: string }>(async ({ user, upload, origin }) => {
    // The type is checked in the callback, which either returns the allowed size or refuses the
    // upload.
    const { file } = await upload(({ type }) =>
      PICTURE.test(type) ? LARGEST_AVATAR : refuse(400, '请选择图片文件'),
    );
    const avatar_url = files.keep(file.name, file, file.type);
    // The row gets the new address before the old file is released, so it never points to a
    // picture that was given up.
    store.users.change(user.id, { avatar_url });
    if (user.avatar_url) leftovers.release(user.avatar_url);
    return { avatar_url: origin + avatar_url };
  });

  route('GET /users/me/notifications')<NotificationPage>(({ user, query }) => ({
    items: store.notifications
      .where({ user_id: user.id }, { newest: true, ...query.slice(20, 100) })
      .map((item) => without(item, 'user_id')),
    total: store.notifications.count({ user_id: user.id }),
    unread_count: store.notifications.count({ user_id: user.id, is_read: false }),
  }));
  route('GET /users/me/notifications/unread-count')<{ unread_count: number }>(({ user }) => ({
    unread_count: store.notifications.count({ user_id: user.id, is_read: false }),
  }));
  route('POST /users/me/notifications/read')(({ user, body }) => {
    const ids = body.ids('ids');
    const unread = store.notifications.where({ user_id: user.id, is_read: false });
    store.together(() => {
      // An empty list means all of them. Ids that belong to someone else have no effect, as only
      // the user's own unread rows are gone through.
      for (const { id } of unread)
        if (!ids.length || ids.includes(id)) store.notifications.change(id, { is_read: true });
    });
    return { success: true };
  });

  // The codes live only in the memory of this process: after a restart the learner has to ask for
  // a new one.
  const bindCodes = new Map<string, { user: number; until: number }>();
  route('POST /miniprogram/bind-app/init')<MiniprogramBind>(({ user }) => {
    // A new code replaces earlier ones of the same user, so at most one is valid per user.
    // Deleting from a Map while looping over it is allowed.
    for (const [code, { user: owner }] of bindCodes) if (owner === user.id) bindCodes.delete(code);
    // Kept as text, because leading zeros count: 42 becomes 00000042.
    const bind_token = String(randomInt(1e8)).padStart(8, '0');
    bindCodes.set(bind_token, { user: user.id, until: Date.now() + BIND_SECONDS * 1000 });
    return { bind_token, expires_in: BIND_SECONDS };
  });
  /** What the mini program asks when the learner has typed the code there. */
  route.open('POST /miniprogram/bind-app/confirm')(({ body }) => {
    const code = body.text('bind_token') ?? '';
    // An unknown code gets an end of 0, which is always past, so it is refused in the same way as
    // an expired one.
    const { user = 0, until = 0 } = bindCodes.get(code) ?? {};
    if (until < Date.now()) refuse(409, '绑定码已失效，请重新获取');
    // Removed before the user is changed, so each code works once.
    bindCodes.delete(code);
    store.users.change(user, { has_bindwechat: true });
    return { success: true };
  });

  route.open('GET /discover/users/{id}/courses')<Course[]>(({ user, params, query, origin }) =>
    courses.listed(
      store.courses.where(
        { user_id: params.id, is_public: true, status: 'published', forked_from_id: null },
        { newest: true, ...query.slice(50) },
      ),
      user,
      origin,
    ),
  );
  route.open('GET /discover/users/{id}/profile')<PublicUserProfile>(({ params, origin }) => {
    const { id, nickname, avatar_url, user_desc } = store.users.get(params.id) ?? gone('用户不存在');
    return {
      id,
      nickname,
      avatar_url: addressOf(origin, avatar_url),
      user_desc: user_desc ?? '',
      user_badge: '',
    };
  });
}

function profileChanges(body: Sent): Partial<User> {
  const nickname = body.text('nickname');
  // Spreading counts code points, so an emoji outside the basic plane is one character and not
  // two. A nickname that wasn't sent passes with length 0, an empty one is refused.
  if (nickname === '' || [...(nickname ?? '')].length > NICKNAME_LENGTH)
    refuse(400, `昵称为 1 到 ${NICKNAME_LENGTH} 个字`);
  const minutes = body.count('daily_study_goal_minutes');
  // A goal that wasn't sent counts as 1 here and passes; 1440 is the highest that does.
  if (minutes === 0 || (minutes ?? 1) > MOST_MINUTES) refuse(400, `每日目标为 1 到 ${MOST_MINUTES} 分钟`);
  const user_desc = body.text('user_desc');
  // An introduction that is too long is cut, not refused, and an empty one stays empty, so it can
  // be cleared. Fields that weren't sent remain undefined.
  return {
    nickname,
    daily_study_goal_minutes: minutes,
    user_desc: user_desc && firstCharacters(user_desc, LONGEST_INTRODUCTION),
    // A picture comes as a file, and only leaves by this way.
    avatar_url: body.textOrNone('avatar_url') === null ? null : undefined,
  };
}
