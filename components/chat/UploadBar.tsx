import { StyleSheet, View } from 'react-native';
import { Icon, ThemedText } from '@/components/ui';
import type { UploadProgress } from '@/lib/chat/use-draft';
import { usePalette } from '@/lib/theme/use-theme';

const inMegabytes = (bytes: number) => (bytes / 1024 ** 2).toFixed(2);

/** How far a file is on its way. */
export function UploadBar({ progress }: { progress: UploadProgress | null }) {
  const { primary } = usePalette();
  if (!progress) return null;
  const { filename, loaded, total } = progress;
  const percent = total ? Math.round((loaded / total) * 100) : 0;
  return (
    <View role="status" style={styles.bar}>
      <Icon name="cloud-upload-outline" size={16} color={primary} />
      <ThemedText type="hint" numberOfLines={1} style={styles.name}>
        {filename}
      </ThemedText>
      <ThemedText type="hint">
        {inMegabytes(loaded)} / {inMegabytes(total)} M{'  '}
        {percent}%
      </ThemedText>
    </View>
  );
}

const styles = StyleSheet.create({
  bar: { flexDirection: 'row', alignItems: 'center', gap: 8, paddingBottom: 8 },
  name: { flex: 1 },
});
