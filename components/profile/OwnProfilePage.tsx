/*
 * Shows the learner's own name, picture, introduction and account number, with a row that opens
 * their public page. What is drawn of the person comes from the user prop; only the default
 * picture's gender is loaded here.
 */
import { ScrollView, StyleSheet } from 'react-native';
import { Card, ListRow, Screen, ThemedText, usePullToRefresh } from '@/components/ui';
import { Avatar } from '@/components/ui/Avatar';
import { formatAccountId, readAccount, readAvatarGender } from '@/lib/account';
import { useLoad } from '@/lib/load';
import { openPath } from '@/lib/navigation';
import type { UserInfo } from '@/lib/person';

/** Who the learner is here, and the way to what others see of them. */
export function OwnProfilePage({ user }: { user: UserInfo }) {
  const { id, nickname, avatar_url, user_desc } = user;
  // Only the reload is used, for pulling down. The card reads the user prop, so fresh details show
  // once the parent passes them in.
  const account = useLoad(readAccount);
  const gender = useLoad(readAvatarGender).data;
  const refreshControl = usePullToRefresh(account.reload);
  // A missing nickname or picture becomes an empty string, so neither goes into the route as null.
  const openPublic = () =>
    openPath('/user/[userId]', { userId: id, nickname: nickname ?? '', avatar: avatar_url ?? '' });
  // Trimming comes before the fallback, so a nickname or introduction of nothing but spaces also
  // gets the placeholder.
  return (
    <Screen title="我的个人主页">
      <ScrollView refreshControl={refreshControl} contentContainerStyle={styles.page}>
        <Card style={styles.person}>
          <Avatar url={avatar_url} gender={gender} size={80} />
          <ThemedText style={styles.name}>{nickname?.trim() || '探索者'}</ThemedText>
          <ThemedText style={styles.words}>{user_desc?.trim() || '未填写个人介绍'}</ThemedText>
          <ThemedText selectable type="hint">
            账号 {formatAccountId(user)}
          </ThemedText>
        </Card>
        <Card>
          <ListRow icon="globe-outline" title="查看公开主页" onPress={openPublic} />
        </Card>
      </ScrollView>
    </Screen>
  );
}

const styles = StyleSheet.create({
  page: { gap: 12, padding: 16 },
  person: { alignItems: 'center', gap: 8, padding: 20 },
  name: { fontSize: 19, lineHeight: 26, fontWeight: '700' },
  words: { textAlign: 'center' },
});
