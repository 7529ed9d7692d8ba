/*
 * Shows a row that unfolds a box with a link field and a start button. All state lives in
 * useQuickImport; this code only binds it to the controls.
 */
import { StyleSheet, View } from 'react-native';
import { Button, ListRow, TextField, ThemedText } from '@/components/ui';
import { VIDEO_HOSTS } from '@/lib/courses/media-sites';
import { useQuickImport } from '@/lib/discover/quick-import';

/** Makes a course of a video's link, in a box that unfolds below its row. */
export function QuickImport() {
  // What was typed (link) and the address to import (url) are separate: the field shows the first,
  // while the button stays disabled until there is the second. During a run the field can't be
  // edited.
  const { isOpen, toggle, link, type, url, busy, run } = useQuickImport();
  return (
    <>
      <ListRow
        left={<ThemedText style={styles.emoji}>📺</ThemedText>}
        title="粘贴 B 站视频链接"
        subtitle="自动解析视频，生成学习课程"
        open={isOpen}
        onPress={toggle}
      />
      {isOpen ? (
        <View style={styles.box}>
          <TextField
            bare
            label="B 站视频链接"
            placeholder={`粘贴 B 站链接，如 https://www.${VIDEO_HOSTS[0]}/video/BVxxx`}
            most={500}
            value={link}
            onChangeText={type}
            editable={!busy}
            inputMode="url"
            autoCapitalize="none"
            autoCorrect={false}
            returnKeyType="done"
            clearButtonMode="while-editing"
          />
          <Button title={busy ? '正在生成…' : '开始生成'} busy={busy} disabled={!url} onPress={run} />
        </View>
      ) : null}
    </>
  );
}

const styles = StyleSheet.create({
  emoji: { fontSize: 22, lineHeight: 28 },
  box: { gap: 10, paddingHorizontal: 14, paddingBottom: 14 },
});
