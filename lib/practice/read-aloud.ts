import type { QuestionBankItem } from '@/lib/api/question-banks';
import { speech } from '@/lib/platform/speech';
import { createStore } from '@/lib/store';
import { stripHtmlForPreview } from './preview-text';
import { isEssayQuestionItem, normalizeAnswer } from './questions';

/** What is being read aloud; `optionLabel` names the option of `correctOption`. */
export type SpeechHighlight = {
  phase: 'idle' | 'stem' | 'options' | 'correctOption' | 'essayAnswer';
  optionLabel?: string;
};
export type ListenPlaybackState = 'idle' | 'playing' | 'paused';

type Spoken = { text: string; highlight: SpeechHighlight };

/** What is read of a question, piece by piece, each with the place on the page that it belongs to. */
export function spokenParts(item: QuestionBankItem, correctOnly: boolean): Spoken[] {
  const stem = stripHtmlForPreview(item.question);
  const options = item.options ?? [];
  const rest = correctOnly ? correctPart(item) : optionsPart(options);
  if (rest) return [{ text: stem, highlight: { phase: 'stem' } } as const, rest].filter(({ text }) => text);
  const answer = stripHtmlForPreview(item.answer);
  const text = answer ? `${stem}。参考答案：${answer}` : stem;
  return text ? [{ text, highlight: { phase: 'stem' } }] : [];
}

const optionsPart = (options: NonNullable<QuestionBankItem['options']>): Spoken | null =>
  options.length
    ? {
        text: `选项：${options.map(({ label, text }) => `${label}，${text ?? ''}`).join('。')}`,
        highlight: { phase: 'options' },
      }
    : null;

function correctPart(item: QuestionBankItem): Spoken {
  const reference = `本题参考答案：${stripHtmlForPreview(item.answer)}`;
  if (isEssayQuestionItem(item)) return { text: reference, highlight: { phase: 'essayAnswer' } };
  const optionLabel = normalizeAnswer(item.answer);
  const correct = item.options?.find(({ label }) => normalizeAnswer(label) === optionLabel);
  if (!correct) return { text: reference, highlight: { phase: 'options' } };
  return {
    text: `本题应该选 ${correct.label.trim()}。${correct.text?.trim() ?? ''}`,
    highlight: { phase: 'correctOption', optionLabel },
  };
}

type ReaderState = { listenPlaybackState: ListenPlaybackState; speechHighlight: SpeechHighlight };
const IDLE: ReaderState = { listenPlaybackState: 'idle', speechHighlight: { phase: 'idle' } };

/**
 * Reads one question at a time, and tells `onRead` when it has come to its end. Whatever an earlier reading still
 * reports changes nothing.
 */
export function createReader(onRead: () => void) {
  const state = createStore(IDLE);
  let reading = 0;

  function stop(paused = false) {
    reading++;
    state.set(paused ? { ...IDLE, listenPlaybackState: 'paused' } : IDLE);
    return speech.stop();
  }

  async function read(item: QuestionBankItem, correctOnly: boolean) {
    const stopped = stop();
    const mine = reading;
    await stopped;
    let isRead = false;
    for (const { text, highlight } of spokenParts(item, correctOnly)) {
      if (mine !== reading) return;
      const onStart = () => {
        if (mine === reading) state.set({ listenPlaybackState: 'playing', speechHighlight: highlight });
      };
      isRead = await speech.say(text, { onStart });
      if (mine !== reading) return;
      if (!isRead) break;
    }
    state.set(IDLE);
    if (isRead) onRead();
  }
  return { state, read, stop };
}
