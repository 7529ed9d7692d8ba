import { StyleSheet, Text, View } from 'react-native';
import { BottomSheet, Icon, type IconName, Tap } from '@/components/ui';
import { COUNT_COLORS, usePracticeLook } from '@/lib/practice/look';
import type { QuestionPractice } from '@/lib/practice/use-question-practice';
import { ResultGrid } from './ResultGrid';

type Props = {
  practice: QuestionPractice;
  visible: boolean;
  onClose: () => void;
  onViewPracticeResult: () => void;
};

/** The whole round at a glance, light in every theme like a sheet of paper; a number leads to its question. */
export function PracticeAnswerSheet({ practice, onViewPracticeResult, ...sheet }: Props) {
  const { accentText } = usePracticeLook();
  const { correctCount, wrongCount, answeredCount, currentIndex } = practice;
  return (
    <BottomSheet label="答题卡" color="#f8fafc" {...sheet}>
      <View style={styles.page}>
        <View style={[styles.card, styles.counts]}>
          <Count icon="share-social-outline" color={COUNT_COLORS.correct} text="分享" />
          <Count icon="checkmark-circle" color={COUNT_COLORS.correct} text={correctCount} name="答对" />
          <Count icon="close-circle" color={COUNT_COLORS.wrong} text={wrongCount} name="答错" />
          <Count icon="grid-outline" text="答题卡" />
          <Count icon="bookmark-outline" text={answeredCount} name="已答" />
        </View>
        <View style={styles.actions}>
          <Action
            title="重新练习"
            onPress={() => {
              practice.onRestartPractice();
              sheet.onClose();
            }}
          />
          <Action title="查看练习成绩" color={accentText} onPress={onViewPracticeResult} />
        </View>
        <View style={[styles.card, styles.grid]}>
          <Text role="heading" style={styles.title}>
            全部题目
          </Text>
          <ResultGrid
            practice={practice}
            shape="dot"
            current={currentIndex}
            onPress={(place) => {
              practice.goTo(place);
              sheet.onClose();
            }}
          />
        </View>
      </View>
    </BottomSheet>
  );
}

type CountProps = { icon: IconName; color?: string; text: string | number; name?: string };

const Count = ({ icon, color = DARK, text, name = '' }: CountProps) => (
  <View aria-label={`${name}${text}`} style={styles.count}>
    <Icon name={icon} size={20} color={color} />
    <Text style={styles.countText}>{text}</Text>
  </View>
);

type ActionProps = { title: string; color?: string; onPress: () => void };

const Action = ({ title, color = DARK, onPress }: ActionProps) => (
  <Tap onPress={onPress} style={[styles.card, styles.action]}>
    <Text style={[styles.actionTitle, { color }]}>{title}</Text>
  </Tap>
);

const DARK = '#334155';

const styles = StyleSheet.create({
  page: { flexShrink: 1, gap: 10, paddingTop: 10, paddingHorizontal: 10 },
  card: { backgroundColor: '#ffffff', borderRadius: 12 },
  counts: { flexDirection: 'row', justifyContent: 'space-between', paddingVertical: 10 },
  count: { width: '19%', alignItems: 'center', gap: 4 },
  countText: { fontSize: 12, color: DARK },
  actions: { flexDirection: 'row', gap: 10 },
  action: { flex: 1, height: 42, alignItems: 'center', justifyContent: 'center' },
  actionTitle: { fontSize: 18 },
  grid: { flexShrink: 1, gap: 10, padding: 14 },
  title: { fontSize: 17, fontWeight: '600', color: '#111827' },
});
