import { useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { Button, Card, Icon, Tap, TextField, ThemedText } from '@/components/ui';
import { isNearAnswer } from '@/lib/study/answers';
import { type ClozeRound, countRecords, sentenceOf } from '@/lib/study/cloze';
import { STUDY_META } from '@/lib/study/kinds';
import { usePalette } from '@/lib/theme/use-theme';
import { Note, useNoteColors } from './Note';

type Props = { round: ClozeRound; onType: (typed: string) => void; onAccept: () => void };

/** One sentence with its gaps, what the learner types for them, and what to say of that. */
export function ClozeSentence({ round, onType, onAccept }: Props) {
  const { items, place, records } = round;
  const item = items[place];
  const record = records[place];
  const colors = useNoteColors();
  const { mutedIcon } = usePalette();
  const [hintIsOpen, setHintOpen] = useState(false);
  const { right, wrong } = countRecords(round);
  if (!item) return null;
  const isNear = !!record && !record.is_correct && isNearAnswer(round.typed, item.answers);
  const { edge, fill } = colors[record?.is_correct ? 'right' : record && !isNear ? 'wrong' : 'open'];
  const hint = record ? null : item.hint;
  return (
    <>
      <View style={styles.line}>
        <Text style={[styles.progress, { color: mutedIcon }]}>
          第 {place + 1} / {items.length} 题
        </Text>
        <Text style={[styles.progress, { color: mutedIcon }]}>
          ✓{right} ✗{wrong}
        </Text>
      </View>
      <Card style={styles.sentence}>
        <Text style={[styles.badge, { color: colors.right.text, backgroundColor: colors.right.fill }]}>
          ✍️ 填空 {place + 1}
        </Text>
        <ThemedText style={styles.words}>{sentenceOf(item)}</ThemedText>
      </Card>
      <View style={styles.line}>
        <ThemedText style={styles.label}>请填写答案</ThemedText>
        {hint ? (
          <Tap onPress={() => setHintOpen(!hintIsOpen)} style={styles.hint}>
            <Icon name="bulb-outline" size={16} color={colors.hint.text} />
            <Text style={[styles.hintTitle, { color: colors.hint.text }]}>
              {hintIsOpen ? '收起提示' : '查看提示'}
            </Text>
          </Tap>
        ) : null}
      </View>
      <TextField
        bare
        multiline
        // Whoever goes on has been typing already.
        autoFocus={place > 0 && !record}
        label="请填写答案"
        most={500}
        value={round.typed}
        onChangeText={onType}
        readOnly={Boolean(record)}
        placeholder="在此输入你的答案，多个答案可用逗号分隔"
        placeholderTextColor="#94a3b8"
        style={{ borderColor: edge, backgroundColor: fill }}
      />
      {hint && hintIsOpen ? <Note kind="hint" title="提示" lines={[hint]} /> : null}
      {record ? (
        <Note
          kind={record.is_correct ? 'right' : isNear ? 'hint' : 'wrong'}
          title={record.is_correct ? '回答正确' : isNear ? '和答案不完全一样，意思对吗？' : '回答错误'}
          lines={[
            record.is_correct ? '' : `正确答案：${item.answers.join('，')}`,
            item.explanation ? `解析：${item.explanation}` : '',
          ]}
        />
      ) : null}
      {record && !record.is_correct ? (
        <Button title="意思一样，算我答对" kind="soft" onPress={onAccept} />
      ) : null}
    </>
  );
}

const styles = StyleSheet.create({
  line: { flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between', gap: 12 },
  progress: { fontSize: 13, fontWeight: '600' },
  sentence: { gap: 14, padding: 18, borderWidth: 1, borderColor: `${STUDY_META.cloze.color}40` },
  badge: {
    alignSelf: 'flex-start',
    overflow: 'hidden',
    borderRadius: 12,
    paddingHorizontal: 10,
    fontSize: 12,
    lineHeight: 24,
    fontWeight: '600',
  },
  words: { fontSize: 20, lineHeight: 33, fontWeight: '700' },
  label: { fontSize: 15, fontWeight: '600' },
  hint: { flexDirection: 'row', alignItems: 'center', gap: 4 },
  hintTitle: { fontSize: 13, fontWeight: '600' },
});
