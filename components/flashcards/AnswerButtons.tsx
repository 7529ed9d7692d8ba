import { StyleSheet, Text, View } from 'react-native';
import { Icon, type IconName, Tap } from '@/components/ui';
import type { AnswerResult } from '@/lib/flashcards/round';
import { useStudyLook } from '@/lib/study/look';
import { usePalette } from '@/lib/theme/use-theme';
import { DOUBLE_PRESS, useStayed } from '@/lib/use-stayed';

type Props = { answer: (result: AnswerResult) => void };

/** How well the learner knew the card. */
export function AnswerButtons({ answer }: Props) {
  const { accentText, themePrimary, textColor, iconColor } = useStudyLook();
  const { danger } = usePalette();
  return (
    <View style={styles.answers}>
      <View style={styles.pair}>
        <Answer
          icon="close"
          title="不熟悉"
          note="待复习"
          color={danger}
          fill="#ef444418"
          onPress={() => answer('unknown')}
        />
        <Answer
          icon="checkmark"
          title="已掌握"
          note="下一张"
          color={accentText}
          fill={`${themePrimary}22`}
          onPress={() => answer('known')}
        />
      </View>
      <Answer
        title="跳过 · 稍后再记"
        note="不计入掌握/未掌握"
        color={textColor}
        noteColor={iconColor}
        fill={`${iconColor}1f`}
        onPress={() => answer('skip')}
      />
    </View>
  );
}

type AnswerProps = {
  icon?: IconName;
  title: string;
  note: string;
  color: string;
  noteColor?: string;
  fill: string;
  onPress: () => void;
};

function Answer({ icon, title, note, color, noteColor = color, fill, onPress }: AnswerProps) {
  const hasSettled = useStayed(DOUBLE_PRESS);
  return (
    <Tap disabled={!hasSettled} onPress={onPress} style={[styles.answer, { backgroundColor: fill }]}>
      {icon ? <Icon name={icon} size={20} color={color} /> : null}
      <View style={styles.words}>
        <Text style={[styles.title, { color }]}>{title}</Text>
        <Text style={[styles.note, { color: noteColor }]}>{note}</Text>
      </View>
    </Tap>
  );
}

const styles = StyleSheet.create({
  answers: { gap: 10 },
  pair: { flexDirection: 'row', gap: 10 },
  answer: {
    // It waits for a moment only, which nobody needs to see.
    opacity: 1,
    flexGrow: 1,
    flexBasis: 0,
    minHeight: 56,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: 8,
    borderRadius: 14,
  },
  words: { alignItems: 'center', gap: 2 },
  title: { fontSize: 15, fontWeight: '700' },
  note: { fontSize: 12 },
});
