/*
 * Looks for a release note that hasn't been seen yet and shows it in a card over the current
 * screen. The search waits until the app is idle, and until it yields a note nothing is drawn.
 * Each way out of the card runs the same close step, which hides it and records the note as seen.
 */
import { useEffect, useState } from 'react';
import { ScrollView, StyleSheet, Text, View } from 'react-native';
import { Button, CenterCard, Tap, ThemedText } from '@/components/ui';
import type { ChangelogItem } from '@/lib/api/changelog';
import { openPath } from '@/lib/navigation';
import { whenIdle } from '@/lib/platform/idle';
import { noteSeen, unseenNote } from '@/lib/release-notes';
import { usePalette } from '@/lib/theme/use-theme';

/** Tells what is new, once for each release note, over whatever screen the app has started on. */
export function ChangelogBootstrapModal() {
  const { accentText, text } = usePalette();
  const [note, setNote] = useState<ChangelogItem | null>(null);
  // Starts as true, since the missing note already keeps the card away. It is separate from the
  // note so that closing hides the card without clearing its content.
  const [open, setOpen] = useState(true);
  // Runs once, on mount, and hands the return value of whenIdle to React as the cleanup. A failed
  // lookup is ignored: the note stays null and the start of the app isn't disturbed.
  useEffect(() => whenIdle(() => unseenNote().then(setNote, () => {})), []);
  if (!note) return null;

  // The note is recorded here and not when it appears, so one that was never closed can be shown
  // again at the next start.
  const close = () => {
    setOpen(false);
    noteSeen(note);
  };
  return (
    <CenterCard visible={open} label={note.title} onClose={close}>
      <View>
        <Text style={[styles.update, { color: accentText }]}>UPDATE</Text>
        <Text role="heading" style={[styles.title, { color: text }]}>
          {note.title}
        </Text>
        {note.version_tag ? <ThemedText type="hint">版本 {note.version_tag}</ThemedText> : null}
      </View>
      <ScrollView style={styles.scroll}>
        {note.body ? (
          <ThemedText style={styles.body}>{note.body}</ThemedText>
        ) : (
          <ThemedText type="hint">打开更新日志查看详情。</ThemedText>
        )}
      </ScrollView>
      <View style={styles.buttons}>
        <Tap onPress={close} style={styles.plain}>
          <ThemedText type="link">知道了</ThemedText>
        </Tap>
        <Button
          small
          title="查看全部"
          onPress={() => {
            // Closes first, so that the card doesn't lie over the changelog it opens, and the note
            // counts as seen on this way out too.
            close();
            openPath('/my/changelog');
          }}
        />
      </View>
    </CenterCard>
  );
}

/**
 * The text takes the height it needs up to 220 and scrolls beyond that, which keeps the buttons
 * below it in view.
 */
const styles = StyleSheet.create({
  update: { fontSize: 12, fontWeight: '700', letterSpacing: 1 },
  title: { marginVertical: 4, fontSize: 18, fontWeight: '700' },
  scroll: { flexGrow: 0, maxHeight: 220 },
  body: { fontSize: 14, lineHeight: 22 },
  buttons: { flexDirection: 'row', justifyContent: 'flex-end', alignItems: 'center', gap: 8 },
  plain: { paddingHorizontal: 12, paddingVertical: 8 },
});
