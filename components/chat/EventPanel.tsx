import { FlatList, StyleSheet, View } from 'react-native';
import { Tap, ThemedText } from '@/components/ui';
import type { EventLog } from '@/lib/chat/event-log';
import { useStore } from '@/lib/store';
import { usePalette, useThemeColor } from '@/lib/theme/use-theme';

const COLORS: Record<string, string> = {
  error: '#f44336',
  tool_start: '#2196f3',
  tool_end: '#4caf50',
  phase_start: '#ff9800',
  thinking: '#9c27b0',
  run_end: '#8bc34a',
};

/** What an assistant goes through while it answers, step by step. */
export function EventPanel({ log }: { log: EventLog }) {
  const { icon, border } = usePalette();
  const entries = useStore(log.entries);
  const fill = useThemeColor({ light: '#fff8e1', dark: '#3d3000' }, 'background');
  return (
    <View style={[styles.panel, { backgroundColor: fill, borderColor: border }]}>
      <View style={styles.line}>
        <ThemedText style={styles.title}>实时执行过程</ThemedText>
        {entries.length ? (
          <Tap onPress={log.clear}>
            <ThemedText type="link" style={styles.text}>
              清空
            </ThemedText>
          </Tap>
        ) : null}
      </View>
      <FlatList
        data={entries}
        keyExtractor={({ id }) => id}
        ListEmptyComponent={<ThemedText type="hint">发送消息后显示本次实时执行过程...</ThemedText>}
        renderItem={({ item: { type, message, timestamp } }) => (
          <View style={styles.line}>
            <View style={[styles.dot, { backgroundColor: COLORS[type] ?? icon }]} />
            <ThemedText numberOfLines={2} style={[styles.message, styles.text]}>
              {message}
            </ThemedText>
            <ThemedText type="hint">{timestamp.toLocaleTimeString('zh-CN')}</ThemedText>
          </View>
        )}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  panel: {
    maxHeight: 180,
    borderBottomWidth: StyleSheet.hairlineWidth,
    paddingHorizontal: 16,
    paddingVertical: 8,
  },
  line: { flexDirection: 'row', alignItems: 'center', gap: 8, paddingVertical: 3 },
  title: { flex: 1, fontSize: 13, fontWeight: '600' },
  dot: { width: 6, height: 6, borderRadius: 3 },
  message: { flex: 1 },
  text: { fontSize: 12, lineHeight: 17 },
});
