import { StyleSheet, View } from 'react-native';
import { Button, CardSkeleton, EmptyState, ThemedText } from '@/components/ui';
import type { Course } from '@/lib/api/courses';
import { FREE } from '@/lib/courses/outline';
import type { Outline } from '@/lib/courses/use-outline';
import { usePalette } from '@/lib/theme/use-theme';
import { OutlineList, type Page } from './OutlineList';
import { UpdateCard } from './UpdateCard';

type Props = { page: Page; course: Course; load: Outline['updates']; isPreview: boolean };

/** The outline as it grew: the newest update first. */
export function LearningPathTimeline({ page, course, load, isPreview }: Props) {
  const { cardBackground, border } = usePalette();
  const { data: updates, hasMore, more, loadingMore, moreFailed } = load;
  const cards = cardsOf(updates ?? [], isPreview);
  const end = hasMore ? (
    <Button
      kind="soft"
      title={moreFailed ? '加载失败，点此重试' : '加载更早的更新'}
      busy={loadingMore}
      onPress={more}
    />
  ) : (
    <ThemedText type="hint" style={styles.end}>
      到底啦 · 共 {cards.length} 次更新
    </ThemedText>
  );
  return (
    <OutlineList
      page={page}
      load={load}
      waiting={<Waiting />}
      data={cards}
      renderItem={(card, place) => (
        <UpdateCard course={course} isLast={place === cards.length - 1} {...card} />
      )}
      foot={
        cards.length ? (
          end
        ) : updates ? (
          <View style={[styles.none, { backgroundColor: cardBackground, borderColor: border }]}>
            <EmptyState
              icon="time-outline"
              title="暂无更新"
              description="本课程使用时间线模式，新内容会按批次出现在这里。"
            />
          </View>
        ) : null
      }
    />
  );
}

function cardsOf(updates: NonNullable<Props['load']['data']>, isPreview: boolean) {
  let before = 0;
  return updates.map(({ batch, entries = [] }) => {
    const firstLocked = isPreview ? FREE - before : Number.POSITIVE_INFINITY;
    before += entries.length;
    return { key: String(batch.id), batch, entries, firstLocked };
  });
}

const Waiting = () => (
  <View aria-label="加载中" style={styles.waiting}>
    {[0, 1, 2].map((card) => (
      <CardSkeleton key={card} height={120} borderRadius={14} />
    ))}
  </View>
);

const styles = StyleSheet.create({
  end: { paddingVertical: 12, textAlign: 'center' },
  none: { borderWidth: 1, borderRadius: 14 },
  waiting: { gap: 12 },
});
