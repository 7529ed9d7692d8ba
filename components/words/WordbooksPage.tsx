import { FlatList, StyleSheet, Text, View } from 'react-native';
import { FolderStyleIconWrap } from '@/components/library/LeadingMark';
import { Card, ListRow, Loaded, Screen, SignedIn, ThemedText, usePullToRefresh } from '@/components/ui';
import { wordbookApi } from '@/lib/api/wordbooks';
import { useLoad } from '@/lib/load';
import { openPath } from '@/lib/navigation';
import { usePalette } from '@/lib/theme/use-theme';

const TITLE = '背单词';

/** The books of words that a learner has. */
export const WordbooksPage = () => (
  <SignedIn title={TITLE}>
    <Wordbooks />
  </SignedIn>
);

function Wordbooks() {
  const load = useLoad(wordbookApi.wordbookMine);
  const refreshControl = usePullToRefresh(load.reload);
  const { primary } = usePalette();
  return (
    <Screen title={TITLE}>
      <Loaded load={load}>
        {({ books = [] }) => (
          <FlatList
            data={books}
            keyExtractor={({ content_id }) => String(content_id)}
            refreshControl={refreshControl}
            contentContainerStyle={styles.page}
            ListHeaderComponent={
              <ThemedText type="hint">
                {books.length
                  ? `已加入 ${books.length} 本词书 · 建议先从当日加权抽样一轮起步`
                  : '暂无词书，先到市场中添加 CET-4 等内置词书'}
              </ThemedText>
            }
            renderItem={({ item: { content_id, title, icon, studied_distinct, word_count } }) => (
              <Card>
                <ListRow
                  lines={2}
                  subtitleLines={2}
                  left={
                    <FolderStyleIconWrap color={primary}>
                      <Text style={styles.icon}>{icon?.trim() || '📖'}</Text>
                    </FolderStyleIconWrap>
                  }
                  title={title}
                  subtitle={`进度 ${studied_distinct}/${word_count}（至少出现过一次复习记录的卡片数）`}
                  onPress={() =>
                    openPath('/tools/word-memo/book/[contentId]', { contentId: content_id, title })
                  }
                />
              </Card>
            )}
            ItemSeparatorComponent={Gap}
          />
        )}
      </Loaded>
    </Screen>
  );
}

const Gap = () => <View style={styles.gap} />;

const styles = StyleSheet.create({
  page: { gap: 12, padding: 16 },
  icon: { fontSize: 22 },
  gap: { height: 10 },
});
