import { onlineManager } from '@tanstack/react-query';
import { useEffect, useState } from 'react';
import { AppState } from 'react-native';
import { getSessionCards, getSessionMessages } from '@/lib/api/chat';
import { loadable } from '@/lib/api/loadable';
import { forgetLoaded } from '@/lib/load';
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

/** A conversation that lives as long as its screen. */
export function useConversation(opening: Omit<Opening, 'read'>) {
  const { sessionId } = opening;
  const [conversation] = useState(() =>
    openConversation({ ...opening, read: () => storedMessages({ session: sessionId }) }),
  );
  useEffect(() => {
    const end = conversation.start();
    const stopListening = onlineManager.subscribe(conversation.wake);
    const appState = AppState.addEventListener('change', conversation.wake);
    return () => {
      end();
      stopListening();
      appState.remove();
      // It has grown since, and is read anew the next time.
      forgetLoaded(storedMessages, { session: sessionId });
    };
  }, [conversation, sessionId]);
  return conversation;
}
