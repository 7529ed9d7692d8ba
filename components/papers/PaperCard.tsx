/*
 * Shows a paper as a card that opens its page, with buttons to download or delete it. Downloading
 * is left to the parent, while deleting runs through a hook that is given the parent's onDeleted.
 * The card does not hide itself afterwards; the parent has to take the paper off its list.
 */
import { StyleSheet, View } from 'react-native';
import { Button, Card, Pill, Tap, ThemedText } from '@/components/ui';
import type { TestPaper } from '@/lib/api/test-papers';
import { openPath } from '@/lib/navigation';
import { paperFacts, paperStatus, useDeletePaper } from '@/lib/question-bank/papers';

type Props = { paper: TestPaper; onDownload: () => void; onDeleted: () => void };

/** A paper among the learner's others. */
export function PaperCard({ paper, onDownload, onDeleted }: Props) {
  const { id, title, description } = paper;
  // Used twice, in the visible line and in the label of the tap area, so both name the same facts.
  const facts = paperFacts(paper);
  const removing = useDeletePaper(paper, onDeleted);
  // The buttons stand outside the tap area, so pressing one does not open the paper as well. An
  // empty description gives null, because React Native accepts no bare string outside a Text.
  return (
    <Card style={styles.card}>
      <Tap
        label={`${title}，${facts}`}
        onPress={() => openPath('/question-bank/paper-detail/[id]', { id })}
        style={styles.main}
      >
        <ThemedText numberOfLines={2} style={styles.title}>
          {title}
        </ThemedText>
        <View style={styles.line}>
          <Pill {...paperStatus(paper)} />
          <ThemedText type="hint">{facts}</ThemedText>
        </View>
        {description ? (
          <ThemedText type="hint" numberOfLines={1}>
            {description}
          </ThemedText>
        ) : null}
      </Tap>
      <View style={styles.buttons}>
        <Button small kind="soft" icon="download-outline" title="下载" onPress={onDownload} />
        <Button
          small
          kind="danger"
          icon="trash-outline"
          title="删除"
          busy={removing.busy}
          onPress={removing.run}
        />
      </View>
    </Card>
  );
}

const styles = StyleSheet.create({
  card: { padding: 14, gap: 10 },
  main: { gap: 6 },
  title: { fontSize: 16, lineHeight: 23, fontWeight: '600' },
  line: { flexDirection: 'row', alignItems: 'center', gap: 8 },
  buttons: { flexDirection: 'row', gap: 10 },
});
