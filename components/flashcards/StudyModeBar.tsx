/*
 * Draws how far a round has come as a thin strip, with a row of tabs for the way of studying
 * beneath it. It keeps no state: position and mode come from the study object, colours from the
 * study look. A press hands the tab's value to changeMode, and the highlight moves once the study
 * comes back with the new mode.
 */
import { StyleSheet, Text, View } from 'react-native';
import { Column, Tap } from '@/components/ui';
import type { StudyMode } from '@/lib/flashcards/round';
import type { FlashcardStudy } from '@/lib/flashcards/use-flashcard-study';
import { useStudyLook } from '@/lib/study/look';

const MODES: { value: StudyMode; label: string }[] = [
  { value: 'normal', label: '学习' },
  { value: 'memorize', label: '背卡' },
  { value: 'listen', label: '听卡' },
];

/** How far the round is, and how its cards are studied. */
export function StudyModeBar({ study }: { study: FlashcardStudy }) {
  const { borderColor, iconColor, accentText, themePrimary } = useStudyLook();
  const { cards, currentIndex, studyMode, changeMode } = study;
  // currentIndex counts from 0, so one is added: index 2 of 12 cards gives 100 * 3 / 12, a width
  // of 25%, and the last card fills the strip.
  const filled = `${(100 * (currentIndex + 1)) / cards.length}%` as const;
  return (
    <>
      <View
        role="progressbar"
        aria-label="本轮进度"
        aria-valuemin={0}
        aria-valuemax={cards.length}
        aria-valuenow={currentIndex + 1}
        style={{ backgroundColor: borderColor }}
      >
        <View style={[styles.filled, { width: filled, backgroundColor: themePrimary }]} />
      </View>
      <Column role="tablist" style={styles.modes}>
        {MODES.map(({ value, label }) => {
          // The picked tab's tint is themePrimary with 22 appended as its alpha, about 13%, which
          // needs that colour in the #rrggbb form.
          const picked = value === studyMode;
          return (
            <Tap
              key={value}
              role="tab"
              aria-selected={picked}
              onPress={() => changeMode(value)}
              style={[styles.mode, picked && { backgroundColor: `${themePrimary}22` }]}
            >
              <Text
                style={[styles.label, { color: picked ? accentText : iconColor }, picked && styles.picked]}
              >
                {label}
              </Text>
            </Tap>
          );
        })}
      </Column>
    </>
  );
}

const styles = StyleSheet.create({
  filled: { height: 3 },
  modes: { flexDirection: 'row', gap: 8, paddingHorizontal: 16, paddingTop: 10 },
  mode: { flex: 1, height: 36, alignItems: 'center', justifyContent: 'center', borderRadius: 10 },
  label: { fontSize: 14, fontWeight: '500' },
  picked: { fontWeight: '700' },
});
