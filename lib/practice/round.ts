/** How a question was answered; one without a verdict is still open. */
export type Verdict = 'correct' | 'wrong';

/** Answers and verdicts go by the place of a question in the round, not by its id. */
export type QuestionResults = Record<number, Verdict | undefined>;
export type SelectedAnswers = Record<number, string | undefined>;

/** Where a round stands: none, being answered, handed in just now, or an earlier one shown again. */
export type RoundBadge = 'none' | 'current_in_progress' | 'current_submitted' | 'last_submitted_summary';

/** Answering, answers shown at once, or questions read aloud. */
export type PracticeMode = 'normal' | 'memorize' | 'listen';

export type FontSizeLevel = 'small' | 'normal' | 'large' | 'xlarge';
export type ThemeMode = 'day' | 'night' | 'eye';

export type ListenPlaybackState = 'idle' | 'playing' | 'paused';

/** What is being read aloud; `optionLabel` names the option of `correctOption`. */
export type SpeechHighlight = {
  phase: 'idle' | 'stem' | 'options' | 'correctOption' | 'essayAnswer';
  optionLabel?: string;
};
