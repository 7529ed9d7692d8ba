import { StyleSheet, Text, View } from 'react-native';
import { Column, Icon, type IconName, Tap, useSafeAreaInsets } from '@/components/ui';
import { usePracticeLook } from '@/lib/practice/look';
import type { QuestionPractice } from '@/lib/practice/use-question-practice';

type Props = { practice: QuestionPractice; onSubmit: () => void; onOpenAnswerSheet: () => void };

/** Star, one question back or on, and the answer sheet. On the last question "on" hands the round in. */
export function PracticeBottomBar({ practice, onSubmit, onOpenAnswerSheet }: Props) {
  const { pageBgColor, borderColor } = usePracticeLook();
  const { bottom } = useSafeAreaInsets();
  const { places, currentIndex, currentItemFavorited: starred, goTo } = practice;
  const at = places.indexOf(currentIndex);
  const [before, next] = [places[at - 1], places[at + 1]];
  return (
    <View style={[styles.bar, { backgroundColor: pageBgColor, borderColor, paddingBottom: bottom + 8 }]}>
      <Column style={styles.pills}>
        <Pill
          title={starred ? '已收藏' : '收藏'}
          icon={starred ? 'star' : 'star-outline'}
          color={starred ? '#f59e0b' : undefined}
          width={76}
          onPress={practice.onToggleFavorite}
        />
        <Pill
          title="上一题"
          disabled={before === undefined}
          onPress={() => before !== undefined && goTo(before)}
        />
        {next === undefined ? (
          <Pill
            title={practice.explainReviewMode ? '结算' : '提交'}
            disabled={!practice.submitted}
            onPress={onSubmit}
          />
        ) : (
          <Pill title="下一题" onPress={() => goTo(next)} />
        )}
        <Pill title="答题卡" icon="grid-outline" width={82} onPress={onOpenAnswerSheet} />
      </Column>
    </View>
  );
}

type PillProps = {
  title: string;
  icon?: IconName;
  color?: string;
  width?: number;
  disabled?: boolean;
  onPress: () => void;
};

function Pill({ title, icon, color, width, disabled, onPress }: PillProps) {
  const { cardColor, borderColor, textColor } = usePracticeLook();
  const shown = disabled ? '#94a3b8' : (color ?? textColor);
  return (
    <Tap
      disabled={disabled}
      onPress={onPress}
      style={[styles.pill, { backgroundColor: cardColor, borderColor }, width ? { width } : styles.shared]}
    >
      {icon ? <Icon name={icon} size={16} color={shown} /> : null}
      <Text style={[styles.title, { color: shown }]}>{title}</Text>
    </Tap>
  );
}

const styles = StyleSheet.create({
  bar: { paddingTop: 8, paddingHorizontal: 10, borderTopWidth: StyleSheet.hairlineWidth },
  pills: { flexDirection: 'row', gap: 8 },
  pill: {
    height: 40,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: 4,
    borderWidth: 1,
    borderRadius: 20,
  },
  shared: { flex: 1 },
  title: { fontSize: 13, fontWeight: '500' },
});
