import { ScrollView, StyleSheet, Text, View } from 'react-native';
import { Icon, type IconName, Tap, ThemedText } from '@/components/ui';
import type { GeneratedMediaFile } from '@/lib/chat/messages';
import { openOutside } from '@/lib/navigation';
import { usePalette } from '@/lib/theme/use-theme';

function iconFor({ content_type, filename }: GeneratedMediaFile): IconName {
  if (content_type.startsWith('video/')) return 'videocam-outline';
  const isSound = content_type.startsWith('audio/') || /\.(mp3|wav|m4a|aac|opus)(\?.*)?$/i.test(filename);
  return isSound ? 'musical-notes-outline' : 'document-outline';
}

/** What the assistant has made while one was here. */
export function MadeFiles({ files }: { files: GeneratedMediaFile[] }) {
  const { softBackground, border, accentText, text } = usePalette();
  if (!files.length) return null;
  return (
    <View style={[styles.strip, { borderColor: border }]}>
      <ThemedText type="hint" style={styles.title}>
        本次生成文件
      </ThemedText>
      <ScrollView horizontal showsHorizontalScrollIndicator={false} contentContainerStyle={styles.files}>
        {files.map((file) => (
          <Tap
            key={file.id}
            label={`打开 ${file.filename}`}
            onPress={() => openOutside(file.cos_url)}
            style={[styles.file, { backgroundColor: softBackground }]}
          >
            <Icon name={iconFor(file)} size={16} color={accentText} />
            <Text numberOfLines={1} style={[styles.name, { color: text }]}>
              {file.filename}
            </Text>
            <Text style={[styles.open, { color: accentText }]}>打开</Text>
          </Tap>
        ))}
      </ScrollView>
    </View>
  );
}

const styles = StyleSheet.create({
  strip: { gap: 6, borderBottomWidth: StyleSheet.hairlineWidth, paddingHorizontal: 16, paddingVertical: 8 },
  title: { fontSize: 11, fontWeight: '600' },
  files: { gap: 8 },
  file: {
    maxWidth: 220,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 6,
    borderRadius: 10,
    paddingHorizontal: 10,
    paddingVertical: 7,
  },
  name: { flexShrink: 1, fontSize: 13 },
  open: { fontSize: 12, fontWeight: '600' },
});
