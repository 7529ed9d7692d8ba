import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { Card, Icon, IconButton, Pill, Spinner, Tap, ThemedText } from '@/components/ui';
import { getUserPublicProfile } from '@/lib/api/account';
import type { QuestionBank } from '@/lib/api/question-banks';
import { useLoad } from '@/lib/load';
import { openPath } from '@/lib/navigation';
import { categoryNames } from '@/lib/question-bank/categories';
import { useTextParam } from '@/lib/route-params';
import { usePalette } from '@/lib/theme/use-theme';
import { calendarDay } from '@/lib/time';

type Props = {
  bank: QuestionBank;
  chapterCount: number;
  /** The first poster of all waits for its fonts. */
  sharing: boolean;
  onMore: () => void;
  children: ReactNode;
};

/** What a bank is, how much stands in it, and whose it is. */
export function BankCard({ bank, chapterCount, sharing, onMore, children }: Props) {
  const facts = [
    `更新于 ${calendarDay(bank.updated_at ?? bank.created_at) || '-'}`,
    `${bank.question_count ?? 0} 道题`,
    categoryNames(bank) || '未分类',
    bank.usage_count ? `${bank.usage_count} 次使用` : '',
  ];
  return (
    <Card style={styles.card}>
      <View style={styles.head}>
        <ThemedText role="heading" numberOfLines={2} style={styles.title}>
          {bank.title}
        </ThemedText>
        <View style={styles.more}>
          {sharing ? (
            <Spinner style={styles.busy} />
          ) : (
            <IconButton icon="ellipsis-horizontal" label="更多" onPress={onMore} />
          )}
        </View>
      </View>
      <ThemedText type="hint">{facts.filter(Boolean).join(' · ')}</ThemedText>
      <View style={styles.line}>
        <Pill icon="funnel-outline" label={`${chapterCount} 个章节`} color="#3D5AD4" fill="#e9eeff" />
        <Creator bank={bank} />
      </View>
      {children}
    </Card>
  );
}

function Creator({ bank }: { bank: QuestionBank }) {
  const { mutedIcon } = usePalette();
  const given = useTextParam('creatorNickname').trim();
  const named = bank.creator_nickname?.trim();
  const id = bank.creator_user_id ?? bank.user_id;
  const profile = useLoad(getUserPublicProfile.orThrow, !named && !!id && { id }).data;
  const nickname = profile?.nickname?.trim() || named || given;
  if (!id && !nickname) return null;
  const name = (
    <ThemedText type="hint" numberOfLines={1} style={styles.name}>
      {nickname || '用户'}
    </ThemedText>
  );
  if (!id) return name;
  const avatar = profile?.avatar_url || bank.creator_avatar || '';
  return (
    <Tap
      onPress={() => openPath('/user/[userId]', { userId: String(id), nickname, avatar })}
      style={styles.creator}
    >
      {name}
      <Icon name="chevron-forward" size={14} color={mutedIcon} />
    </Tap>
  );
}

const styles = StyleSheet.create({
  card: { marginTop: 12, padding: 16, gap: 10 },
  head: { flexDirection: 'row', alignItems: 'flex-start', gap: 4 },
  title: { flex: 1, fontSize: 18, lineHeight: 25, fontWeight: '700' },
  // The button is higher than a line of the title, and its mark ends where the card's text does.
  more: { marginVertical: -10, marginRight: -10 },
  busy: { width: 44, height: 44 },
  line: { flexDirection: 'row', alignItems: 'center', gap: 10, marginBottom: 6 },
  creator: { flexShrink: 1, flexDirection: 'row', alignItems: 'center', gap: 2 },
  name: { flexShrink: 1 },
});
