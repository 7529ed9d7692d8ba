import { useState } from 'react';
import { FlatList, StyleSheet } from 'react-native';
import { PaperCard } from '@/components/papers/PaperCard';
import { PaperDownloadSheet } from '@/components/papers/PaperDownloadSheet';
import { Loaded, Screen, usePullToRefresh } from '@/components/ui';
import { listMyTestPapers, type TestPaper } from '@/lib/api/test-papers';
import { toTheEnd, useLoad } from '@/lib/load';
import { goBack } from '@/lib/navigation';

const allPapers = toTheEnd(listMyTestPapers.orThrow);

export default function PapersCenterScreen() {
  const papers = useLoad(allPapers, {});
  const [wanted, download] = useState<TestPaper | null>(null);
  const refreshControl = usePullToRefresh(papers.reload);
  return (
    <Screen title="试卷中心">
      <Loaded
        load={papers}
        empty={{
          icon: 'document-text-outline',
          title: '暂无试卷',
          description: '去题库详情页点击「组卷」开始',
          ctaLabel: '返回',
          onCtaPress: goBack,
        }}
      >
        {(list) => (
          <FlatList
            data={list}
            keyExtractor={({ id }) => String(id)}
            refreshControl={refreshControl}
            contentContainerStyle={styles.list}
            renderItem={({ item }) => (
              <PaperCard
                paper={item}
                onDownload={() => download(item)}
                onDeleted={() => papers.change((known) => known.filter(({ id }) => id !== item.id))}
              />
            )}
          />
        )}
      </Loaded>
      <PaperDownloadSheet paper={wanted} onClose={() => download(null)} />
    </Screen>
  );
}

const styles = StyleSheet.create({ list: { gap: 10, padding: 16 } });
