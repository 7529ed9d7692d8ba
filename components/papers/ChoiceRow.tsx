/*
 * Shows one question as a card with its name, a line of facts and a toggle, and leaves the choice
 * itself to the parent.
 */
import { StyleSheet, View } from 'react-native';
import { Card, ThemedText, Toggle } from '@/components/ui';
import type { QuestionBankItem } from '@/lib/api/question-banks';
import { questionMeta } from '@/lib/practice/questions';

type Props = {
  question: QuestionBankItem;
  name: string;
  isChosen: boolean;
  /**
   * Receives the state that the toggle asks for. The row stores nothing, so the parent must record
   * it and pass it back as isChosen.
   */
  onTurn: (isChosen: boolean) => void;
};

/** A question that a paper can have. */
export function ChoiceRow({ question, name, isChosen, onTurn }: Props) {
  return (
    <Card style={styles.row}>
      <View style={styles.words}>
        <ThemedText numberOfLines={2} style={styles.stem}>
          {name}
        </ThemedText>
        <ThemedText type="hint">{questionMeta(question)}</ThemedText>
      </View>
      <Toggle label={name} value={isChosen} onChange={onTurn} />
    </Card>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', gap: 12, padding: 14 },
  words: { flex: 1, gap: 4 },
  stem: { fontSize: 15, lineHeight: 22 },
});
