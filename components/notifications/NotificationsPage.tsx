/*
 * Shows system messages and the changelog under two tabs, each with its unread count. Marking
 * messages as read, all at once from the header or one by one by opening them, goes through
 * `markRead`, which then reloads the list and the count. A message also remembers locally that it
 * was opened, so it looks read before the server has answered. The two tabs' contents are mounted
 * in turn, not side by side.
 */
import type { Href } from 'expo-router';
import { router } from 'expo-router';
import { useState } from 'react';
import { FlatList, StyleSheet, View } from 'react-native';
import { ChangelogNotes } from '@/components/changelog/ChangelogPage';
import {
  EmptyState,
  HeaderButton,
  Icon,
  type IconName,
  ListFoot,
  Loaded,
  Screen,
  Segments,
  Tap,
  ThemedText,
  usePullToRefresh,
} from '@/components/ui';
import {
  type AppNotification,
  getNotifications,
  getUnreadNotificationCount,
  markNotificationsRead,
} from '@/lib/api/account';
import { changelogApi } from '@/lib/api/changelog';
import { reloadShown, useLoad, usePages } from '@/lib/load';
import { usePalette } from '@/lib/theme/use-theme';
import { getRelativeTime, shortMonthDay } from '@/lib/time';
import { useBusy } from '@/lib/use-busy';

/**
 * As a `Record` over the type's values it must name each of them, so a new kind of notification
 * fails to compile until it gets an icon and a colour.
 */
const TYPES: Record<AppNotification['type'], { icon: IconName; color: string }> = {
  system: { icon: 'megaphone-outline', color: '#6366f1' },
  course: { icon: 'library-outline', color: '#3b82f6' },
  agent: { icon: 'chatbubble-ellipses-outline', color: '#8b5cf6' },
  subscription: { icon: 'newspaper-outline', color: '#f59e0b' },
  study: { icon: 'book-outline', color: '#10b981' },
};

/** What the app has to tell the learner, and what is new in it. */
export function NotificationsPage({ asked }: { asked: string }) {
  // Anything but 'changelog' opens the system messages. `asked` counts only at the first render;
  // after that the tab is the learner's.
  const [tab, setTab] = useState<'system' | 'changelog'>(asked === 'changelog' ? 'changelog' : 'system');
  // Reads as 0 until it has loaded, so the header's button appears only once something is known to
  // be unread.
  const unread = useLoad(getUnreadNotificationCount.orThrow).data ?? 0;
  const news = useLoad(changelogApi.getLatest).data;
  // The empty list stands for all messages. `busy` keeps the button marked until the reloads are
  // through as well.
  const reading = useBusy(() => markRead([]));
  return (
    <Screen
      title="消息通知"
      right={
        tab === 'system' && unread ? (
          <HeaderButton kind="soft" title="全部已读" busy={reading.busy} onPress={reading.run} />
        ) : null
      }
    >
      <View style={styles.tabs}>
        <Segments
          options={[
            { value: 'system', label: '系统消息', unread },
            { value: 'changelog', label: '功能更新', unread: news?.unread_count },
          ]}
          value={tab}
          onChange={setTab}
        />
      </View>
      {tab === 'system' ? <SystemMessages /> : <ChangelogNotes />}
    </Screen>
  );
}

/** All of them, where none are named. */
async function markRead(ids: number[]) {
  // A falsy answer is turned into an error, so that callers have one way to learn of failure;
  // nothing is reloaded then.
  if (!(await markNotificationsRead(ids))) throw new Error('请稍后重试');
  // These are the same two loaders that the list and the count above read from, so both are
  // brought up to date together.
  await Promise.all([reloadShown(getNotifications.orThrow), reloadShown(getUnreadNotificationCount.orThrow)]);
}

/**
 * Pages are merged by id in a `Map`: ids 9, 8, 8, 7 become three rows, where the second 8 keeps
 * the first one's place but brings the newer data. Without this, two rows would share a key.
 * Reaching the end loads no further after a failed page, or each scroll to the bottom would ask
 * again.
 */
function SystemMessages() {
  const load = usePages(getNotifications.orThrow, { limit: 20 });
  const refreshControl = usePullToRefresh(load.reload);
  return (
    <Loaded load={load}>
      {(items) => (
        <FlatList
          // What came meanwhile moves the rest on, so that a notice can come twice.
          data={[...new Map(items.map((item) => [item.id, item])).values()]}
          keyExtractor={({ id }) => String(id)}
          refreshControl={refreshControl}
          onEndReached={() => !load.moreFailed && load.more()}
          contentContainerStyle={styles.list}
          renderItem={({ item }) => <Message message={item} />}
          ListEmptyComponent={<EmptyState icon="notifications-off-outline" title="暂无系统消息" />}
          ListFooterComponent={<ListFoot load={load} />}
        />
      )}
    </Loaded>
  );
}

function Message({ message }: { message: AppNotification }) {
  const { cardBackground, primary, mutedIcon } = usePalette();
  const { id, type, title, body, created_at, link } = message;
  // Set on opening and joined with the server's `is_read`, so the dot goes at once.
  const [isSeen, see] = useState(false);
  const isRead = message.is_read || isSeen;
  // The server may send a kind that this app doesn't know yet; it gets the look of a system
  // message.
  const { icon, color } = TYPES[type] ?? TYPES.system;
  // A message that is already read sends no second request. The link is followed without waiting
  // for the marking, and whether or not it succeeds.
  const open = () => {
    // A rejection is handled only after this function has run on, so `see(true)` comes first and a
    // failure takes it back: the message is unread again and the next press retries.
    if (!isRead) markRead([id]).catch(() => see(false));
    see(true);
    if (link) router.push(link as Href);
  };
  return (
    <Tap
      label={`${isRead ? '' : '未读，'}${title}，${body}`}
      onPress={open}
      style={[styles.message, { backgroundColor: cardBackground }, isRead && styles.read]}
    >
      <View style={[styles.tile, { backgroundColor: `${color}18` }]}>
        <Icon name={icon} size={20} color={color} />
      </View>
      <View style={styles.words}>
        <View style={styles.line}>
          <ThemedText numberOfLines={2} style={styles.title}>
            {title}
          </ThemedText>
          {isRead ? null : <View style={[styles.dot, { backgroundColor: primary }]} />}
        </View>
        <ThemedText type="hint" numberOfLines={2}>
          {body}
        </ThemedText>
        <ThemedText type="hint" style={styles.time}>
          {getRelativeTime(created_at, { gap: ' ', days: 7, far: shortMonthDay })}
        </ThemedText>
      </View>
      {link ? <Icon name="chevron-forward" size={18} color={mutedIcon} /> : null}
    </Tap>
  );
}

const styles = StyleSheet.create({
  tabs: { paddingHorizontal: 16, paddingTop: 12 },
  list: { gap: 10, padding: 16 },
  message: { flexDirection: 'row', alignItems: 'center', gap: 12, borderRadius: 14, padding: 14 },
  read: { opacity: 0.72 },
  tile: { width: 40, height: 40, borderRadius: 12, alignItems: 'center', justifyContent: 'center' },
  words: { flex: 1, gap: 2 },
  line: { flexDirection: 'row', alignItems: 'center', gap: 6 },
  title: { flexShrink: 1, fontSize: 15, fontWeight: '700' },
  dot: { width: 8, height: 8, borderRadius: 4 },
  time: { fontSize: 12 },
});
