import { createStore } from '@/lib/store';
import { localId } from './messages';

/** Something that happened in a conversation, by the name of the event. */
export type ChatEventLogEntry = { id: string; type: string; message: string; timestamp: Date };

const LONGEST = 200;

/** What has happened in a conversation since something was last said, for whoever looks into it. */
export function openEventLog() {
  const entries = createStore<ChatEventLogEntry[]>([]);
  return {
    entries,
    note(type: string, message: unknown) {
      const before = entries.get();
      // A reply comes in many pieces, and is one thing that happens.
      if (type === 'token' && before.at(-1)?.type === type) return;
      const text = String(message || type).slice(0, LONGEST);
      entries.set([...before, { id: localId(), type, message: text, timestamp: new Date() }]);
    },
    clear: () => entries.set([]),
  };
}
export type EventLog = ReturnType<typeof openEventLog>;
