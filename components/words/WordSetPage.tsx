import type { ReactNode } from 'react';
import { ScrollView, StyleSheet } from 'react-native';
import { IconButton, Loaded, Screen, ThemedText } from '@/components/ui';
import type { WordbookCard } from '@/lib/api/wordbooks';
import { backTo } from '@/lib/navigation';
import { usePerson } from '@/lib/person';
import { usePalette } from '@/lib/theme/use-theme';
import { bookAt, type WordPlace } from '@/lib/words/place';
import { useWordSet, type WordSet, type WordSetKind } from '@/lib/words/use-word-set';

type Props = {
  kind: WordSetKind;
  place: WordPlace;
  title: string;
  /** Said of a book that has no words to give. */
  empty: string;
  /** After the number of the word. */
  hint?: string;
  children: (card: WordbookCard, set: WordSet) => ReactNode;
};

/** The frame of a set of words, whichever way it is learnt. */
export function WordSetPage({ kind, place, title, empty, hint = '', children }: Props) {
  const { accentText } = usePalette();
  const book = bookAt(place);
  const set = useWordSet(kind, usePerson()?.id ?? 0, place, book);
  const { load, card, count } = set;
  return (
    <Screen
      title={title}
      onBack={backTo(book)}
      right={
        <IconButton icon="volume-high-outline" label="再读一遍" color={accentText} onPress={set.speak} />
      }
    >
      <Loaded load={load} empty={{ icon: 'book-outline', title: empty }}>
        {() =>
          card ? (
            <ScrollView keyboardShouldPersistTaps="handled" contentContainerStyle={styles.page}>
              <ThemedText type="hint" style={styles.progress}>
                {set.place}/{count}
                {hint}
              </ThemedText>
              {children(card, set)}
            </ScrollView>
          ) : null
        }
      </Loaded>
    </Screen>
  );
}

const styles = StyleSheet.create({
  page: { flexGrow: 1, gap: 16, padding: 16 },
  progress: { textAlign: 'center' },
});
