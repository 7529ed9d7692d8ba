/*
 * Loads a channel afresh and shows its settings once the answer marks the reader as owner; until
 * then the page holds the loading state or a notice. The settings form starts from the loaded
 * channel and keeps that beginning beside the current values. Saving sends the difference between
 * the two, while removal ends the channel and goes to the explore tab. Both let go of the form
 * before they navigate, since the guard against leaving watches that same form.
 */
import { useNavigation } from 'expo-router';
import { ScrollView, StyleSheet } from 'react-native';
import { Button, Fields, Loaded, Missing, Screen, ThemedText } from '@/components/ui';
import { type Channel, channelsApi } from '@/lib/api/channels';
import { changesOf, formOf } from '@/lib/channels/settings';
import { reloadShown, useLoad } from '@/lib/load';
import { backTo, leaveFor, openTab } from '@/lib/navigation';
import { alert, tell } from '@/lib/platform/dialog';
import { useBusy } from '@/lib/use-busy';
import { useRemoving } from '@/lib/use-removing';
import { useLeaving } from '@/lib/use-unsaved';
import { ChannelFields, ChannelSwitches } from './ChannelFields';
import { CrawlFields } from './CrawlFields';
import { channelAt } from './EpisodePage';
import { useChannelForm } from './use-channel-form';

const TITLE = '编辑频道';

/** Changes what a channel's owner decides, or ends it. */
export function EditChannelPage({ id }: { id: number }) {
  const channel = useLoad(channelsApi.get, { channel_id: id }, { fresh: true });
  // Settings mounts only with a loaded channel, so formOf has real values to start from. A
  // finished load without ownership falls through to the notice below.
  if (channel.data?.is_owner) return <Settings channel={channel.data} />;
  return (
    <Screen title={TITLE} onBack={backTo(channelAt(id))}>
      <Loaded whole load={channel}>
        {() => <Missing title="只有创建者可以管理这个频道" />}
      </Loaded>
    </Screen>
  );
}

function Settings({ channel }: { channel: Channel }) {
  const { id } = channel;
  const navigation = useNavigation();
  const { fields, beginning, isChanged, letGo } = useChannelForm(`channel ${id}`, () => formOf(channel));
  const { form } = fields;
  const asksFirst = useLeaving('放弃修改？', { isChanged, letGo }, channelAt(id));

  const saving = useBusy(
    async () => {
      if (!form.title.trim()) return alert('提示', '请填写频道标题');
      // With nothing changed the object is empty and no request goes out, yet the reader is still
      // told it is saved and taken back.
      const changes = changesOf(form, beginning);
      if (Object.keys(changes).length) {
        await channelsApi.patch({ channel_id: id, ...changes });
        reloadShown(channelsApi.get);
      }
      // The request may outlast the reader's stay here. Then the form is let go quietly, without a
      // dialog or a jump over whatever screen is now in front.
      if (!navigation.isFocused()) return letGo();
      await tell('已保存');
      letGo();
      leaveFor(channelAt(id));
    },
    { failed: '保存失败' },
  );
  const removal = {
    title: '删除频道',
    message: '删除后频道与所有期次将不可恢复。确认删除？',
    remove: () => channelsApi.remove({ channel_id: id }),
  };
  // Runs once the channel is removed. The form goes first, even if the reader has moved on, as its
  // edits have no channel left to apply to.
  const removing = useRemoving(removal, async () => {
    letGo();
    if (!navigation.isFocused()) return;
    await tell('已删除');
    openTab('/(tabs)/explore');
  });
  // The line about subscribers needs three things at once: public at the beginning, private in the
  // form, and a count above zero.
  return (
    <Screen title={TITLE} onBack={asksFirst ?? backTo(channelAt(id))}>
      <ScrollView keyboardShouldPersistTaps="handled">
        <Fields busy={saving.busy} style={styles.page}>
          <ChannelFields {...fields} hints={{ cover: 'https://...', topicLabel: '主题说明' }} />
          {form.kind === 'feed' ? (
            <CrawlFields
              {...fields}
              words={{
                title: '抓取源',
                digest: '摘要卡片',
                noFeed: '该网址没找到可订阅的 RSS / Atom 地址',
              }}
            />
          ) : null}
          <ChannelSwitches {...fields} />
          {beginning.isPublic && !form.isPublic && channel.subscriber_count ? (
            <ThemedText type="hint">
              已经订阅的 {channel.subscriber_count} 人仍能继续阅读这个频道。
            </ThemedText>
          ) : null}
          <Button title="保存" busy={saving.busy} onPress={saving.run} />
          <Button kind="danger" title="删除频道" busy={removing.busy} onPress={removing.run} />
        </Fields>
      </ScrollView>
    </Screen>
  );
}

const styles = StyleSheet.create({ page: { gap: 14, padding: 16, paddingBottom: 24 } });
