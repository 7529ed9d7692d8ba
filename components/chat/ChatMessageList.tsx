import type { ReactNode, Ref } from 'react';
import { StyleSheet, View } from 'react-native';
import { ThemedText } from '@/components/ui';
import type { ChatMessage } from '@/lib/chat/messages';
import { usePalette } from '@/lib/theme/use-theme';
import { FootList, type FootListHandle } from './FootList';

type Props = {
  messages: ChatMessage[];
  isConnecting: boolean;
  renderMessage: (message: ChatMessage) => ReactNode;
  ref?: Ref<FootListHandle>;
};

/** What was said, the newest at the foot. */
export function ChatMessageList({ messages, isConnecting, renderMessage, ref }: Props) {
  const { icon } = usePalette();
  return (
    <View style={styles.fill}>
      {messages.length || isConnecting ? (
        <FootList
          ref={ref}
          items={messages}
          renderItem={(message) => <View style={styles.row}>{renderMessage(message)}</View>}
        />
      ) : (
        <View style={styles.empty}>
          <ThemedText style={styles.robot}>🤖</ThemedText>
          <ThemedText style={styles.begin}>开始对话吧</ThemedText>
          <ThemedText style={{ color: icon }}>支持上传图片和文件</ThemedText>
        </View>
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  fill: { flex: 1 },
  row: { paddingVertical: 6 },
  empty: { alignItems: 'center', gap: 8, paddingTop: 80 },
  robot: { fontSize: 56, lineHeight: 72 },
  begin: { fontSize: 17, fontWeight: '600' },
});
