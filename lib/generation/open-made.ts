import { markNotificationsRead } from '@/lib/api/account';
import { markNodeItemCompleted } from '@/lib/api/courses';
import type { GenerateTask } from '@/lib/api/generation';
import { formatOf } from '@/lib/library/formats';
import { openContent } from '@/lib/library/open-content';
import { madeBy } from './task-types';

/** Opens what a task has made. What was made of a lesson counts there, as if it had been opened from it. */
export function openMade(task: GenerateTask) {
  const made = madeBy(task);
  if (!made) return;
  // Whoever has seen the result needs no notice of it.
  if (task.notification_id) markNotificationsRead([task.notification_id]);
  const nodeItemId = task.node_item_id ?? undefined;
  openContent(made, { nodeId: Number(task.params?.node_id) || undefined, nodeItemId });
  if (nodeItemId && !formatOf(made.content_format).isPractised)
    markNodeItemCompleted.quietly({ item_id: nodeItemId });
}
