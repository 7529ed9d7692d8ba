import { StyleSheet, View } from 'react-native';
import { Button, Card, Pill, Tap, ThemedText } from '@/components/ui';
import type { PlatformRequest } from '@/lib/api/requests';
import { openPath } from '@/lib/navigation';
import { stripPrivateBlocksFromDescription } from '@/lib/requests/private-blocks';
import { useVote } from '@/lib/requests/use-vote';
import { usePalette } from '@/lib/theme/use-theme';
import { fullTime } from '@/lib/time';
import { StatusBadge } from './StatusBadge';

type Props = { request: PlatformRequest; change: (fields: Partial<PlatformRequest>) => unknown };

/** A request on the board: what is wished for, and the learner's vote for it. */
export function RequestCard({ request, change }: Props) {
  const { id, title, category_label, author_name, created_at, vote_count, is_voted } = request;
  const { accentText, softBackground } = usePalette();
  const description = stripPrivateBlocksFromDescription(request.description);
  const vote = useVote(request, change);
  return (
    <Card style={styles.card}>
      <Tap label={title} onPress={() => openPath('/my/platform-request/[id]', { id })} style={styles.main}>
        <View style={styles.head}>
          <ThemedText numberOfLines={3} style={styles.title}>
            {title}
          </ThemedText>
          <StatusBadge request={request} />
        </View>
        {description ? (
          <ThemedText type="hint" numberOfLines={4}>
            {description}
          </ThemedText>
        ) : null}
      </Tap>
      <View style={styles.foot}>
        {category_label ? <Pill label={category_label} color={accentText} fill={softBackground} /> : null}
        <ThemedText type="hint" style={styles.author}>
          {[author_name, fullTime(created_at)].filter(Boolean).join('\n')}
        </ThemedText>
        <Button
          small
          kind={is_voted ? 'main' : 'soft'}
          title={`${vote_count} 支持`}
          onPress={vote.run}
          style={styles.vote}
        />
      </View>
    </Card>
  );
}

const styles = StyleSheet.create({
  card: { padding: 14, gap: 10 },
  main: { gap: 6 },
  head: { flexDirection: 'row', alignItems: 'flex-start', gap: 10 },
  title: { flex: 1, fontSize: 15, lineHeight: 22, fontWeight: '600' },
  foot: { flexDirection: 'row', alignItems: 'center', gap: 8 },
  author: { flex: 1, fontSize: 12 },
  vote: { minWidth: 72 },
});
