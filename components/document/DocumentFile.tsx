/*
 * Shows a document's title, a hint to read it elsewhere, and one button that hands it on. The
 * button runs the function that useSharePdf makes from the address and title. It goes through
 * useBusy, whose busy flag sets both the button's caption and its state while the share is being
 * prepared.
 */
import { StyleSheet, View } from 'react-native';
import { Button, Icon, ThemedText } from '@/components/ui';
import { useSharePdf } from '@/lib/library/use-share-pdf';
import { usePalette } from '@/lib/theme/use-theme';
import { useBusy } from '@/lib/use-busy';

/** A document of which nothing but its address is known. */
export function DocumentFile({ title, url }: { title: string; url: string }) {
  const { mutedIcon } = usePalette();
  const { busy, run } = useBusy(useSharePdf(url, title));
  return (
    <View style={styles.middle}>
      <Icon name="document-text-outline" size={56} color={mutedIcon} />
      <ThemedText style={styles.title}>{title}</ThemedText>
      <ThemedText type="hint">在手机浏览器或 PDF 阅读器中查看完整文档</ThemedText>
      <Button
        icon="share-social-outline"
        title={busy ? '准备中...' : '更多打开方式'}
        busy={busy}
        onPress={run}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  middle: { flex: 1, alignItems: 'center', justifyContent: 'center', gap: 14, padding: 32 },
  title: { fontSize: 17, fontWeight: '600', textAlign: 'center' },
});
