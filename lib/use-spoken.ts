import { useEffect } from 'react';
import { speech } from '@/lib/platform/speech';

type Voice = Parameters<typeof speech.say>[1];

/** There is one voice: whatever was asked for last is read. */
let reading = 0;

function stopReading() {
  reading++;
  return speech.stop();
}

async function read(text: string, voice?: Voice) {
  const stopped = stopReading();
  const mine = reading;
  await stopped;
  if (text.trim() && mine === reading) speech.say(text.trim(), voice);
}

/**
 * Reads aloud what is shown, each time as another thing comes; `id` tells them apart, and without one nothing is read
 * by itself. Answers what reads it again.
 */
export function useSpoken(text: string, id: number | undefined, voice?: Voice) {
  // biome-ignore lint/correctness/useExhaustiveDependencies: read once for each.
  useEffect(() => {
    if (id !== undefined) read(text, voice);
    return () => {
      stopReading();
    };
  }, [id]);
  return () => {
    read(text, voice);
  };
}
