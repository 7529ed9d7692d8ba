/*
 * Holds the server calls around a learner's account: signing in and out, the profile, onboarding
 * and notifications. Most are built from `call`, which takes the endpoint and its options, and are
 * exported ready to use. Reads that a screen can do without are wrapped in `orElse` with a value
 * to show instead. Signing in has one step more, since its token has to be kept before later calls
 * can go out in the learner's name.
 */
import type { UserInfo } from '@/lib/person';
import type { LoginResponse } from '@/lib/sign-in/kept';
import { call, orElse, pick } from './call';
import { list, record, workedOut } from './complete';
import { clearAuthState, http } from './session';
import { upload } from './upload';

export type AppNotification = {
  id: number;
  type: 'system' | 'course' | 'agent' | 'subscription' | 'study';
  title: string;
  body: string;
  created_at: string;
  is_read: boolean;
  link: string;
};
export type PublicUserProfile = {
  id: number;
  nickname?: string;
  avatar_url?: string | null;
  user_desc?: string;
  user_badge?: string;
};
export type NotificationPage = { items: AppNotification[]; total: number; unread_count: number };
export type MiniprogramBind = { bind_token: string; expires_in?: number };
/**
 * The picture's address can only be cleared by this route, as the type admits nothing but null; a
 * new picture goes through `uploadAvatar`.
 */
type ProfileChanges = Partial<Pick<UserInfo, 'nickname' | 'user_desc' | 'daily_study_goal_minutes'>> & {
  /** Takes the learner's own picture away. */
  avatar_url?: null;
};

/** Somebody stands and waits for these. */
const soon = { timeout: 15_000 };

const signIn = call('POST /users/login', soon)<LoginResponse, { phone: string; code: string }>;

export const authApi = {
  sendCode: call('POST /users/send-code', soon)<{ success: boolean; message?: string }, { phone: string }>,
  async login(params: { phone: string; code: string }) {
    const reply = await signIn(params);
    // Waits until the token is stored, so whoever awaits `login` can make signed-in calls right
    // after it. A reply without success or without a token stores nothing and is still returned,
    // for the caller to read its message.
    if (reply.success && reply.access_token) await http.persistLoginResponse(reply);
    return reply;
  },
  fetchCurrentUser: call('GET /users/me')<UserInfo>,
  updateProfile: call('PATCH /users/me')<UserInfo, ProfileChanges>,
  uploadAvatar: upload('POST /users/me/avatar', '上传失败: ')<{ avatar_url: string }>,
  getSMSStatus: call('GET /users/sms-status')<unknown>,
  logout: clearAuthState,
  initWechatMiniprogramBind: call('POST /miniprogram/bind-app/init')<MiniprogramBind>,
};

/**
 * The literal `true` means that a profile can't be saved as half done.
 */
type Profile = { exam_category: string; onboarding_completed: true; onboarding_time: string };

export const onboardingApi = {
  getConfig: orElse('getConfig', null, call('GET /onboarding/config')<{ config?: unknown }>),
  savePersona: call('PUT /agent/persona', soon)<unknown, { identity_summary: string }>,
  saveProfile: call('POST /onboarding/profile', soon)<unknown, Profile>,
};

/**
 * Fills what a reply leaves out: three items without a total count as a total of 3, and nothing is
 * taken for unread.
 */
const notificationPage = record<NotificationPage>({
  items: list(),
  total: workedOut(({ items }) => items.length),
  unread_count: 0,
});
export const getNotifications = orElse(
  'getNotifications',
  { items: [], total: 0, unread_count: 0 },
  call('GET /users/me/notifications', { defaults: { page: 1, limit: 20 }, answer: notificationPage })<
    NotificationPage,
    { page?: number; limit?: number }
  >,
);
/**
 * Zero stands in both for a reply without the count and for a call that failed.
 */
export const getUnreadNotificationCount = orElse(
  'getUnreadNotificationCount',
  0,
  pick('unread_count', 0, call('GET /users/me/notifications/unread-count')<{ unread_count?: number }>),
);
/** Without ids, every notification counts as read. */
export const markNotificationsRead = (ids: number[] = []) =>
  call('POST /users/me/notifications/read')<unknown, { ids: number[] }>({ ids }).then(
    () => true,
    () => false,
  );
export const getUserPublicProfile = orElse(
  'getUserPublicProfile',
  null,
  call('GET /discover/users/{id}/profile')<PublicUserProfile>,
);
