/*
 * Shows a channel as a card in a list, where a tap anywhere on it opens the channel. The mode is
 * passed on to the function that builds the meta line, and the rest comes from the channel itself.
 */
import { StyleSheet, View } from 'react-native';
import { Card, Tap, ThemedText } from '@/components/ui';
import { Avatar } from '@/components/ui/Avatar';
import type { Channel } from '@/lib/api/channels';
import { buildChannelMetaLine } from '@/lib/channels/texts';
import { openPath } from '@/lib/navigation';

/**
 * The mode's type is read from the function that uses it, so the values allowed here cannot drift
 * from those it accepts.
 */
type Props = { channel: Channel; mode: Parameters<typeof buildChannelMetaLine>[1] };

/** A channel in a list: what it is about, how alive it is, and whose. */
export function ChannelRow({ channel, mode }: Props) {
  const { id, title, description, topic_prompt, owner_avatar_url } = channel;
  // Each text is trimmed before the choice, so a description of blanks gives way to the topic
  // prompt. If both are blank, the paragraph is left out.
  const about = description?.trim() || topic_prompt?.trim();
  // The creator's line appears for a name or a picture; a picture alone goes with "匿名创建者".
  const owner = channel.owner_nickname?.trim();
  return (
    <Card>
      <Tap label={title} onPress={() => openPath('/channel/[id]', { id })} style={styles.row}>
        <ThemedText numberOfLines={1} style={styles.title}>
          {title}
        </ThemedText>
        <ThemedText type="hint" numberOfLines={1} style={styles.meta}>
          {buildChannelMetaLine(channel, mode)}
        </ThemedText>
        {about ? (
          <ThemedText type="hint" numberOfLines={2}>
            {about}
          </ThemedText>
        ) : null}
        {owner || owner_avatar_url?.trim() ? (
          <View style={styles.owner}>
            <Avatar url={owner_avatar_url} size={20} />
            <ThemedText type="hint" numberOfLines={1} style={styles.meta}>
              {owner || '匿名创建者'}
            </ThemedText>
          </View>
        ) : null}
      </Tap>
    </Card>
  );
}

const styles = StyleSheet.create({
  row: { gap: 5, padding: 14 },
  title: { fontSize: 16, fontWeight: '600' },
  meta: { fontSize: 12 },
  owner: { flexDirection: 'row', alignItems: 'center', gap: 6, marginTop: 2 },
});
