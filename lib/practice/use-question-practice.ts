import { onlineManager } from '@tanstack/react-query';
import { useEffect, useState } from 'react';
import { AppState } from 'react-native';
import { useIsGuest } from '@/lib/person';
import { useStore } from '@/lib/store';
import { type FontSizeLevel, type ThemeMode, USUAL_MODES } from '@/lib/study/look';
import { useColorScheme } from '@/lib/theme/use-theme';
import { createPractice, type Practice } from './engine';
import type { PracticeInput } from './filters';
import { normalizeAnswer } from './questions';
import {
  countResults,
  elapsedSeconds,
  markAt,
  questionState,
  remainingSeconds,
  scoreOf,
  settlementShown,
  shownPlaces,
} from './round';
import { useQuestionNotes } from './use-question-notes';
import { useReadAloud } from './use-read-aloud';
import { useStar } from './use-star';

/** What the practice engine gives the views to show, and to call back. */
export type QuestionPractice = ReturnType<typeof useQuestionPractice>;

/** The practice engine of one screen. */
export function useQuestionPractice(input: PracticeInput, userId?: number) {
  const [practice] = useState(() => createPractice(input, userId));
  useEffect(() => {
    practice.load();
    // From the background the app may never come back, nor a page that is closed.
    const background = AppState.addEventListener('change', (state) => {
      if (state === 'background') practice.savePosition();
    });
    return () => {
      background.remove();
      practice.leave();
    };
  }, [practice]);

  const isGuest = useIsGuest();
  useEffect(() => {
    // What failed for the want of a sign-in, or of a connection, is tried again once that is there.
    const tryAgain = (isReady: boolean) => {
      if (isReady && practice.state.get().error) practice.retry();
    };
    tryAgain(!isGuest);
    return onlineManager.subscribe(tryAgain);
  }, [practice, isGuest]);

  const round = useStore(practice.state);
  const currentItem = round.items[round.currentIndex] ?? undefined;
  const places = shownPlaces(round);
  const now = useClock(practice);
  const [fontSizeLevel, setFontSizeLevel] = useState<FontSizeLevel>('normal');
  const [chosenMode, setThemeMode] = useState<ThemeMode>();
  const usualMode = USUAL_MODES[useColorScheme()];

  return {
    ...practice,
    ...round,
    ...questionState(round, round.practiceMode),
    ...countResults(round),
    ...useStar(input.bankId, round),
    ...useQuestionNotes(input.bankId, currentItem?.id),
    ...useReadAloud(practice),
    /** What guests do is gone with the page. */
    keepsAnswers: userId !== undefined,
    currentItem,
    /** Where the round's questions stand in `items`, without those that the learner has hidden. */
    places,
    markAt: (place: number) => markAt(round, place),
    ...scoreOf(round),
    correctAnswer: normalizeAnswer(currentItem?.answer),
    pendingSettlementElapsedSec: settlementShown(round),
    elapsedSec: elapsedSeconds(round, now),
    /** What is left of a timed exam, null in any other round. */
    examRemainSec: remainingSeconds(round, now),
    fontSizeLevel,
    themeMode: chosenMode ?? usualMode,
    setFontSizeLevel,
    setThemeMode,
  };
}

/** The time, once a second. */
function useClock({ now, tick }: Practice) {
  const [time, setTime] = useState(now);
  useEffect(() => {
    const timer = setInterval(() => {
      setTime(now());
      tick();
    }, 1000);
    return () => clearInterval(timer);
  }, [now, tick]);
  return time;
}
