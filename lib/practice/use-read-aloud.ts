import { useIsFocused } from 'expo-router';
import { useEffect, useState } from 'react';
import { useStore } from '@/lib/store';
import type { Practice } from './engine';
import { createReader } from './read-aloud';
import { settlementShown } from './round';

/** Reads each question aloud while the learner practises by listening. */
export function useReadAloud(practice: Practice) {
  const round = useStore(practice.state);
  const [reader] = useState(() => createReader(() => practice.moveOn('reading')));
  const { listenPlaybackState, speechHighlight } = useStore(reader.state);
  const [listenReadCorrectOnly, setListenReadCorrectOnly] = useState(false);
  const isInFront = useIsFocused();
  const isListening = isInFront && round.practiceMode === 'listen' && settlementShown(round) === null;
  const item = isListening ? round.items[round.currentIndex] : undefined;

  useEffect(() => {
    if (!item) return;
    reader.read(item, listenReadCorrectOnly);
    return () => {
      reader.stop();
    };
  }, [reader, item, listenReadCorrectOnly]);

  const replayListenPractice = () => {
    if (item) reader.read(item, listenReadCorrectOnly);
  };
  return {
    listenPlaybackState,
    speechHighlight,
    listenReadCorrectOnly,
    setListenReadCorrectOnly,
    replayListenPractice,
    toggleListenPlayPause: () =>
      listenPlaybackState === 'playing' ? reader.stop(true) : replayListenPractice(),
  };
}
