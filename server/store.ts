import { join } from 'node:path';
import type { UserInfo } from '@/lib/person';
import { appCollections } from './apps/records';
import { articleCollections } from './articles/records';
import { bankCollections } from './banks/records';
import { channelCollections } from './channels/records';
import { chatCollections } from './chat/records';
import { now } from './clock';
import { driveCollections } from './cloud-drive/records';
import { courseCollections } from './courses/records';
import { examCollections } from './exams/records';
import { generationCollections } from './generation/records';
import { groupCollections } from './groups/records';
import { homeCollections } from './home/records';
import { libraryCollections } from './library/records';
import { planCollections } from './plans/records';
import { openRecords, type Stored } from './records';
import { requestCollections } from './requests/records';
import { scheduleCollections } from './schedules/records';
import { sharingCollections } from './sharing/records';
import { studyCollections } from './study/records';
import { supportCollections } from './support/records';

export type User = UserInfo & {
  phone: string;
  user_desc: string;
  daily_study_goal_minutes: number;
  exam_category?: string;
  identity_summary?: string;
  /** Whoever they last chose to make something for them. */
  model: string | null;
  created_at: string;
};
/** The one that it `replaces` is that for which it was given. */
export type RefreshToken = Stored & { user_id: number; hash: string; until: number; replaces?: number };
export type Notification = Stored & {
  user_id: number;
  type: 'system' | 'course' | 'agent' | 'subscription' | 'study';
  title: string;
  body: string;
  link: string;
  is_read: boolean;
  created_at: string;
};

export type Store = ReturnType<typeof openStore>;

/** Everything the server keeps, by kind. */
export function openStore(data: string) {
  const records = openRecords(join(data, 'records.db'));
  const { collection, ...whole } = records;
  return {
    ...whole,
    users: collection<User>('users', 'phone').with({
      avatar_url: null,
      user_desc: '',
      has_bindwechat: false,
      model: null,
      daily_study_goal_minutes: 30,
      created_at: now,
    }),
    refreshTokens: collection<RefreshToken>('refresh_tokens', 'hash', 'user_id', 'replaces'),
    notifications: collection<Notification>('notifications', 'user_id').with({
      link: '',
      is_read: false,
      created_at: now,
    }),
    /** The areas whose seeds this folder has. */
    planted: collection<Stored & { area: string }>('planted'),
    ...bankCollections(records),
    ...libraryCollections(records),
    ...courseCollections(records),
    ...generationCollections(records),
    ...supportCollections(records),
    ...sharingCollections(records),
    ...driveCollections(records),
    ...studyCollections(records),
    ...homeCollections(records),
    ...channelCollections(records),
    ...articleCollections(records),
    ...chatCollections(records),
    ...requestCollections(records),
    ...appCollections(records),
    ...scheduleCollections(records),
    ...examCollections(records),
    ...planCollections(records),
    ...groupCollections(records),
  };
}
