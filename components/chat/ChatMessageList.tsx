import { type ReactNode, type Ref, useImperativeHandle, useRef } from 'react';
import { FlatList, StyleSheet, View } from 'react-native';
import { EmptyState } from '@/components/ui';
import type { ChatMessage } from '@/lib/chat/messages';

export type ChatMessageListHandle = { scrollToBottom: () => void };
type Props = {
  messages: ChatMessage[];
  isConnecting: boolean;
  renderMessage: (message: ChatMessage) => ReactNode;
  ref?: Ref<ChatMessageListHandle>;
};

/** What was said, the newest at the foot, where it opens and stays unless one reads further up. */
export function ChatMessageList({ messages, isConnecting, renderMessage, ref }: Props) {
  const list = useRef<FlatList<ChatMessage>>(null);
  useImperativeHandle(ref, () => ({
    scrollToBottom: () => list.current?.scrollToOffset({ offset: 0, animated: true }),
  }));
  return (
    <View style={styles.fill}>
      {messages.length || isConnecting ? (
        <FlatList
          ref={list}
          inverted
          data={messages.toReversed()}
          keyExtractor={({ id }) => id}
          renderItem={({ item }) => <View style={styles.row}>{renderMessage(item)}</View>}
          keyboardShouldPersistTaps="handled"
          showsVerticalScrollIndicator={false}
          // Whoever reads further up isn't moved by what comes below.
          maintainVisibleContentPosition={{ minIndexForVisible: 1, autoscrollToTopThreshold: 40 }}
          contentContainerStyle={styles.page}
        />
      ) : (
        <EmptyState icon="chatbubble-ellipses-outline" title="开始对话吧" description="支持上传图片和文件" />
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  fill: { flex: 1 },
  // Drawn upside down: its end is what one sees at the top.
  page: { flexGrow: 1, justifyContent: 'flex-end', paddingHorizontal: 16, paddingTop: 8, paddingBottom: 16 },
  row: { paddingVertical: 6 },
});
