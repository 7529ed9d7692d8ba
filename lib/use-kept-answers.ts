import { onlineManager } from '@tanstack/react-query';
import { useEffect } from 'react';
import { deliverKeptRounds } from '@/lib/practice/outbox';
import { deliverKeptReports } from '@/lib/study/kept-reports';
import { logger } from './logger';
import { usePerson } from './person';
import { whenIdle } from './platform/idle';
import { deliverKeptChoice } from './start-choice';

const TRY_AGAIN_AFTER = 30_000;

/**
 * Sends what the start, practice and study have left on this device: at the start, once the connection returns, and now and
 * then, for a phone doesn't tell of its connection and a server can be out of reach by itself.
 */
export function useKeptAnswers() {
  const userId = usePerson()?.id;
  useEffect(() => {
    if (!userId) return;
    const deliver = () => {
      for (const deliverKept of [deliverKeptChoice, deliverKeptRounds, deliverKeptReports])
        deliverKept(userId).catch((error) => logger.error('[KeptAnswers] 同步失败', error));
    };
    whenIdle(deliver);
    const timer = setInterval(deliver, TRY_AGAIN_AFTER);
    const stopListening = onlineManager.subscribe((isOnline) => {
      if (isOnline) deliver();
    });
    return () => {
      clearInterval(timer);
      stopListening();
    };
  }, [userId]);
}
