/*
 * Shows the form for creating a channel, to signed-in people only. The form's state comes from
 * useChannelForm, and every field, card, switch and template changes it through the same onChange.
 * The kind in the form decides which hints appear and whether the crawl settings are shown. On
 * success the form is let go and the new channel's page takes the place of this one.
 */
import { router, useNavigation } from 'expo-router';
import { ScrollView, StyleSheet, View } from 'react-native';
import { Button, Card, Chip, Fields, Screen, SignedIn, ThemedText, Toggle } from '@/components/ui';
import { channelsApi, type FeedTemplate } from '@/lib/api/channels';
import { blankForm, type ChannelForm, newChannelOf, sourceRow } from '@/lib/channels/settings';
import { useLoad } from '@/lib/load';
import { backTo } from '@/lib/navigation';
import { alert, tell } from '@/lib/platform/dialog';
import { useBusy } from '@/lib/use-busy';
import { useLeaving } from '@/lib/use-unsaved';
import { ChannelFields, ChannelSwitches } from './ChannelFields';
import { CrawlFields } from './CrawlFields';
import { channelAt } from './EpisodePage';
import { KindCard } from './KindCard';
import { useChannelForm } from './use-channel-form';
import { WhyChannels } from './WhyChannels';

/**
 * Used for both the sign-in wrapper and the form, so the heading is the same either way.
 */
const TITLE = '创建频道';
type Kind = ChannelForm['kind'];

/**
 * Spread into the hints of ChannelFields by the current kind, so the examples change as soon as
 * the kind does.
 */
const HINTS = {
  feed: { title: '例如：春招实习资讯', topic: '关注主题，用于筛选抓取条目' },
  column: { title: '例如：我的学习专栏', topic: '专栏定位、受众与更新说明' },
};
/**
 * The words beside the robot switch, which is on for a feed and off for a column.
 */
const ROBOT = {
  feed: {
    title: '🤖 已加入抓取机器人',
    hint: '机器人会按 RSS / 网页源自动汇总，每期一条更新（资讯流）。可在下方配置抓取源。',
  },
  column: {
    title: '加入抓取机器人？',
    hint: '默认是手动发布的专栏。开启后由机器人定期抓取并自动出期，适合做资讯/快讯频道。',
  },
};

/** Opens a channel: one that its owner fills, or one that fills itself. */
export const NewChannelPage = ({ kind }: { kind: Kind }) => (
  <SignedIn title={TITLE}>
    <NewChannel kind={kind} />
  </SignedIn>
);

/**
 * The kind asked for only sets the starting point; from then on the one in the form counts.
 */
