/*
 * Draws the bar above a practice: back at the left, a title or the choice of modes in the middle,
 * help and settings at the right. It keeps no state: the mode comes in as a prop, and a tap on a
 * segment goes back out through changePracticeMode. Colours come from the practice look, so it has
 * to stand inside the look's provider.
 */
import { StyleSheet, Text, View } from 'react-native';
import { getSafeTopPadding, IconButton, Segments, useSafeAreaInsets } from '@/components/ui';
import { usePracticeLook } from '@/lib/practice/look';
import type { PracticeMode } from '@/lib/practice/round';

const MODES: { value: PracticeMode; label: string }[] = [
  { value: 'normal', label: '答题' },
  { value: 'listen', label: '听题' },
  { value: 'memorize', label: '背题' },
];

type Props = {
  /** In place of the choice of modes, which only practice by chapter has. */
  title: string;
  /**
   * Shown, and open to change, only while title is empty.
   */
  practiceMode: PracticeMode;
  changePracticeMode: (mode: PracticeMode) => void;
  onBack: () => void;
  onHelp: () => void;
  onOpenSettings: () => void;
};

export function PracticeTopBar({
  title,
  practiceMode,
  changePracticeMode,
  onBack,
  onHelp,
  onOpenSettings,
}: Props) {
  const { pageBgColor, raisedColor, textColor, iconColor, borderColor, softColor } = usePracticeLook();
  const { top } = useSafeAreaInsets();
  // Segments takes its colours under its own names, so those of the look are mapped here.
  const colors = {
    softBackground: softColor,
    raised: raisedColor,
    text: textColor,
    mutedIcon: iconColor,
  };
  return (
    <View
      style={[
        styles.bar,
        { paddingTop: getSafeTopPadding(top, 8), backgroundColor: pageBgColor, borderColor },
      ]}
    >
      <View style={styles.side}>
        <IconButton icon="chevron-back" label="返回" size={24} color={textColor} onPress={onBack} />
      </View>
      <View style={styles.middle}>
        {title ? (
          <Text role="heading" numberOfLines={1} style={[styles.title, { color: textColor }]}>
            {title}
          </Text>
        ) : (
          <View style={styles.modes}>
            <Segments options={MODES} value={practiceMode} onChange={changePracticeMode} colors={colors} />
          </View>
        )}
      </View>
      <View style={[styles.side, styles.right]}>
        <IconButton icon="help-circle-outline" label="帮助与反馈" color={textColor} onPress={onHelp} />
        <IconButton
          icon="settings-outline"
          label="做题设置"
          size={20}
          color={textColor}
          onPress={onOpenSettings}
        />
      </View>
    </View>
  );
}

/**
 * The middle's least height of 40 and the padding of 4 below make the 44 that PracticePage adds to
 * the same safe top padding to place its sheets; change them together. Both sides are 88 wide, so
 * the middle stays centred although the left holds one button and the right two.
 */
const styles = StyleSheet.create({
  bar: {
    flexDirection: 'row',
    alignItems: 'center',
    paddingHorizontal: 4,
    paddingBottom: 4,
    borderBottomWidth: StyleSheet.hairlineWidth,
  },
  // Buttons are higher than the bar, which is as high as others.
  side: { width: 88, marginVertical: -2, flexDirection: 'row' },
  right: { justifyContent: 'flex-end' },
  middle: { flex: 1, minHeight: 40, justifyContent: 'center', alignItems: 'center' },
  modes: { width: '100%', maxWidth: 420 },
  title: { fontSize: 16, fontWeight: '700', textAlign: 'center' },
});
