/*
 * Asks a help assistant at a given endpoint and turns its stream of events into four callbacks.
 * `assistantAt` is called once with the endpoint, and the function it gives back once for each
 * question. Pieces go to the listener as they come and are also joined, so the end can hand over
 * the whole answer.
 */
import { ApiError } from './error';
import { listen } from './events';
import type { Endpoint } from './path';

/** Who answers. */
export type HelpAssistantAgent = {
  name?: string;
  avatar_url?: string | null;
  emoji?: string | null;
  welcome_message?: string | null;
};
export type AssistantMessage = { role: 'user' | 'assistant'; content: string };
type AssistantStreamEvent =
  | { type: 'start'; agent?: HelpAssistantAgent }
  | { type: 'content'; content?: string }
  | { type: 'done'; full_answer?: string }
  | { type: 'error'; error?: string };

type Question = {
  message: string;
  /** What was said before. */
  history?: AssistantMessage[];
  session_id: string;
};
type Listener = {
  onStart?: (agent: HelpAssistantAgent | null) => void;
  /** The next piece of the answer. */
  onChunk?: (piece: string) => void;
  /** The whole answer. */
  onDone?: (answer: string) => void;
  onError?: (message: string) => void;
};

/** An assistant whose answer arrives piece by piece. Asking it answers how to stop it. */
export const assistantAt =
  (endpoint: Endpoint) =>
  (question: Question, { onStart, onChunk, onDone, onError }: Listener) => {
    // Belongs to one question, so two that run side by side don't mix their answers.
    let answer = '';
    return listen<AssistantStreamEvent>(
      endpoint,
      { history: [], ...question },
      { user: 'body' },
      {
        onEvent(event) {
          if (event.type === 'start') onStart?.(event.agent ?? null);
          else if (event.type === 'done') answer = event.full_answer || answer;
          else if (event.type === 'error') throw new ApiError(event.error || '未知错误');
          else if (event.type === 'content' && event.content) {
            // Joined before the listener is called, and pieces without text reach neither.
            answer += event.content;
            onChunk?.(event.content);
          }
        },
        onDone: () => onDone?.(answer),
        onError,
      },
    );
  };
