/*
 * Edits a paper's title, duration and description in one card, beside a total that is only shown.
 * The card keeps no state: what it displays comes from the draft, and an edit goes straight up
 * through onChange. The total is worked out by sumOf on each render, so it follows the draft
 * without being stored in it here.
 */
import { StyleSheet, View } from 'react-native';
import { Card, NumberField, TextField, ThemedText } from '@/components/ui';
import { type PaperDraft, sumOf } from '@/lib/question-bank/compose';

/**
 * Changes carry just the edited key, such as { duration: 90 }, so the parent has to merge them
 * into the draft rather than replace it.
 */
type Props = { draft: PaperDraft; onChange: (changes: Partial<PaperDraft>) => void };

/** What a paper is called, how long it takes and what it makes. */
export function AboutPaper({ draft, onChange }: Props) {
  return (
    <Card style={styles.card}>
      <ThemedText type="heading">基本信息</ThemedText>
      <TextField
        label="试卷标题"
        placeholder="请输入标题"
        most={100}
        value={draft.title}
        onChangeText={(title) => onChange({ title })}
      />
      <View style={styles.pair}>
        <View style={styles.half}>
          <NumberField
            label="时长（分钟）"
            least={0}
            most={1000}
            value={draft.duration}
            onChange={(duration) => onChange({ duration })}
          />
        </View>
        <View style={styles.half}>
          <ThemedText type="label">总分</ThemedText>
          <ThemedText style={styles.total}>{sumOf(draft).points}</ThemedText>
        </View>
      </View>
      <TextField
        label="描述（可选）"
        placeholder="可留空"
        multiline
        most={500}
        value={draft.description}
        onChangeText={(description) => onChange({ description })}
      />
    </Card>
  );
}

const styles = StyleSheet.create({
  card: { gap: 14, padding: 16 },
  pair: { flexDirection: 'row', gap: 12 },
  half: { flex: 1, gap: 8 },
  total: { lineHeight: 44 },
});
