import { onlineManager } from '@tanstack/react-query';
import { useEffect } from 'react';
import { logger } from '@/lib/logger';
import { usePerson } from '@/lib/person';
import { whenIdle } from '@/lib/platform/idle';
import { deliverKeptRounds } from './outbox';

const TRY_AGAIN_AFTER = 30_000;

/**
 * Sends the answers that practice has left on this device: at the start, once the connection returns, and now and
 * then, for a phone doesn't tell of its connection and a server can be out of reach by itself.
 */
export function useKeptAnswers() {
  const userId = usePerson()?.id;
  useEffect(() => {
    if (!userId) return;
    const deliver = () =>
      deliverKeptRounds(userId).catch((error) => logger.error('[QuestionPractice] 同步失败', error));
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