function NewChannel({ kind: asked }: { kind: Kind }) {
  const navigation = useNavigation();
  // Named after the kind asked for, not the current one, so the name stays the same when the kind
  // is switched on the page.
  const { fields, isChanged, letGo } = useChannelForm(`new ${asked} channel`, () => blankForm(asked));
  const leave = useLeaving('不创建了？', { isChanged, letGo }, '/(tabs)/explore');
  const { form, onChange: change } = fields;
  // The two cards and the robot switch all read and write this one value, so they can't disagree.
  const { kind } = form;
  const creating = useBusy(
    async () => {
      // A title of spaces only counts as empty. The check comes before the request, so nothing is
      // created without a title.
      if (!form.title.trim()) return alert('提示', '请填写频道标题');
      const { id } = await channelsApi.create(newChannelOf(form));
      // Reached only once the channel exists: if creating throws, this is skipped and what was
      // typed isn't let go.
      letGo();
      // The request takes time. Whoever has gone to another screen meanwhile is neither shown the
      // message nor pulled over to the new channel.
      if (!navigation.isFocused()) return;
      await tell('已创建');
      // Waits for the message to be done with, then replaces this page, so that going back from
      // the channel doesn't lead to a form already sent.
      router.replace(channelAt(id));
    },
    { failed: '创建失败' },
  );
  // Where useLeaving gives no handler of its own, the back button goes to the explore tab.
  return (
    <Screen title={TITLE} onBack={leave ?? backTo('/(tabs)/explore')}>
      <ScrollView keyboardShouldPersistTaps="handled">
        <Fields busy={creating.busy} style={styles.page}>
          <WhyChannels />
          <ThemedText type="label">你想要创建什么类型的频道？</ThemedText>
          <View role="radiogroup" style={styles.kinds}>
            <KindCard kind="column" active={kind === 'column'} onPress={() => change({ kind: 'column' })} />
            <KindCard kind="feed" active={kind === 'feed'} onPress={() => change({ kind: 'feed' })} />
          </View>
          <ChannelFields
            {...fields}
            hints={{
              ...HINTS[kind],
              description: '展示在频道页的简短介绍',
              cover: '粘贴图片链接，如 https://...',
              topicLabel: '主题说明（可选）',
            }}
          />
          <Card style={styles.robot}>
            <View style={styles.robotWords}>
              <ThemedText type="label">{ROBOT[kind].title}</ThemedText>
              <ThemedText type="hint">{ROBOT[kind].hint}</ThemedText>
            </View>
            <Toggle
              label="抓取机器人"
              value={kind === 'feed'}
              onChange={(on) => change({ kind: on ? 'feed' : 'column' })}
            />
          </Card>
          {kind === 'feed' ? (
            <>
              <Templates onPick={(template) => change(filledFrom(template, form))} />
              <CrawlFields
                {...fields}
                words={{
                  title: '抓取源（可选）',
                  hint: 'RSS/Atom 填 feed 或网站首页（可点「检测」自动嗅探）；公众号填 wxname / ID（需后端配置 RSS 桥）。',
                  digest: '摘要卡片（Newsletter）',
                  noFeed: '该网址没找到可订阅的 RSS / Atom 地址，可手动粘贴 feed URL',
                }}
                more={<Button small kind="soft" title="B站" disabled onPress={() => {}} />}
              />
            </>
          ) : (
            <ThemedText type="hint">未启用机器人：创建后在频道页用「新一期」手动发布内容。</ThemedText>
          )}
          <ChannelSwitches {...fields} />
          <Button title="创建" busy={creating.busy} onPress={creating.run} />
        </Fields>
      </ScrollView>
    </Screen>
  );
}

/**
 * Makes the change a template brings. A title already typed is kept, while topic and sources are
 * replaced as a whole, even by nothing: with the title 'Mine' and a template without prompt or
 * sources, the result is 'Mine', '' and []. A source of any kind but 'html' becomes 'rss'.
 */
const filledFrom = ({ title, topic_prompt, sources = [] }: FeedTemplate, form: ChannelForm) => ({
  topic: topic_prompt ?? '',
  title: form.title.trim() ? form.title : title,
  sources: sources.map(({ kind, url }) => sourceRow(kind === 'html' ? 'html' : 'rss', url)),
});

/** Whole set-ups to begin with; nothing where there are none. */
function Templates({ onPick }: { onPick: (template: FeedTemplate) => void }) {
  const { data } = useLoad(channelsApi.feedTemplates, undefined, { once: true });
  // Also true while loading and after a failure, so the form never waits for the templates.
  if (!data?.templates.length) return null;
  // The chips are plain buttons and never look picked: a template fills the form once, and what it
  // filled in can be edited freely afterwards.
  return (
    <>
      <ThemedText type="label">主题模板</ThemedText>
      <ThemedText type="hint">一键填入主题与推荐源，可按需再改</ThemedText>
      <ScrollView horizontal showsHorizontalScrollIndicator={false} contentContainerStyle={styles.templates}>
        {data.templates.map((template) => (
          <Chip
            key={template.id}
            role="button"
            label={template.title}
            picked={false}
            onPress={() => onPick(template)}
          />
        ))}
      </ScrollView>
    </>
  );
}

/**
 * The extra space at the bottom keeps the create button clear of the screen's edge.
 */
const styles = StyleSheet.create({
  page: { gap: 14, padding: 16, paddingBottom: 56 },
  kinds: { flexDirection: 'row', gap: 10 },
  robot: { flexDirection: 'row', alignItems: 'center', gap: 12, padding: 14 },
  robotWords: { flex: 1, gap: 4 },
  templates: { gap: 8, paddingVertical: 4 },
});
