import { ScrollView, StyleSheet } from 'react-native';
import { Card, EmptyState, Loaded, Pill, ThemedText, usePullToRefresh } from '@/components/ui';
import { type FeedbackItem, feedbackApi } from '@/lib/api/feedback';
import { feedbackCategory } from '@/lib/feedback/categories';
import { useLoad } from '@/lib/load';
import { openPath } from '@/lib/navigation';
import { usePerson } from '@/lib/person';
import { clip } from '@/lib/text';
import { RecordRow } from './RecordRow';
import { useOwnWishes, WishRow } from './WishRecords';

/** What the learner has written to the makers, and what they wished the app could do. */
export function FeedbackRecords() {
  const person = usePerson();
  const feedback = useLoad(feedbackApi.getList.orThrow, person ? {} : null);
  const wishes = useOwnWishes({ feature_only: true });
  const refreshControl = usePullToRefresh(() => Promise.all([feedback.reload(), wishes.reload()]));
  if (!person) return <EmptyState icon="mail-outline" title="登录后可查看已提交的反馈与官方回复" />;
  return (
    <ScrollView refreshControl={refreshControl} contentContainerStyle={styles.page}>
      <Loaded load={feedback}>
        {({ items }) =>
          items.length ? (
            <Card>
              {items.map((item, place) => (
                <Row key={item.id} item={item} divided={place > 0} />
              ))}
            </Card>
          ) : (
            <EmptyState icon="mail-outline" title="暂无反馈记录" />
          )
        }
      </Loaded>
      {wishes.data?.items.length ? (
        <>
          <ThemedText type="hint">我在需求广场提的需求</ThemedText>
          <Card>
            {wishes.data.items.map((wish, place) => (
              <WishRow key={wish.id} wish={wish} divided={place > 0} />
            ))}
          </Card>
        </>
      ) : null}
    </ScrollView>
  );
}

const MOST_SHOWN = 80;

function Row({ item, divided }: { item: FeedbackItem; divided: boolean }) {
  const { id, category, content, status, created_at } = item;
  const reply = item.official_reply?.trim();
  return (
    <RecordRow
      kind={feedbackCategory(category)}
      time={created_at}
      text={clip(content, MOST_SHOWN, '…')}
      note={reply && `回复：${reply}`}
      status={
        <Pill
          label={reply || status === 'replied' ? '已回复' : '处理中'}
          {...(reply ? { color: '#065f46', fill: '#ecfdf5' } : { color: '#92400e', fill: '#fffbeb' })}
        />
      }
      divided={divided}
      onPress={() => openPath('/my/feedback/[id]', { id })}
    />
  );
}

const styles = StyleSheet.create({ page: { gap: 12, padding: 16 } });
