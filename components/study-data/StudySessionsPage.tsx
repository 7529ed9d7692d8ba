/*
 * Lists study records page by page for a signed-in learner. `usePages` holds the pages loaded so
 * far; reaching the end of the list asks for more, while the button and the pull gesture both
 * reload. Before they are drawn, the entries are reduced to one for each key, and each is then put
 * into words relative to the current time.
 */
import { FlatList, StyleSheet, Text, View } from 'react-native';
import {
  IconButton,
  ListFoot,
  Loaded,
  Screen,
  SignedIn,
  Spinner,
  ThemedErrorBanner,
  ThemedText,
  usePullToRefresh,
} from '@/components/ui';
import { type StudyTimelineEntry, studyRecordApi } from '@/lib/api/study-records';
import { usePages } from '@/lib/load';
import { keyOf, summaryOf } from '@/lib/study/timeline';
import { usePalette } from '@/lib/theme/use-theme';
import { useBusy } from '@/lib/use-busy';
import { useNow } from '@/lib/use-now';

/**
 * Shared by the sign-in wrapper and the screen itself, so the heading is the same in both.
 */
const TITLE = '最近学习';

/** Everything that was studied, the last first. */
export const StudySessionsPage = () => (
  <SignedIn title={TITLE}>
    <Timeline />
  </SignedIn>
);

/**
 * A component of its own inside `SignedIn`, so that its hooks, the loading among them, belong to
 * what the wrapper shows and not to the page around it.
 */
function Timeline() {
  // Fetched 50 at a time. Pages can overlap, and `keyOf` also gives the list its React keys, which
  // must not repeat. `onceEach` therefore goes through a Map: a repeated key keeps its first place
  // but takes the later entry, so A, B, C and a newer C become A, B and the newer C.
  const timeline = usePages(studyRecordApi.getTimeline, { limit: 50 });
  // `moreFailed` tells two failures apart. If a further page failed, the banner at the top stays
  // away and scrolling stops asking, which would otherwise repeat the failing request at each end
  // reached; `ListFoot` gets the whole state. Any other error shows in the banner, with `reload`
  // as the retry.
  const { reload, error, total = 0, more, moreFailed } = timeline;
  const now = useNow();
  // Wraps the same `reload` for the button alone, which gives way to a spinner while its own run
  // lasts and so can't be pressed twice.
  const refreshing = useBusy(reload);
  const refreshControl = usePullToRefresh(reload);
  return (
    <Screen
      title={TITLE}
      right={
        refreshing.busy ? (
          <Spinner style={styles.refreshing} />
        ) : (
          <IconButton icon="refresh" label="刷新" onPress={refreshing.run} />
        )
      }
    >
      <Loaded load={timeline}>
        {(entries) => (
          <FlatList
            data={onceEach(entries)}
            keyExtractor={keyOf}
            refreshControl={refreshControl}
            onEndReached={() => !moreFailed && more()}
            onEndReachedThreshold={1}
            contentContainerStyle={styles.list}
            ListHeaderComponent={
              <View style={styles.head}>
                {error && !moreFailed ? <ThemedErrorBanner message={error.message} onRetry={reload} /> : null}
                <ThemedText type="hint">课程学习与题库练习按最近活动时间合并展示。</ThemedText>
                <ThemedText type="hint">共 {total} 条</ThemedText>
              </View>
            }
            ListEmptyComponent={
              <ThemedText type="hint">暂无记录。完成课程学习或题库练习后，下拉刷新即可在此查看。</ThemedText>
            }
            ListFooterComponent={<ListFoot load={timeline} />}
            renderItem={({ item }) => <Entry entry={item} now={now} />}
          />
        )}
      </Loaded>
    </Screen>
  );
}

/** What was studied meanwhile moves the rest on, so that a round can come twice. */
const onceEach = (entries: StudyTimelineEntry[]) => [
  ...new Map(entries.map((entry) => [keyOf(entry), entry])).values(),
];

/**
 * Headline and details are nested in one Text, so they wrap together and share the limit of three
 * lines. Empty details are dropped before the separator is added: B, nothing and C after headline
 * A read “A · B · C”.
 */
function Entry({ entry, now }: { entry: StudyTimelineEntry; now: Date }) {
  const { text, mutedIcon, border } = usePalette();
  // `now` is handed down from the list, so all rows are worded against the same moment.
  const { headline, details, isCompleted } = summaryOf(entry, now);
  return (
    <View style={[styles.row, { borderColor: border }]}>
      <Text numberOfLines={3} style={[styles.words, { color: mutedIcon }]}>
        <Text style={[styles.headline, { color: text }]}>{headline}</Text>
        {details.filter(Boolean).map((detail) => ` · ${detail}`)}
      </Text>
      <Text style={[styles.mark, { color: isCompleted ? '#16a34a' : mutedIcon }]}>
        {isCompleted ? '已完成' : '未完成'}
      </Text>
    </View>
  );
}

const styles = StyleSheet.create({
  list: { padding: 16 },
  head: { gap: 4, paddingBottom: 8 },
  row: {
    minHeight: 48,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 10,
    borderTopWidth: StyleSheet.hairlineWidth,
    paddingVertical: 10,
  },
  words: { flex: 1, fontSize: 13, lineHeight: 20 },
  headline: { fontSize: 14, fontWeight: '700' },
  mark: { fontSize: 12 },
  refreshing: { width: 44, height: 44 },
});
