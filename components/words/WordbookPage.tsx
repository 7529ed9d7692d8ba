import { ScrollView, StyleSheet, View } from 'react-native';
import { Button, Card, ListRow, Loaded, Screen, ThemedText } from '@/components/ui';
import { useLoad } from '@/lib/load';
import { backTo, openPath } from '@/lib/navigation';
import { wordbook } from '@/lib/words/book';
import { paramsOf, type WordPlace } from '@/lib/words/place';

/** A book of words: how much of it is known, and the ways to learn it. */
export function WordbookPage({ place }: { place: WordPlace }) {
  const load = useLoad(wordbook, { content_id: place.contentId });
  const params = paramsOf(place);
  return (
    <Screen title={place.title || '词书'} onBack={backTo('/tools/word-memo')}>
      <Loaded whole load={load}>
        {({ word_count, studied_distinct, groups = [] }) => (
          <ScrollView contentContainerStyle={styles.page}>
            <Card style={styles.summary}>
              <ThemedText style={styles.count}>
                {studied_distinct}/{word_count}
              </ThemedText>
              <ThemedText type="hint" style={styles.center}>
                已复习卡片（distinct） / 总词数 · 今日背诵采用加权抽样优先薄弱词
              </ThemedText>
            </Card>
            <View style={styles.row}>
              <Button
                icon="albums-outline"
                title="卡片背诵"
                onPress={() => openPath('/tools/word-memo/review', params)}
                style={styles.half}
              />
              <Button
                kind="soft"
                icon="mic-outline"
                title="听写测验"
                onPress={() => openPath('/tools/word-memo/dictate', params)}
                style={styles.half}
              />
            </View>
            <ThemedText type="heading" style={styles.heading}>
              单元
            </ThemedText>
            <ThemedText type="hint">点击下方单元进入该单元词汇列表</ThemedText>
            <Card>
              {groups.map((group, at) => (
                <ListRow
                  key={group.id}
                  lines={2}
                  divided={at > 0}
                  title={group.title}
                  right={
                    <ThemedText type="hint">
                      {group.studied_distinct}/{group.card_count}
                    </ThemedText>
                  }
                  onPress={() =>
                    openPath('/tools/word-memo/vocabulary/[contentId]', {
                      ...params,
                      groupId: group.id,
                      groupTitle: group.title,
                    })
                  }
                />
              ))}
            </Card>
          </ScrollView>
        )}
      </Loaded>
    </Screen>
  );
}

const styles = StyleSheet.create({
  page: { gap: 12, padding: 16 },
  summary: { alignItems: 'center', gap: 6, padding: 20 },
  count: { fontSize: 34, fontWeight: '800' },
  center: { textAlign: 'center' },
  row: { flexDirection: 'row', gap: 10 },
  half: { flex: 1 },
  heading: { marginTop: 6 },
});
