import { onlineManager } from '@tanstack/react-query';
import { useEffect, useState } from 'react';
import { AppState } from 'react-native';
import { getSessionCards, getSessionMessages } from '@/lib/api/chat';
import { loadable } from '@/lib/api/loadable';
import { forgetLoaded } from '@/lib/load';
import { forgetWithPerson } from '@/lib/person';
import { type Opening, openConversation } from './conversation';
import { messagesFrom } from './messages';

/** What was said in a conversation before; nothing in a new one. */
export const storedMessages = loadable('chat messages', async ({ session }: { session: string }) => {
  const [messages, cards] = await Promise.all([
    getSessionMessages.orThrow({ session }),
    getSessionCards.orThrow({ session }),
  ]);
  return messagesFrom(messages, cards);
});

/** Conversations that were left before their reply had ended, by the assistant that writes it. */
export const unheard = new Map<number | null, string>();
forgetWithPerson(() => unheard.clear());

/** A conversation that lives as long as its screen. */
export function useConversation(opening: Omit<Opening, 'read'>) {
  const { sessionId, joinId } = opening;
  const [conversation] = useState(() =>
    openConversation({ ...opening, read: () => storedMessages({ session: sessionId }) }),
  );
  useEffect(() => {
    const end = conversation.start();
    if (unheard.get(joinId) === sessionId) unheard.delete(joinId);
    const stopListening = onlineManager.subscribe(conversation.wake);
    const appState = AppState.addEventListener('change', conversation.wake);
    return () => {
      if (conversation.isWaiting()) unheard.set(joinId, sessionId);
      end();
      stopListening();
      appState.remove();
      // It has grown since, and is read anew the next time.
      forgetLoaded(storedMessages, { session: sessionId });
    };
  }, [conversation, sessionId, joinId]);
  return conversation;
}
