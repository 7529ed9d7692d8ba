import { useEffect, useState } from 'react';
import { useStore } from '@/lib/store';
import { countResults, elapsedSeconds, questionState, remainingSeconds } from './answering';
import { createPractice, type Practice } from './engine';
import type { PracticeInput } from './filters';
import { normalizeAnswer } from './questions';
import type { FontSizeLevel, PracticeView, ThemeMode } from './round';
import { useQuestionNotes } from './use-question-notes';
import { useReadAloud } from './use-read-aloud';
import { useStar } from './use-star';

export type QuestionPractice = ReturnType<typeof useQuestionPractice>;

/** The practice engine of one screen, with everything that its views show and call. */
export function useQuestionPractice(input: PracticeInput, userId?: number) {
  const [practice] = useState(() => createPractice(input, userId));
  useEffect(() => {
    practice.load();
    return practice.leave;
  }, [practice]);

  const round = useStore(practice.state);
  const { items, currentIndex, practiceMode, questionResults, reviewing } = round;
  const currentItem = items[currentIndex];
  const now = useClock(practice);
  // What is handed in takes no more time.
  const settledSec = reviewing ? round.lastSettledDurationSec : null;
  const [fontSizeLevel, setFontSizeLevel] = useState<FontSizeLevel>('normal');
  const [themeMode, setThemeMode] = useState<ThemeMode>('day');

  return {
    ...practice,
    ...round,
    ...questionState(round, practiceMode),
    ...countResults(questionResults),
    ...useStar(input.bankId, items, currentItem?.id),
    ...useQuestionNotes(input.bankId, currentItem?.id),
    ...useReadAloud(practice),
    currentItem,
    correctAnswer: normalizeAnswer(currentItem?.answer),
    explainReviewMode: reviewing,
    elapsedSec: settledSec ?? elapsedSeconds(round, now),
    examRemainSec: settledSec === null ? remainingSeconds(round, now) : null,
    fontSizeLevel,
    themeMode,
    setFontSizeLevel,
    setThemeMode,
  } satisfies PracticeView;
}

/** The time, once a second. */
function useClock({ tick }: Practice) {
  const [now, setNow] = useState(Date.now);
  useEffect(() => {
    const timer = setInterval(() => {
      setNow(Date.now());
      tick();
    }, 1000);
    return () => clearInterval(timer);
  }, [tick]);
  return now;
}
