/*
 * Lists questions of a bank with a toggle for each, above an estimate of what the picked ones
 * make. The picked ids belong to the parent and change through onChange, while the score per
 * question lives here and feeds the estimate.
 */
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { Loaded, NumberField, ThemedText, Toggle } from '@/components/ui';
import { getQuestionBankItems } from '@/lib/api/question-banks';
import { useLoad } from '@/lib/load';
import { stripHtmlForPreview } from '@/lib/practice/preview-text';
import { questionMeta } from '@/lib/practice/questions';
import { usePalette } from '@/lib/theme/use-theme';

/** A paper picked by hand takes its questions from the first of them. */
const limit = 200;

type Props = { bankId: number; chosen: number[]; onChange: (chosen: number[]) => void };

/** The questions of a bank, to pick a paper from. */
export function ChosenQuestions({ bankId, chosen, onChange }: Props) {
  const { border } = usePalette();
  // The estimate is rounded to two decimals, since products of fractions drift: 3 questions at 0.1
  // make 0.30000000000000004, which shows as 0.3.
  const [score, setScore] = useState(2);
  // Asks for one page from the start. An id in chosen that lies beyond this page has no row here,
  // yet still counts in the sum above.
  const load = useLoad(getQuestionBankItems.orThrow, { bank_id: bankId, limit, offset: 0 }, { once: true });
  // Adds at the end, so chosen keeps the order of picking: with [4, 9], turning 7 on gives [4, 9,
  // 7]. It builds a new array because the old one is the parent's.
  const turn = (id: number, on: boolean) =>
    onChange(on ? [...chosen, id] : chosen.filter((other) => other !== id));
  return (
    <>
      <NumberField label="每题分值" decimal least={0} value={score} onChange={setScore} />
      <ThemedText type="hint">
        已选 {chosen.length} 题 · 约 {Math.round(chosen.length * score * 100) / 100} 分
      </ThemedText>
      <Loaded load={load}>
        {({ items }) =>
          items.length ? (
            items.map((item) => {
              // The row and its toggle share this text, so the label cannot differ from what is
              // shown.
              const stem = stripHtmlForPreview(item.question);
              return (
                <View key={item.id} style={[styles.row, { borderColor: border }]}>
                  <View style={styles.words}>
                    <ThemedText numberOfLines={2} style={styles.stem}>
                      {stem}
                    </ThemedText>
                    <ThemedText type="hint">{questionMeta(item)}</ThemedText>
                  </View>
                  <Toggle
                    label={stem}
                    value={chosen.includes(item.id)}
                    onChange={(on) => turn(item.id, on)}
                  />
                </View>
              );
            })
          ) : (
            <ThemedText type="hint">题库暂无题目</ThemedText>
          )
        }
      </Loaded>
    </>
  );
}

const styles = StyleSheet.create({
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    borderTopWidth: StyleSheet.hairlineWidth,
    paddingTop: 12,
  },
  words: { flex: 1, gap: 4 },
  stem: { fontSize: 15, lineHeight: 22 },
});
