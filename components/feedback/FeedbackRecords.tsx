import { ScrollView, StyleSheet } from 'react-native';
import { Card, EmptyState, ListRow, Loaded, ThemedText, usePullToRefresh } from '@/components/ui';
import { feedbackApi } from '@/lib/api/feedback';
import { getPlatformRequests } from '@/lib/api/requests';
import { feedbackCategory } from '@/lib/feedback/categories';
import { useLoad } from '@/lib/load';
import { openPath } from '@/lib/navigation';
import { usePerson } from '@/lib/person';
import { statusOf } from '@/lib/requests/board';
import { calendarDay } from '@/lib/time';

/** What the learner has written to the makers, and what they wished for on the board. */
export function FeedbackRecords() {
  const person = usePerson();
  const feedback = useLoad(feedbackApi.getList.orThrow, person ? {} : null);
  const requests = useLoad(getPlatformRequests.orThrow, person ? { mine_only: true, sort: 'newest' } : null);
  const refreshControl = usePullToRefresh(() => Promise.all([feedback.reload(), requests.reload()]));
  if (!person)
    return (
      <EmptyState
        icon="mail-outline"
        title="登录后可查看反馈记录"
        description="未登录时提交的反馈没有记录。"
      />
    );
  return (
    <ScrollView refreshControl={refreshControl} contentContainerStyle={styles.page}>
      <Loaded load={feedback}>
        {({ items }) =>
          items.length ? (
            <Card>
              {items.map(({ id, category, content, status, official_reply, created_at }, place) => (
                <ListRow
                  key={id}
                  divided={place > 0}
                  title={content}
                  lines={2}
                  subtitle={[
                    feedbackCategory(category),
                    calendarDay(created_at),
                    official_reply || (status === 'replied' ? '已回复' : '待回复'),
                  ].join(' · ')}
                  onPress={() => openPath('/my/feedback/[id]', { id })}
                />
              ))}
            </Card>
          ) : (
            <EmptyState icon="mail-outline" title="暂无反馈记录" />
          )
        }
      </Loaded>
      {requests.data?.items.length ? (
        <>
          <ThemedText type="hint">我在需求广场提的需求</ThemedText>
          <Card>
            {requests.data.items.map((request, place) => (
              <ListRow
                key={request.id}
                divided={place > 0}
                title={request.title}
                lines={2}
                subtitle={`${statusOf(request).label} · ${request.vote_count} 支持`}
                onPress={() => openPath('/my/platform-request/[id]', { id: request.id })}
              />
            ))}
          </Card>
        </>
      ) : null}
    </ScrollView>
  );
}

const styles = StyleSheet.create({ page: { gap: 12, padding: 16 } });
