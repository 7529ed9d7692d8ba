import { FlatList, StyleSheet, View } from 'react-native';
import {
  Button,
  Card,
  HeaderButton,
  Loaded,
  NOTHING_YET,
  Pill,
  Screen,
  SignedIn,
  ThemedText,
  usePullToRefresh,
} from '@/components/ui';
import { listProactiveMessages, markAllProactiveRead, type ProactiveMessage } from '@/lib/api/chat';
import { proactiveRowMeta } from '@/lib/chat/reminders';
import { isAwaited, useLoad } from '@/lib/load';
import { openPath } from '@/lib/navigation';
import { usePalette } from '@/lib/theme/use-theme';
import { getRelativeTime, shortMonthDay } from '@/lib/time';
import { useBusy } from '@/lib/use-busy';

const TITLE = 'AI 提醒';

/** What the assistants tell by themselves. */
export const CompanionFeedPage = () => (
  <SignedIn title={TITLE}>
    <Feed />
  </SignedIn>
);

function Feed() {
  const load = useLoad(listProactiveMessages, { limit: 50 });
  const refreshControl = usePullToRefresh(load.reload);
  const unread = load.data?.unread_count ?? 0;
  const marking = useBusy(
    async () => {
      if (!(await markAllProactiveRead().then(Boolean, () => false))) return;
      await load.change((feed) => ({
        ...feed,
        unread_count: 0,
        messages: feed.messages.map((message) => ({ ...message, is_read: true })),
      }));
    },
    { failed: '操作失败' },
  );
  return (
    <Screen
      title={TITLE}
      subtitle={isAwaited(load) ? NOTHING_YET : unread ? `${unread} 条未读` : undefined}
      right={
        <HeaderButton
          kind="soft"
          title="全部已读"
          busy={marking.busy}
          disabled={!unread}
          onPress={marking.run}
        />
      }
    >
      <Loaded load={{ ...load, data: load.data?.messages }} empty={NOTHING}>
        {(messages) => (
          <FlatList
            data={messages}
            keyExtractor={({ id }) => String(id)}
            refreshControl={refreshControl}
            contentContainerStyle={styles.page}
            renderItem={({ item }) => <Reminder message={item} />}
          />
        )}
      </Loaded>
    </Screen>
  );
}

const NOTHING = {
  icon: 'notifications-off-outline',
  title: '暂无主动消息',
  description: 'AI 助手会在你有未完成任务、新学习建议时主动给你发消息',
} as const;

function Reminder({ message }: { message: ProactiveMessage }) {
  const { accentText, softBackground } = usePalette();
  const { label, icon, isSchedule } = proactiveRowMeta(message);
  return (
    <Card style={styles.card}>
      <View style={styles.head}>
        <Pill label={label} icon={icon} color={accentText} fill={softBackground} />
        <ThemedText type="hint">
          {getRelativeTime(message.created_at, { days: 7, far: shortMonthDay })}
        </ThemedText>
      </View>
      <ThemedText style={styles.words}>{message.content}</ThemedText>
      {isSchedule ? (
        <Button
          small
          kind="soft"
          icon="calendar-outline"
          title="去日历"
          onPress={() => openPath('/calendar')}
          style={styles.calendar}
        />
      ) : null}
    </Card>
  );
}

const styles = StyleSheet.create({
  page: { gap: 12, padding: 16 },
  card: { gap: 10, padding: 14 },
  head: { flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between' },
  words: { fontSize: 15, lineHeight: 23 },
  calendar: { alignSelf: 'flex-start' },
});
