/*
 * Draws the card at the top of a channel: title, actions, description, facts about fetching, and
 * its creator. What appears depends on the viewer: an owner gets the edit button and the fetching
 * facts, others can get a report button. Sharing first checks whether the channel is public and
 * may lead to a notice or to the edit page instead of the share step. The parent places its own
 * actions between the facts and the foot through children.
 */
import { StyleSheet, View } from 'react-native';
import { ReportButton } from '@/components/report/ReportButton';
import { Button, Card, FoldableText, Icon, type IconName, Tap, ThemedText } from '@/components/ui';
import { Avatar } from '@/components/ui/Avatar';
import type { Channel } from '@/lib/api/channels';
import { describeChannel, describeIngestion, describeUpdateStrategy, fetchedAt } from '@/lib/channels/texts';
import { openPath } from '@/lib/navigation';
import { alert } from '@/lib/platform/dialog';
import { shareWithMiniprogramQr, wantsItPublic } from '@/lib/share-poster/share';
import { usePalette } from '@/lib/theme/use-theme';
import { useBusy } from '@/lib/use-busy';

type Props = {
  channel: Channel;
  /** What the viewer can do with the channel as a whole. */
  children: React.ReactNode;
};

/** What a channel is, who made it, and how it grows. */
export function ChannelHeader({ channel, children }: Props) {
  // A missing source list counts as empty, so its length can be read below without a check.
  const {
    id,
    title,
    topic_prompt,
    is_owner,
    is_public,
    episode_count,
    sources = [],
    last_fetched_at,
  } = channel;
  const { mutedIcon } = usePalette();
  // The topic prompt stands in when there is no description. The text is also the key of the
  // foldable block, so a changed text mounts a new block that does not keep the old one's unfolded
  // state.
  const about = (channel.description || topic_prompt || '').trim();
  const edit = () => openPath('/channel/[id]/edit', { id });
  const sharing = useBusy(
    async () => {
      // Only an explicit false stops the sharing; a channel whose is_public is missing goes on to
      // the share step.
      if (is_public === false) {
        // A viewer who is not the owner cannot change the setting, so a notice is all they get.
        if (!is_owner) return alert('提示', '这个频道没有公开，好友无法打开');
        // The owner is asked instead, and a yes opens the edit page. Nothing is shared in this run
        // either way, so the owner has to press share again after making the channel public.
        return (await wantsItPublic('频道')) && edit();
      }
      // Empty values are turned into undefined: a count of 12 gives "共 12 期", while 0 or a missing
      // count gives no meta line at all.
      return shareWithMiniprogramQr({
        kind: 'channel',
        targetId: id,
        sourceTag: 'app-share-channel',
        title: title || '频道',
        description: channel.description || undefined,
        meta: episode_count ? `共 ${episode_count} 期` : undefined,
      });
    },
    { failed: '分享失败' },
  );
  return (
    <Card style={styles.card}>
      <View style={styles.head}>
        <ThemedText type="title" numberOfLines={2} style={styles.title}>
          {title || '频道'}
        </ThemedText>
        <Button small kind="soft" title="分享" label="分享频道" busy={sharing.busy} onPress={sharing.run} />
        {is_owner ? <Button small kind="soft" title="编辑" label="编辑频道" onPress={edit} /> : null}
      </View>
      <ThemedText type="hint">{describeChannel(channel)}</ThemedText>
      {about ? <FoldableText key={about} text={about} lines={2} more="展开" style={styles.about} /> : null}
      {is_owner && sources.length ? (
        <Fact
          icon="cloud-download-outline"
          text={`抓取源 ${sources.length} 个 · ${describeIngestion(channel)} · ${describeUpdateStrategy(channel)}`}
        />
      ) : null}
      {is_owner && last_fetched_at ? (
        <Fact icon="refresh-outline" text={`上次抓取 ${fetchedAt(last_fetched_at)}`} />
      ) : null}
      {children}
      <View style={styles.foot}>
        <Creator channel={channel} />
        {is_public && !is_owner ? (
          <ReportButton variant="compact" label="举报" targetType="channel" targetId={id} color={mutedIcon} />
        ) : null}
      </View>
    </Card>
  );
}

/**
 * The text takes the rest of the row, so a long fact wraps beside its icon and not beneath it.
 */
function Fact({ icon, text }: { icon: IconName; text: string }) {
  const { mutedIcon } = usePalette();
  return (
    <View style={styles.fact}>
      <Icon name={icon} size={14} color={mutedIcon} />
      <ThemedText type="hint" style={styles.factText}>
        {text}
      </ThemedText>
    </View>
  );
}

function Creator({ channel }: { channel: Channel }) {
  const { owner_user_id, owner_nickname, owner_avatar_url } = channel;
  const { mutedIcon } = usePalette();
  // With neither a name nor a picture there is nothing to show, but the empty view still fills the
  // row and keeps the report button at the right edge.
  if (!owner_nickname && !owner_avatar_url) return <View style={styles.creator} />;
  // Without a user id there is no page to open, so the tap gets no handler and the arrow is left
  // out as well. A creator who has an id but no nickname appears as "用户 #" followed by that id.
  const open = owner_user_id ? () => openPath('/user/[userId]', { userId: owner_user_id }) : undefined;
  return (
    <Tap label="频道创建者" onPress={open} style={styles.creator}>
      <Avatar url={owner_avatar_url} size={28} />
      <ThemedText type="hint">创建者</ThemedText>
      <ThemedText numberOfLines={1} style={styles.name}>
        {owner_nickname || `用户 #${owner_user_id}`}
      </ThemedText>
      {owner_user_id ? <Icon name="chevron-forward" size={14} color={mutedIcon} /> : null}
    </Tap>
  );
}

const styles = StyleSheet.create({
  card: { gap: 10, margin: 16, marginBottom: 10, padding: 16 },
  head: { flexDirection: 'row', alignItems: 'flex-start', gap: 8 },
  title: { flex: 1 },
  about: { fontSize: 14, lineHeight: 21 },
  fact: { flexDirection: 'row', alignItems: 'center', gap: 6 },
  factText: { flex: 1, fontSize: 12, lineHeight: 18 },
  foot: { flexDirection: 'row', alignItems: 'center', gap: 12 },
  creator: { flex: 1, flexDirection: 'row', alignItems: 'center', gap: 6, minHeight: 32 },
  name: { flexShrink: 1, fontSize: 13 },
});
