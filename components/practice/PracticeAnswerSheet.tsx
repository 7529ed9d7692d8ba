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

/** The whole round at a glance, like a sheet of paper; a number leads to its question. */
export function PracticeAnswerSheet({ practice, onViewPracticeResult, ...sheet }: Props) {
  const { accentText, paper } = usePracticeLook();
  const card = [styles.card, { backgroundColor: paper.card }];
  const { correctCount, wrongCount, answeredCount, currentIndex, hidesAnswer } = practice;
  return (
    <BottomSheet label="答题卡" color={paper.color} {...sheet}>
      <View style={styles.page}>
        <View style={[card, styles.counts]}>
          <Count icon="share-social-outline" color={COUNT_COLORS.correct} text="分享" />
          {hidesAnswer ? null : (
            <>
              <Count icon="checkmark-circle" color={COUNT_COLORS.correct} text={correctCount} name="答对" />
              <Count icon="close-circle" color={COUNT_COLORS.wrong} text={wrongCount} name="答错" />
            </>
          )}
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
        <View style={[card, styles.grid]}>
          <Text role="heading" style={[styles.title, { color: paper.strong }]}>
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

function Count({ icon, color, text, name = '' }: CountProps) {
  const { ink } = usePracticeLook().paper;
  return (
    <View aria-label={`${name}${text}`} style={styles.count}>
      <Icon name={icon} size={20} color={color ?? ink} />
      <Text style={[styles.countText, { color: ink }]}>{text}</Text>
    </View>
  );
}

type ActionProps = { title: string; color?: string; onPress: () => void };

function Action({ title, color, onPress }: ActionProps) {
  const { card, ink } = usePracticeLook().paper;
  return (
    <Tap onPress={onPress} style={[styles.card, styles.action, { backgroundColor: card }]}>
      <Text style={[styles.actionTitle, { color: color ?? ink }]}>{title}</Text>
    </Tap>
  );
}

const styles = StyleSheet.create({
  page: { flexShrink: 1, gap: 10, paddingTop: 10, paddingHorizontal: 10 },
  card: { borderRadius: 12 },
  counts: { flexDirection: 'row', justifyContent: 'space-between', paddingVertical: 10 },
  count: { width: '19%', alignItems: 'center', gap: 4 },
  countText: { fontSize: 12 },
  actions: { flexDirection: 'row', gap: 10 },
  action: { flex: 1, height: 42, alignItems: 'center', justifyContent: 'center' },
  actionTitle: { fontSize: 18 },
  grid: { flexShrink: 1, gap: 10, padding: 14 },
  title: { fontSize: 17, fontWeight: '600' },
});
