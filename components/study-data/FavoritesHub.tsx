import { useState } from 'react';
import { ScrollView, StyleSheet } from 'react-native';
import { QuestionBankFavoritesPanel } from '@/components/review/FavoriteQuestions';
import {
  Card,
  ListRow,
  Loaded,
  Screen,
  SignedIn,
  TabRow,
  ThemedText,
  usePullToRefresh,
} from '@/components/ui';
import { studyRecordApi } from '@/lib/api/study-records';
import { groupByContent, starredFlashcards } from '@/lib/flashcards/marked-cards';
import { useMarkedCards } from '@/lib/flashcards/use-marked-cards';
import { useLoad } from '@/lib/load';
import { openPath } from '@/lib/navigation';

const TABS = [
  { value: 'qb', label: '题库' },
  { value: 'flashcard', label: '闪卡' },
  { value: 'course', label: '课程' },
] as const;
type Tab = (typeof TABS)[number]['value'];
const normalizeTab = (asked: string): Tab => TABS.find(({ value }) => value === asked)?.value ?? 'qb';

const TITLE = '收藏夹';

/** Everything that the learner has starred. */
export function FavoritesHub({ asked }: { asked: string }) {
  const [tab, setTab] = useState(normalizeTab(asked));
  const [applied, apply] = useState(asked);
  if (asked !== applied) {
    apply(asked);
    setTab(normalizeTab(asked));
  }
  return (
    <SignedIn title={TITLE}>
      <Screen title={TITLE}>
        <TabRow options={TABS} value={tab} onChange={setTab} />
        {tab === 'qb' ? <QuestionBankFavoritesPanel bankId={null} /> : null}
        {tab === 'flashcard' ? <Decks /> : null}
        {tab === 'course' ? <Courses /> : null}
      </Screen>
    </SignedIn>
  );
}

function Decks() {
  const load = useMarkedCards(starredFlashcards);
  const refreshControl = usePullToRefresh(load.reload);
  return (
    <Loaded
      load={{ ...load, data: load.data && groupByContent(load.data) }}
      empty={{ icon: 'albums-outline', title: '暂无收藏闪卡' }}
    >
      {(decks) => (
        <ScrollView refreshControl={refreshControl} contentContainerStyle={styles.page}>
          <ThemedText type="hint">选择闪卡内容</ThemedText>
          <Card>
            {decks.map(({ contentId, title, count }, place) => (
              <ListRow
                key={contentId}
                divided={place > 0}
                icon="layers-outline"
                title={title}
                lines={2}
                right={<ThemedText type="link">{count} 张</ThemedText>}
                onPress={() => openPath('/anki/favorites', { contentId })}
              />
            ))}
          </Card>
        </ScrollView>
      )}
    </Loaded>
  );
}

function Courses() {
  const load = useLoad(studyRecordApi.listStudyFavorites, { item_type: 'course', limit: 500 });
  const refreshControl = usePullToRefresh(load.reload);
  return (
    <Loaded
      load={load}
      empty={{
        icon: 'library-outline',
        title: '暂无收藏课程',
        ctaLabel: '去发现找课程',
        onCtaPress: () => openPath('/explore/market-search', { type: 'course' }),
      }}
    >
      {(courses) => (
        <ScrollView refreshControl={refreshControl} contentContainerStyle={styles.page}>
          <Card>
            {courses.map(({ id, item_id, title }, place) => (
              <ListRow
                key={id}
                divided={place > 0}
                icon="library-outline"
                title={title?.trim() || `课程 #${item_id}`}
                lines={2}
                onPress={() => openPath('/course/[id]', { id: item_id })}
              />
            ))}
          </Card>
        </ScrollView>
      )}
    </Loaded>
  );
}

const styles = StyleSheet.create({ page: { gap: 10, padding: 16 } });
