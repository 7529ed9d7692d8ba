/*
 * Holds the state of one chat: the text being typed, the messages, and whether an answer is
 * coming. Sending adds the question and an empty answer, which the callbacks then fill piece by
 * piece. One answer runs at a time, and leaving the screen or a change of person stops it.
 */
import { useEffect, useRef, useState } from 'react';
import type { AssistantMessage, assistantAt, HelpAssistantAgent } from '@/lib/api/assistant';
import { helpApi } from '@/lib/api/help';
import { useLoad } from '@/lib/load';
import { useForgetting } from '@/lib/person';

type Ask = ReturnType<typeof assistantAt>;

/** A conversation with an assistant whose answers come piece by piece. It lasts as long as its screen. */
export function useAssistant(ask: Ask, name: string, greeting: string) {
  const usual = useLoad(helpApi.getAssistantAgent.orThrow, undefined, { once: true }).data;
  /** Who says at the start of an answer that they are speaking. */
  const [speaker, setSpeaker] = useState<HelpAssistantAgent | null>(null);
  const agent = speaker ?? usual;
  const [typed, type] = useState('');
  const [messages, setMessages] = useState<AssistantMessage[]>([]);
  const [isAnswering, setAnswering] = useState(false);
  // Made once, so all questions of this conversation carry the same id.
  const [session_id] = useState(() => `${name}-${Date.now()}-${Math.random().toString(36).slice(2, 9)}`);
  const stop = useRef(() => {});
  // Reads the ref only on leaving, so it stops the latest answer and not the one of the first
  // render.
  useEffect(() => () => stop.current(), []);
  useForgetting(() => {
    stop.current();
    setMessages([]);
    type('');
    setAnswering(false);
  });

  const first: AssistantMessage = { role: 'assistant', content: agent?.welcome_message || greeting };
  // Once something was said, the greeting stays as it was.
  const shown = messages.length ? messages : [first];

  // Works on the newest state, as several pieces may arrive before the next render.
  const changeLast = (change: (content: string) => string) =>
    setMessages((all) => [
      ...all.slice(0, -1),
      { role: 'assistant', content: change(all.at(-1)?.content ?? '') },
    ]);
  function send(text: string) {
    const message = text.trim();
    if (!message || isAnswering) return;
    // Starts from what is shown, so the first question also stores the greeting. The empty last
    // message is what changeLast fills.
    setMessages([...shown, { role: 'user', content: message }, { role: 'assistant', content: '' }]);
    type('');
    setAnswering(true);
    stop.current = ask(
      { message, history: shown, session_id },
      {
        onStart: (agent) => agent && setSpeaker(agent),
        onChunk: (piece) => changeLast((content) => content + piece),
        // The full answer is used only when no pieces came; otherwise it would stand there twice.
        onDone(answer) {
          changeLast((content) => content || answer);
          setAnswering(false);
        },
        // Keeps what had arrived and puts the reason below it.
        onError(reason) {
          changeLast((content) => (content ? `${content}\n\n（错误：${reason}）` : `抱歉，${reason}`));
          setAnswering(false);
        },
      },
    );
  }
  return { agent, messages: shown, isAnswering, typed, type, send };
}
export type Assistant = ReturnType<typeof useAssistant>;
