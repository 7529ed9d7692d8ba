import { useEffect, useEffectEvent } from 'react';
import type { GenerateTask } from '@/lib/api/generation';
import { generateTasksStore } from './tasks';

/** For screens that show results: tells of each task that is finished while they stand. */
export function useTaskCompleted(listener: (task: GenerateTask) => void) {
  const tell = useEffectEvent(listener);
  useEffect(() => generateTasksStore.onCompleted((task) => tell(task)), []);
}
