import { useEffect } from 'react';
import type { Flashcard } from '@/lib/api/study-items';
import { speech } from '@/lib/platform/speech';
import { spokenText } from './round';

/** There is one voice: whatever was asked for last is read. */
let reading = 0;

function stopReading() {
  reading++;
  return speech.stop();
}

async function read(card: Flashcard) {
  const stopped = stopReading();
  const mine = reading;
  await stopped;
  const text = spokenText(card);
  if (text && mine === reading) speech.say(text);
}

/** Reads each card aloud as it comes. Answers what reads it again. */
export function useCardsReadAloud(card: Flashcard | undefined) {
  useEffect(() => {
    if (!card) return;
    read(card);
    return () => {
      stopReading();
    };
  }, [card]);
  return () => {
    if (card) read(card);
  };
}
