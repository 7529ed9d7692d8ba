import type { PublicQuestionNote, QuestionBankItem } from '@/lib/api/question-banks';
import type { Verdict } from './questions';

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

/** The question on the page, as the learner has left it. */
export type CurrentQuestion = {
  /** One label, the ticked labels joined by commas, or the text being typed. */
  selectedLabel: string;
  correctAnswer: string;
  /** It has a verdict, or the round is being reviewed. */
  submitted: boolean;
  showAnswer: boolean;
  isCorrect: boolean;
  essayGraded: boolean;
  showEssayReference: boolean;
  reviewSlotUnanswered: boolean;
  currentItemFavorited: boolean;
  onSelectOption: (label: string) => void;
  onSubmitMultiChoice: () => void;
  setSelectedLabel: (text: string) => void;
  onEssayReveal: () => void;
  onEssaySelfAssess: (correct: boolean) => void;
  onToggleFavorite: () => void;
};

/** The learner's note on the question, and what others wrote. */
export type QuestionNotes = {
  currentItemNote: string;
  noteDraft: string;
  notePublicDraft: boolean;
  noteDirty: boolean;
  noteSaving: boolean;
  publicNotes: PublicQuestionNote[];
  publicNotesLoading: boolean;
  onChangeNoteDraft: (text: string) => void;
  onToggleNotePublic: () => void;
  onResetNoteDraft: () => void;
  onSaveNote: () => Promise<unknown>;
  onDeleteNote: () => Promise<unknown>;
};

export type Listening = {
  listenPlaybackState: ListenPlaybackState;
  speechHighlight: SpeechHighlight;
  toggleListenPlayPause: () => void;
  replayListenPractice: () => void;
};

export type PracticeSettings = {
  autoNextEnabled: boolean;
  fontSizeLevel: FontSizeLevel;
  themeMode: ThemeMode;
  setAutoNextEnabled: (on: boolean) => void;
  setFontSizeLevel: (level: FontSizeLevel) => void;
  setThemeMode: (mode: ThemeMode) => void;
};

/** What the practice engine gives the views to show, and to call back. */
export type PracticeView = CurrentQuestion &
  QuestionNotes &
  Listening &
  PracticeSettings & {
    items: QuestionBankItem[];
    currentIndex: number;
    currentItem: QuestionBankItem | undefined;
    selectedAnswers: SelectedAnswers;
    questionResults: QuestionResults;
    answeredCount: number;
    correctCount: number;
    wrongCount: number;
    elapsedSec: number;
    /** What is left of a timed exam, null in any other round. */
    examRemainSec: number | null;
    roundBadge: RoundBadge;
    /** A handed-in round is being looked through. */
    explainReviewMode: boolean;
    practiceMode: PracticeMode;
    goTo: (index: number) => void;
  };
