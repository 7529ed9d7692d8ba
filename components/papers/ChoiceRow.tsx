import { StyleSheet, View } from 'react-native';
import { Card, ThemedText, Toggle } from '@/components/ui';
import type { QuestionBankItem } from '@/lib/api/question-banks';
import { stripHtmlForPreview } from '@/lib/practice/preview-text';
import { questionMeta } from '@/lib/practice/questions';

type Props = { question: QuestionBankItem; isChosen: boolean; onTurn: (isChosen: boolean) => void };

/** A question that a paper can have. */
export function ChoiceRow({ question, isChosen, onTurn }: Props) {
  const stem = stripHtmlForPreview(question.question);
  return (
    <Card style={styles.row}>
      <View style={styles.words}>
        <ThemedText numberOfLines={2} style={styles.stem}>
          {stem}
        </ThemedText>
        <ThemedText type="hint">{questionMeta(question)}</ThemedText>
      </View>
      <Toggle label={stem} value={isChosen} onChange={onTurn} />
    </Card>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', gap: 12, padding: 14 },
  words: { flex: 1, gap: 4 },
  stem: { fontSize: 15, lineHeight: 22 },
});
