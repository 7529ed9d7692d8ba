import { StyleSheet, View } from 'react-native';
import { Card, Icon, Tap, ThemedText } from '@/components/ui';
import { openPath } from '@/lib/navigation';
import { stripHtmlForPreview } from '@/lib/practice/preview-text';
import { questionMeta } from '@/lib/practice/questions';
import type { Review, ReviewedQuestion } from '@/lib/question-bank/reviews';
import { usePalette } from '@/lib/theme/use-theme';
import { shortTime } from '@/lib/time';

type Props = {
  review: Review;
  question: ReviewedQuestion;
  /** Among those of its chapter, from 1. */
  place: number;
  star?: { isOn: boolean; turn: () => void };
};

/** A question to come back to. It opens in practice. */
export function QuestionRow({ review, question: { item, note }, place, star }: Props) {
  const { border } = usePalette();
  const stem = stripHtmlForPreview(item.question);
  const answer = stripHtmlForPreview(item.answer) || '-';
  const open = () =>
    openPath('/question-bank/practice', { id: String(item.bank_id), ...review.practise(item) });
  return (
    <Card style={styles.row}>
      <View style={styles.line}>
        <Tap label={`${stem}，${questionMeta(item)}`} onPress={open} style={styles.main}>
          <View style={[styles.badge, { backgroundColor: review.fill }]}>
            <ThemedText style={[styles.place, { color: review.color }]}>{place}</ThemedText>
          </View>
          <View style={styles.words}>
            <ThemedText numberOfLines={3} style={styles.stem}>
              {stem}
            </ThemedText>
            <ThemedText type="hint">{questionMeta(item)}</ThemedText>
          </View>
        </Tap>
        {star ? (
          <Tap label={star.isOn ? '取消收藏' : '收藏'} onPress={star.turn} style={styles.star}>
            <Icon name={star.isOn ? 'star' : 'star-outline'} size={20} color="#f59e0b" />
          </Tap>
        ) : null}
      </View>
      <Tap aria-hidden tabIndex={-1} onPress={open} style={[styles.foot, { borderColor: border }]}>
        {note ? (
          <>
            <ThemedText type="link" style={styles.noteTitle}>
              笔记
            </ThemedText>
            <ThemedText numberOfLines={4} style={styles.note}>
              {note.body}
            </ThemedText>
            <ThemedText type="hint">更新于 {shortTime(note.updated_at)}</ThemedText>
          </>
        ) : (
          <ThemedText type="hint" numberOfLines={1}>
            正确答案：{answer}
          </ThemedText>
        )}
      </Tap>
    </Card>
  );
}

const styles = StyleSheet.create({
  row: { marginBottom: 10 },
  line: { flexDirection: 'row' },
  main: { flex: 1, flexDirection: 'row', gap: 10, paddingHorizontal: 14, paddingVertical: 12 },
  badge: {
    minWidth: 26,
    height: 26,
    borderRadius: 13,
    paddingHorizontal: 5,
    alignItems: 'center',
    justifyContent: 'center',
  },
  place: { fontSize: 13, fontWeight: '700' },
  words: { flex: 1, gap: 4 },
  stem: { fontSize: 15, lineHeight: 22 },
  star: { width: 48, alignItems: 'center', paddingTop: 14, marginLeft: -14 },
  foot: { gap: 4, borderTopWidth: StyleSheet.hairlineWidth, paddingHorizontal: 14, paddingVertical: 10 },
  noteTitle: { fontSize: 12, fontWeight: '600' },
  note: { fontSize: 14, lineHeight: 21 },
});
