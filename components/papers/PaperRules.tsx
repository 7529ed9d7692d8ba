/*
 * Edits the list of rules by which a paper is drawn, and sums up what they ask for. The list
 * belongs to the parent's draft: changing, adding and removing each build a new array and hand it
 * to onChange. The count and points below come from sumOf over the same draft.
 */
import { StyleSheet, View } from 'react-native';
import { Button, ChipRow, NumberField, Tap, ThemedText } from '@/components/ui';
import { DIFFICULTIES, QUESTION_TYPES } from '@/lib/practice/questions';
import { type DraftRule, newRule, type PaperDraft, sumOf } from '@/lib/question-bank/compose';
import { usePalette } from '@/lib/theme/use-theme';

/**
 * The empty value means no restriction and matches a rule that has no type or difficulty set, so
 * this chip is the one chosen for such a rule.
 */
const ANY = { value: '', label: '不限' };
/**
 * Offers only the types marked as answered, under their short names.
 */
const TYPES = [
  ANY,
  ...Object.entries(QUESTION_TYPES)
    .filter(([, { answered }]) => answered)
    .map(([value, { short }]) => ({ value, label: short })),
];
const LEVELS = [ANY, ...Object.entries(DIFFICULTIES).map(([value, label]) => ({ value, label }))];

/**
 * Takes the whole new list, not a change to one rule.
 */
type Props = { draft: PaperDraft; onChange: (rules: DraftRule[]) => void };

/** What a paper is drawn by: so many questions of a kind, each for so many points. */
export function PaperRules({ draft, onChange }: Props) {
  const { rules } = draft;
  const { border, danger } = usePalette();
  // Finds the rule by its key and not by its place, so keys must differ within a draft; with two
  // alike, one edit would alter both.
  const change = (key: number, changes: Partial<DraftRule>) =>
    onChange(rules.map((rule) => (rule.key === key ? { ...rule, ...changes } : rule)));
  const { count, points } = sumOf(draft);
  // Removing is offered only from two rules up, so the last one cannot be deleted here. newRule
  // gets the present rules, and the key it gives must not be among them, since React, edits and
  // removal all go by it. A rule asks for at least 1 question but may count 0 points.
  return (
    <>
      {rules.map(({ key, question_type = '', difficulty = '', ...rule }) => (
        <View key={key} style={[styles.rule, { borderColor: border }]}>
          <ThemedText type="label">题型</ThemedText>
          <ChipRow
            wrap
            options={TYPES}
            value={question_type}
            onChange={(question_type) => change(key, { question_type })}
          />
          <ThemedText type="label">难度</ThemedText>
          <ChipRow
            wrap
            options={LEVELS}
            value={difficulty}
            onChange={(difficulty) => change(key, { difficulty })}
          />
          <View style={styles.pair}>
            <View style={styles.half}>
              <NumberField
                label="数量"
                least={1}
                value={rule.count}
                onChange={(count) => change(key, { count })}
              />
            </View>
            <View style={styles.half}>
              <NumberField
                label="每题分"
                decimal
                least={0}
                value={rule.score}
                onChange={(score) => change(key, { score })}
              />
            </View>
          </View>
          {rules.length > 1 ? (
            <Tap onPress={() => onChange(rules.filter((rule) => rule.key !== key))} style={styles.remove}>
              <ThemedText style={{ color: danger }}>删除规则</ThemedText>
            </Tap>
          ) : null}
        </View>
      ))}
      <Button
        small
        kind="soft"
        icon="add"
        title="添加规则"
        onPress={() => onChange([...rules, newRule(rules)])}
      />
      <ThemedText type="hint">
        共 {count} 题 · {points} 分
      </ThemedText>
    </>
  );
}

const styles = StyleSheet.create({
  rule: { gap: 10, borderWidth: 1, borderRadius: 12, padding: 12 },
  pair: { flexDirection: 'row', gap: 12 },
  half: { flex: 1 },
  remove: { alignSelf: 'flex-start', paddingVertical: 6 },
});
