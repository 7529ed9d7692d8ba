import { randomInt } from 'node:crypto';
import type { Context } from '../context';
import { addressOf } from '../files';
import { gone, refuse } from '../route';
import type { User } from '../store';

const BIND_SECONDS = 600;
const PICTURE = /^image\/(jpeg|png|webp|gif)$/;

export function userRoutes({ route, store, accounts, files, folders, banks }: Context) {
  const shown = ({ created_at: _, exam_category: __, ...user }: User, origin: string) => ({
    ...user,
    avatar_url: addressOf(origin, user.avatar_url),
  });

  route.open('POST /users/send-code', ({ body }) => {
    accounts.sendCode(String(body.phone));
    return { success: true, message: '验证码已发送' };
  });
  route.open('POST /users/login', ({ body, origin }) => {
    const { user, isNew, ...tokens } = accounts.signIn(String(body.phone), String(body.code));
    if (isNew) {
      folders.giveStarters(user);
      banks.giveStarters(user);
    }
    return {
      success: true,
      message: isNew ? '注册成功' : '登录成功',
      ...tokens,
      user: shown(user, origin),
      is_new_user: isNew,
      default_guide_course_id: null,
    };
  });
  route.open('POST /users/refresh', ({ body, origin }) => {
    const { user, ...tokens } = accounts.refresh(String(body.refresh_token));
    return { success: true, ...tokens, user: shown(user, origin) };
  });
  route.open('GET /users/sms-status', () => ({ available: true }));

  route('GET /users/me', ({ user, origin }) => shown(user, origin));
  route('PATCH /users/me', ({ user, body, origin }) => {
    const changes: Partial<User> = {};
    if (body.nickname !== undefined) {
      const nickname = String(body.nickname).trim();
      if (!nickname || [...nickname].length > 20) refuse(400, '昵称为 1 到 20 个字');
      changes.nickname = nickname;
    }
    if (body.user_desc !== undefined) changes.user_desc = [...String(body.user_desc)].slice(0, 200).join('');
    if (body.daily_study_goal_minutes !== undefined) {
      const minutes = Number(body.daily_study_goal_minutes);
      if (!Number.isInteger(minutes) || minutes < 1 || minutes > 1440)
        refuse(400, '每日目标为 1 到 1440 分钟');
      changes.daily_study_goal_minutes = minutes;
    }
    return shown(store.users.change(user.id, changes) ?? user, origin);
  });
  route('POST /users/me/avatar', async ({ user, upload, origin }) => {
    const { file } = await upload();
    if (!PICTURE.test(file.type)) refuse(400, '请选择图片文件');
    const avatar_url = files.keep(file.name, file.bytes);
    store.users.change(user.id, { avatar_url });
    return { avatar_url: addressOf(origin, avatar_url) };
  });

  route('GET /users/me/notifications', ({ user, query }) => {
    const limit = Math.min(Number(query.limit) || 20, 100);
    const page = Math.max(Number(query.page) || 1, 1);
    return {
      items: store.notifications.where(
        { user_id: user.id },
        { newest: true, limit, offset: (page - 1) * limit },
      ),
      total: store.notifications.count({ user_id: user.id }),
      unread_count: store.notifications.count({ user_id: user.id, is_read: false }),
    };
  });
  route('GET /users/me/notifications/unread-count', ({ user }) => ({
    unread_count: store.notifications.count({ user_id: user.id, is_read: false }),
  }));
  route('POST /users/me/notifications/read', ({ user, body }) => {
    const ids = Array.isArray(body.ids) ? body.ids.map(Number) : [];
    const unread = store.notifications.where({ user_id: user.id, is_read: false });
    store.together(() => {
      for (const { id } of unread)
        if (!ids.length || ids.includes(id)) store.notifications.change(id, { is_read: true });
    });
    return { success: true };
  });

  const bindCodes = new Map<string, { user: number; until: number }>();
  route('POST /miniprogram/bind-app/init', ({ user }) => {
    const bind_token = String(randomInt(1e8)).padStart(8, '0');
    bindCodes.set(bind_token, { user: user.id, until: Date.now() + BIND_SECONDS * 1000 });
    return { bind_token, expires_in: BIND_SECONDS };
  });

  route.open('GET /discover/users/{id}/profile', ({ params, origin }) => {
    const { id, nickname, avatar_url, user_desc } = store.users.get(params.id) ?? gone('用户不存在');
    return { id, nickname, avatar_url: addressOf(origin, avatar_url), user_desc, user_badge: '' };
  });
}
