/*
 * Polls for tasks once a person is known, and keeps the completion modal mounted while a task is
 * active or there is news to tell.
 */
import { useEffect } from 'react';
import { later } from '@/components/ui';
import { IS_ANDROID_TEMP } from '@/lib/build';
import { taskNews } from '@/lib/generation/news';
import { generateTasksStore, isActive } from '@/lib/generation/tasks';
import { usePerson } from '@/lib/person';
import { whenIdle } from '@/lib/platform/idle';
import { useStore } from '@/lib/store';

const CompletionModal = later(() => import('./CompletionModal'));

/** Tells what became of the learner's tasks, on whatever screen they are by then. */
export function TaskNews() {
  const id = usePerson()?.id;
  // Depends on the id, so a change of person polls again, and without one there is no poll.
  useEffect(() => {
    if (id && !IS_ANDROID_TEMP) whenIdle(generateTasksStore.poll);
  }, [id]);
  const isMaking = useStore(generateTasksStore)?.some(isActive);
  const hasNews = useStore(taskNews).length > 0;
  return isMaking || hasNews ? <CompletionModal /> : null;
}
