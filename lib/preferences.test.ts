import { expect, test } from 'vitest';
import { storage } from './platform/storage';
import { clearKept } from './preferences';

test('clearing signs nobody out, and drops nothing that is still to be sent', async () => {
  const stays = ['secure.refresh_token', 'user_info', 'quorvel_device_id', 'study_report_v1:7:1'];
  for (const key of [...stays, 'home_kept', 'feedback_draft_general']) await storage.setItem(key, 'x');
  await clearKept();
  expect((await storage.getAllKeys()).filter((key) => key !== 'hidden_content_ids_v1').sort()).toEqual(
    stays.sort(),
  );
});
