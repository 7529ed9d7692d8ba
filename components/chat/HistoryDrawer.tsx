import { useState } from 'react';
import { FlatList, StyleSheet, useWindowDimensions, View } from 'react-native';
import {
  Arriving,
  EmptyState,
  IconButton,
  Loaded,
  Overlay,
  SearchField,
  ThemedText,
  useLowerEdge,
  useSafeAreaInsets,
} from '@/components/ui';
import type { ChatSessionRow } from '@/lib/api/chat';
import { pastChats } from '@/lib/chat/past-chats';
import { useLoad } from '@/lib/load';
import { holdsWords } from '@/lib/text';
import { usePalette } from '@/lib/theme/use-theme';
import { SessionRow } from './SessionRow';

type Props = {
  visible: boolean;
  onClose: () => void;
  currentId: string;
  onChoose: (session: ChatSessionRow) => void;
};

/** Conversations to go on with, in a drawer from the left. */
export function HistoryDrawer({ visible, onClose, ...list }: Props) {
  const { cardBackground } = usePalette();
  const { top } = useSafeAreaInsets();
  const bottom = useLowerEdge();
  const width = Math.round(Math.min(320, 0.82 * useWindowDimensions().width));
  return (
    <Overlay visible={visible} onClose={onClose} label="历史对话" veil="rgba(0, 0, 0, 0.4)">
      <Arriving
        from={-width}
        sideways
        style={[
          styles.drawer,
          { width, paddingTop: top + 8, paddingBottom: bottom, backgroundColor: cardBackground },
        ]}
      >
        <View style={styles.head}>
          <ThemedText role="heading" style={styles.title}>
            历史对话
          </ThemedText>
          <IconButton icon="close" label="关闭" onPress={onClose} />
        </View>
        <Sessions {...list} />
      </Arriving>
    </Overlay>
  );
}

function Sessions({ currentId, onChoose }: Pick<Props, 'currentId' | 'onChoose'>) {
  const [typed, type] = useState('');
  const load = useLoad(pastChats);
  const isFound = ({ title, last_message, session_id }: ChatSessionRow) =>
    holdsWords([title, last_message, session_id].join('\n'), typed.trim());
  return (
    <>
      <View style={styles.search}>
        <SearchField placeholder="搜索对话" value={typed} onChange={type} />
      </View>
      <Loaded load={load}>
        {(sessions) => (
          <FlatList
            data={sessions.filter(isFound)}
            keyExtractor={({ id }) => String(id)}
            keyboardShouldPersistTaps="handled"
            contentContainerStyle={styles.rows}
            ListEmptyComponent={<EmptyState title={typed.trim() ? '没有匹配的对话' : '暂无历史对话'} />}
            renderItem={({ item }) => (
              <SessionRow
                session={item}
                isCurrent={item.session_id === currentId}
                onPress={() => onChoose(item)}
              />
            )}
          />
        )}
      </Loaded>
    </>
  );
}

const styles = StyleSheet.create({
  drawer: { position: 'absolute', top: 0, bottom: 0, left: 0 },
  head: { flexDirection: 'row', alignItems: 'center', paddingLeft: 16, paddingRight: 4 },
  title: { flex: 1, fontSize: 17, fontWeight: '700' },
  search: { paddingHorizontal: 16, paddingVertical: 8 },
  rows: { gap: 4, padding: 8 },
});
