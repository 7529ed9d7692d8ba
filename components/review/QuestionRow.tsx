import { StyleSheet, View } from 'react-native';
import { Card, Icon, PlaceBadge, Tap, ThemedText } from '@/components/ui';
import { openPath } from '@/lib/navigation';
import { answerInWords, questionMeta } from '@/lib/practice/questions';
import type { Review, ReviewedQuestion } from '@/lib/question-bank/reviews';
import { usePalette, useTint } from '@/lib/theme/use-theme';
import { shortTime } from '@/lib/time';

type Props = {
  review: Review;
  question: ReviewedQuestion;
  /** What the list calls it. */
  name: string;
  /** In its list, from 1. */
  place: number;
  /** Where the list doesn't tell it. */
  chapter?: string;
  /** Until then a press would be meant for the star that stood here before. */
  hasSettled: boolean;
  onStar: () => void;
};

/** A question to come back to. It opens in practice. */
export function QuestionRow({ review, question, name, place, chapter, hasSettled, onStar }: Props) {
  const { border } = usePalette();
  const { color, fill } = useTint(review);
  const { note, isStarred } = question;
  const hasStar = isStarred !== undefined;
  const answer = answerInWords(question) || '-';
  const open = () =>
    openPath('/question-bank/practice', { id: String(question.bank_id), ...review.practise(question) });
  return (
    <Card style={styles.row}>
      <View style={styles.line}>
        <Tap
          label={`${name}，${questionMeta(question)}`}
          onPress={open}
          style={[styles.main, !hasStar && styles.withoutStar]}
        >
          <PlaceBadge place={place} color={color} fill={fill} />
          <View style={styles.words}>
            <ThemedText numberOfLines={3} style={styles.stem}>
              {name}
            </ThemedText>
            {chapter ? (
              <ThemedText type="hint" numberOfLines={1}>
                {chapter}
              </ThemedText>
            ) : null}
            <ThemedText type="hint">{questionMeta(question)}</ThemedText>
          </View>
        </Tap>
        {hasStar ? (
          <Tap
            label={isStarred ? '取消收藏' : '收藏'}
            onPress={onStar}
            style={[styles.star, !hasSettled && styles.deaf]}
          >
            <Icon name={isStarred ? 'star' : 'star-outline'} size={20} color="#f59e0b" />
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
  main: { flex: 1, flexDirection: 'row', gap: 10, paddingLeft: 14, paddingVertical: 12 },
  withoutStar: { paddingRight: 14 },
  words: { flex: 1, gap: 4 },
  stem: { fontSize: 15, lineHeight: 22 },
  deaf: { pointerEvents: 'none' },
  star: { width: 48, alignItems: 'center', paddingTop: 14 },
  foot: { gap: 4, borderTopWidth: StyleSheet.hairlineWidth, paddingHorizontal: 14, paddingVertical: 10 },
  noteTitle: { fontSize: 12, fontWeight: '600' },
  note: { fontSize: 14, lineHeight: 21 },
});
