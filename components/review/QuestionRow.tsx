import { StyleSheet, View } from 'react-native';
import { Card, Icon, Tap, ThemedText } from '@/components/ui';
import { openPath } from '@/lib/navigation';
import { stripHtmlForPreview } from '@/lib/practice/preview-text';
import { questionMeta } from '@/lib/practice/questions';
import type { Review, ReviewedQuestion } from '@/lib/question-bank/reviews';
import { usePalette, useTint } from '@/lib/theme/use-theme';
import { shortTime } from '@/lib/time';

type Props = {
  review: Review;
  question: ReviewedQuestion;
  /** In its list, from 1. */
  place: number;
  /** Where the list doesn't tell it. */
  chapter?: string;
  onStar: () => void;
};

/** A question to come back to. It opens in practice. */
export function QuestionRow({ review, question, place, chapter, onStar }: Props) {
  const { border } = usePalette();
  const { color, fill } = useTint(review);
  const { note, isStarred } = question;
  const stem = stripHtmlForPreview(question.question);
  const answer = stripHtmlForPreview(question.answer) || '-';
  const open = () =>
    openPath('/question-bank/practice', { id: String(question.bank_id), ...review.practise(question) });
  return (
    <Card style={styles.row}>
      <View style={styles.line}>
        <Tap label={`${stem}，${questionMeta(question)}`} onPress={open} style={styles.main}>
          <View style={[styles.badge, { backgroundColor: fill }]}>
            <ThemedText style={[styles.place, { color }]}>{place}</ThemedText>
          </View>
          <View style={styles.words}>
            <ThemedText numberOfLines={3} style={styles.stem}>
              {stem}
            </ThemedText>
            {chapter ? (
              <ThemedText type="hint" numberOfLines={1}>
                {chapter}
              </ThemedText>
            ) : null}
            <ThemedText type="hint">{questionMeta(question)}</ThemedText>
          </View>
        </Tap>
        {isStarred === undefined ? null : (
          <Tap label={isStarred ? '取消收藏' : '收藏'} onPress={onStar} style={styles.star}>
            <Icon name={isStarred ? 'star' : 'star-outline'} size={20} color="#f59e0b" />
          </Tap>
        )}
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
