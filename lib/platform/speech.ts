import * as Speech from 'expo-speech';
import { logger } from '@/lib/logger';
import { playInSilentMode } from './audio-session';
import { maySleep, stayAwake } from './awake';

type Voice = { onStart?: () => void; language?: string; rate?: number };

const quietly = (asked: Promise<unknown>) =>
  asked.catch((error) => logger.warn('[speech] 设备不支持', error));

/** How many texts were read. One that was stopped may tell so after the next has begun. */
let count = 0;

/** Reads a text aloud. Answers true once it has come to its end, false when it was stopped or can't be read. */
async function say(text: string, voice?: Voice) {
  const mine = ++count;
  quietly(stayAwake());
  quietly(playInSilentMode());
  const isRead = await speak(text, voice);
  if (mine === count) quietly(maySleep());
  return isRead;
}

const speak = (text: string, { onStart, language = 'zh-CN', rate = 0.95 }: Voice = {}) =>
  new Promise<boolean>((resolve) => {
    Speech.speak(text.slice(0, Speech.maxSpeechInputLength), {
      language,
      rate,
      onStart,
      onDone: () => resolve(true),
      onStopped: () => resolve(false),
      onError: () => resolve(false),
    });
  });

export const speech = { say, stop: Speech.stop };
