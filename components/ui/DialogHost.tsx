/*
 * Shows the question held in the shared store as a bottom sheet with a row for each choice. A
 * pressed row answers with its choice's value, closing the sheet with null.
 */
import { ScrollView } from 'react-native';
import { questions } from '@/lib/platform/questions';
import { useStore } from '@/lib/store';
import { usePalette } from '@/lib/theme/use-theme';
import { ListRow } from './ListRow';
import { BottomSheet } from './overlays';
import { ThemedText } from './Themed';

/** Phones show their own dialogs; a question with more answers than Android's holds comes as a sheet. */
export function DialogHost() {
  const [question] = useStore(questions);
  const { danger, text } = usePalette();
  // Stays below the hooks, which have to run in the same order on every render.
  if (!question) return null;
  // Labels serve as row keys, so the choices of one question need different ones.
  return (
    <BottomSheet visible isAsked title={question.title} onClose={() => question.answer(null)}>
      {question.message ? <ThemedText type="hint">{question.message}</ThemedText> : null}
      <ScrollView>
        {question.choices.map(({ label, value, destructive }, place) => (
          <ListRow
            key={label}
            title={label}
            iconColor={destructive ? danger : text}
            divided={place > 0}
            onPress={() => question.answer(value)}
          />
        ))}
      </ScrollView>
    </BottomSheet>
  );
}
