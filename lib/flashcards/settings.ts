import type { Flashcard } from '@/lib/api/study-items';
import type { FontSizeLevel, ThemeMode } from '@/lib/study/look';

/** How the learner wants the cards. It lasts as long as the page is open. */
export type FlashcardSettings = {
  autoFlipEnabled: boolean;
  showHintOnFront: boolean;
  showHintOnBack: boolean;
  showExplanationOnBack: boolean;
  fontSize: FontSizeLevel;
  themeMode: ThemeMode;
};

export const DEFAULT_SETTINGS: FlashcardSettings = {
  autoFlipEnabled: false,
  showHintOnFront: false,
  showHintOnBack: true,
  showExplanationOnBack: true,
  fontSize: 'normal',
  themeMode: 'day',
};

const noteOf = (label: string, text?: string | null) => (text?.trim() ? [`${label}：${text.trim()}`] : []);

/** What stands under either side of a card. A hint is on one of them only. */
export function notesOf(card: Flashcard, settings: FlashcardSettings) {
  const { showHintOnFront, showHintOnBack, showExplanationOnBack } = settings;
  const hint = noteOf('提示', card.hint);
  const explanation = noteOf('解析', card.explanation);
  return {
    front: showHintOnFront ? hint : [],
    back: [
      ...(showHintOnBack && !showHintOnFront ? hint : []),
      ...(showExplanationOnBack ? explanation : []),
    ],
  };
}
