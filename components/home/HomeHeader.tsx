import { StyleSheet, Text, View } from 'react-native';
import { Column, CountBadge, Icon, IconButton, Tap, ThemedText, useSafeAreaInsets } from '@/components/ui';
import { getUnreadNotificationCount } from '@/lib/api/account';
import { useLoad } from '@/lib/load';
import { openPath } from '@/lib/navigation';
import { usePerson } from '@/lib/person';
import { useColorScheme, usePalette } from '@/lib/theme/use-theme';

/** Whose app it is, the way to search, and whether there is news. */
export function HomeHeader() {
  const { top } = useSafeAreaInsets();
  const { mutedIcon, text } = usePalette();
  const isDark = useColorScheme() === 'dark';
  const unread = useLoad(getUnreadNotificationCount.orThrow, usePerson() ? undefined : false).data ?? 0;
  return (
    <Column style={[styles.head, { paddingTop: top + 3 }]}>
      <ThemedText role="heading" aria-label="翎学 · 助你拿下每场考试" numberOfLines={1} style={styles.brand}>
        翎学<Text style={[styles.promise, { color: mutedIcon }]}>{'  '}助你拿下每场考试</Text>
      </ThemedText>
      <Tap
        label="搜一搜"
        onPress={() => openPath('/explore/market-search', { type: 'course' })}
        style={[
          styles.search,
          { backgroundColor: isDark ? 'rgba(255,255,255,0.08)' : 'rgba(15,23,42,0.05)' },
        ]}
      >
        <Icon name="search-outline" size={15} color={mutedIcon} />
        <ThemedText type="hint">搜一搜</ThemedText>
      </Tap>
      <View>
        <IconButton
          icon="notifications-outline"
          label={unread ? `通知，${unread} 条未读` : '通知'}
          color={text}
          onPress={() => openPath('/my/notifications')}
        />
        <View aria-hidden style={styles.badge}>
          <CountBadge count={unread} />
        </View>
      </View>
    </Column>
  );
}

const styles = StyleSheet.create({
  head: { flexDirection: 'row', alignItems: 'center', gap: 8, paddingLeft: 16, paddingRight: 6 },
  brand: { flexShrink: 1, fontSize: 20, fontWeight: '800' },
  promise: { fontSize: 12, fontWeight: '400' },
  search: {
    flex: 1,
    minWidth: 92,
    height: 32,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 5,
    borderRadius: 16,
    paddingHorizontal: 12,
  },
  badge: { position: 'absolute', top: 4, right: 2, pointerEvents: 'none' },
});
