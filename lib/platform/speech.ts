import * as Speech from 'expo-speech';

type Voice = { onStart?: () => void; language?: string; rate?: number };

/** Reads a text aloud. Answers true once it has come to its end, false when it was stopped or can't be read. */
const say = (text: string, { onStart, language = 'zh-CN', rate = 0.95 }: Voice = {}) =>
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
