/*
 * Builds or changes an episode from a form over the owner's library. A new one begins blank and an
 * existing one from the loaded batch, and both run through the same EpisodeForm, where the
 * presence of a batchId tells them apart. The form and the material picker share one list of
 * items. Saving checks the draft, turns it into the server's shape, sends it, lets the form go and
 * then refreshes the list of episodes. New episodes can also be generated by the server, with
 * progress streamed into a log below the form.
 */
import { type Href, useNavigation } from 'expo-router';
import { useState } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { FormatMark } from '@/components/library/LeadingMark';
import {
  Button,
  Card,
  Fields,
  IconButton,
  ListRow,
  Loaded,
  Missing,
  Screen,
  SignedIn,
  TextField,
  ThemedText,
} from '@/components/ui';
import {
  type ChannelEpisode,
  channelsApi,
  type EpisodeGenerateEvent,
  streamChannelEpisodeGenerate,
} from '@/lib/api/channels';
import type { ContentItem } from '@/lib/api/library';
import { IS_ANDROID_TEMP } from '@/lib/build';
import { contentTitle, formatFormatLabel, formatKeyOf } from '@/lib/channels/material';
import { localDateOnlyToUtcIso } from '@/lib/channels/texts';
import { formatDateKeyLocal } from '@/lib/days';
import { resolvedFormatKey } from '@/lib/library/formats';
import { reloadShown, useLoad } from '@/lib/load';
import { backTo, leaveFor, openPath } from '@/lib/navigation';
import { alert, alertError, tell } from '@/lib/platform/dialog';
import { MONOSPACE } from '@/lib/theme/faces';
import { usePalette } from '@/lib/theme/use-theme';
import { useBusy } from '@/lib/use-busy';
import { onlyOf, useForm, useLeaving } from '@/lib/use-unsaved';
import { channelAt, episodeAt } from './EpisodePage';
import { MaterialPicker } from './MaterialPicker';

const TITLE = '发布资料合集';
const CHANGED = '修改本期';
/** By the names that the server knows, so that a change sends only what was changed. */
type Draft = {
  title: string;
  /**
   * A local calendar day as YYYY-MM-DD, or empty. It becomes a UTC time only on saving, in
   * useSaving.
   */
  published_at: string;
  summary: string;
  cover_url: string;
  items: ContentItem[];
};
/**
 * A function rather than a constant, so that the date is today's when the page opens and not when
 * the module was loaded.
 */
const blank = (): Draft => ({
  title: '',
  published_at: formatDateKeyLocal(new Date()),
  summary: '',
  cover_url: '',
  items: [],
});
/**
 * Turns what the server sent into form values, with the stored time read back as a local day,
 * since useSaving converts from one. Entries without a content id are dropped: flatMap adds
 * nothing for an empty array. The others are reshaped into library items, under the content's id
 * and not the entry's.
 */
const draftOf = ({ batch, entries }: ChannelEpisode): Draft => ({
  title: batch.title,
  published_at: batch.published_at ? formatDateKeyLocal(new Date(batch.published_at)) : '',
  summary: batch.note ?? '',
  // It shows nowhere, and stays unless another is given.
  cover_url: '',
  items: entries.flatMap(({ primary_content_id: id, title, primary_item_type: content_format }) =>
    id ? { id, title, content_format } : [],
  ),
});

/** Puts an episode together from the owner's library, or has one put together. */
export function NewEpisodePage({ channelId }: { channelId: number }) {
  // The function itself is passed, so React calls it on the first render alone. Calling it on each
  // render would give a new beginning every time, and another date after midnight.
  const [beginning] = useState(blank);
  return (
    <SignedIn title={TITLE}>
      <EpisodeForm channelId={channelId} beginning={beginning} />
    </SignedIn>
  );
}

/** Changes one, be it a draft or out already. */
export function EditEpisodePage({ channelId, batchId }: { channelId: number; batchId: number }) {
  const place = { channel_id: channelId, batch_id: batchId };
  const load = useLoad(channelsApi.getEpisode, place, { fresh: true });
  // The form waits for the data because its beginning is drawn from it. A failed or empty load
  // stays with the screen below.
  if (load.data)
    return <EpisodeForm channelId={channelId} batchId={batchId} beginning={draftOf(load.data)} />;
  return (
    <Screen title={CHANGED} onBack={backTo(channelAt(channelId))}>
      <Loaded whole load={load}>
        {() => <Missing title="期次不存在" />}
      </Loaded>
    </Screen>
  );
}

type Props = {
  channelId: number;
  /** The one that is changed, in place of a new one. */
  batchId?: number;
  beginning: Draft;
};

function EpisodeForm({ channelId, batchId, beginning }: Props) {
  // Batch 7 gives "episode 7" and a new one in channel 7 gives "episode of 7", so the two forms
  // don't meet under one name even when the ids are equal.
  const name = batchId ? `episode ${batchId}` : `episode of ${channelId}`;
  const { form: draft, changed, put, isChanged, letGo } = useForm(name, beginning);
  const { title, published_at, summary, cover_url, items } = draft;
  const beneath = batchId ? episodeAt(channelId, batchId) : channelAt(channelId);
  const leave = useLeaving('放弃这一期？', { isChanged, letGo }, beneath);
  const [isPicking, setPicking] = useState(false);
  // Takes an item out if its id is in the list and otherwise puts it at the end, so a toggle can't
  // add an id twice. From 4 and 9, toggling 4 leaves 9, and toggling it again gives 9, 4. That is
  // also the order sent on saving. The picker and the remove button of each row both use this.
  const toggle = (content: ContentItem) =>
    put({
      items: items.some(({ id }) => id === content.id)
        ? items.filter(({ id }) => id !== content.id)
        : [...items, content],
    });
  const { mutedIcon } = usePalette();
  const saving = { channelId, batchId, beneath, draft, changed, letGo };
  // Both savers work on the same draft and differ in status alone. Either one being busy makes the
  // Fields busy too. With a batchId only this one has a button, and its status isn't sent.
  const drafting = useSaving(saving, 'draft');
  const publishing = useSaving(saving, 'published');
  // Publishing and generation are offered for a new episode only, and generation is also left out
  // when IS_ANDROID_TEMP is set. The picker sits beside the scrolled form and opens over it,
  // working on the same items.
  return (
    <Screen title={batchId ? CHANGED : TITLE} onBack={leave ?? backTo(beneath)}>
      <ScrollView keyboardShouldPersistTaps="handled">
        <Fields busy={drafting.busy || publishing.busy} style={styles.page}>
          <ThemedText type="hint">
            一期可包含多份资料（云盘中的
            PDF、闪卡套、视频等均按条目挂入本期）。选定「更新日期」后，会在课程时间线上按该日排序展示；发布后订阅者将从课程详情进入并可逐个点开学习。
          </ThemedText>
          <TextField
            label="标题"
            placeholder="例如：2026-05-08 精读笔记 + 配套闪卡"
            most={200}
            value={title}
            onChangeText={(title) => put({ title })}
          />
          <TextField
            label="更新日期（展示用）"
            placeholder="YYYY-MM-DD，留空则发布时用当前时间"
            autoCapitalize="none"
            most={10}
            value={published_at}
            onChangeText={(published_at) => put({ published_at })}
          />
          <TextField
            multiline
            label="导读（可选）"
            placeholder="本期合集说明"
            most={2000}
            value={summary}
            onChangeText={(summary) => put({ summary })}
          />
          <TextField
            label="封面 URL（可选）"
            placeholder="https://..."
            inputMode="url"
            autoCapitalize="none"
            most={2000}
            value={cover_url}
            onChangeText={(cover_url) => put({ cover_url })}
          />
          <ThemedText type="heading">本期资料（多选）</ThemedText>
          <ThemedText type="hint">
            从资料库中点选即可。同一期可混合闪卡、PDF 等，读者在课程时间线中逐条进入学习页。
          </ThemedText>
          <Button
            kind="soft"
            icon="folder-open-outline"
            title="从我的资料库选择…"
            onPress={() => setPicking(true)}
          />
          {items.length ? (
            <Card>
              {items.map((content, place) => (
                <ListRow
                  key={content.id}
                  divided={place > 0}
                  lines={2}
                  left={<FormatMark format={resolvedFormatKey(content)} />}
                  title={contentTitle(content)}
                  subtitle={`#${content.id} · ${formatFormatLabel(formatKeyOf(content))}`}
                  right={
                    <IconButton
                      icon="close-circle"
                      label={`移除「${contentTitle(content)}」`}
                      color={mutedIcon}
                      onPress={() => toggle(content)}
                    />
                  }
                />
              ))}
            </Card>
          ) : (
            <ThemedText type="hint">尚未选择资料</ThemedText>
          )}
          <View style={styles.row}>
            <Button
              kind="soft"
              title={batchId ? '保存' : '保存草稿'}
              busy={drafting.busy}
              onPress={drafting.run}
              style={styles.half}
            />
            {batchId ? null : (
              <Button title="发布合集" busy={publishing.busy} onPress={publishing.run} style={styles.half} />
            )}
          </View>
          {IS_ANDROID_TEMP || batchId ? null : <Generation channelId={channelId} />}
        </Fields>
      </ScrollView>
      <MaterialPicker
        visible={isPicking}
        onClose={() => setPicking(false)}
        picked={items}
        onToggle={toggle}
      />
    </Screen>
  );
}

type Saving = Omit<Props, 'beginning'> & {
  beneath: Href;
  draft: Draft;
  /**
   * Tells which fields to send for an existing episode. The values themselves come from the
   * cleaned copy made in useSaving.
   */
  changed: Partial<Draft>;
  letGo: () => void;
};

/**
 * Checks, sends and leaves, in that order. Each failed check returns before the request, so
 * nothing is sent and the form stays as typed. The status matters in the check for items and when
 * an episode is created.
 */
function useSaving(
  { channelId, batchId, beneath, draft, changed, letGo }: Saving,
  status: 'draft' | 'published',
) {
  const navigation = useNavigation();
  return useBusy(
    async () => {
      const day = draft.published_at.trim();
      const published_at = localDateOnlyToUtcIso(day);
      if (!draft.title.trim()) return alert('提示', '请填写本期标题');
      if (status === 'published' && !draft.items.length)
        return alert('提示', '发布需要至少选择一份资料（可多选：PDF、闪卡、视频等）');
      // Text that converts to nothing is refused here. What does convert is turned back into a
      // local day and must equal the typed one: 2026-02-31 would come back as 2026-03-03 and be
      // refused. An empty day passes both checks.
      if (day && !published_at) return alert('提示', '更新日期请使用 YYYY-MM-DD 格式');
      // A day that its month doesn't have would come out as one of the next.
      if (published_at && formatDateKeyLocal(new Date(published_at)) !== day)
        return alert('提示', `没有 ${day} 这一天，请检查更新日期`);
      // The keys repeat those of Draft, because onlyOf matches the changed fields against them. A
      // blank cover turns into null, but a blank summary stays an empty string. Items shrink to
      // references by content id.
      const fields = {
        published_at,
        title: draft.title.trim(),
        summary: draft.summary.trim(),
        cover_url: draft.cover_url.trim() || null,
        items: draft.items.map(({ id }) => ({ kind: 'content_ref' as const, content_id: id })),
      };
      const channel_id = channelId;
      // A change carries only the edited fields and no status. A new episode sends every field,
      // along with the status of the button that was pressed.
      if (batchId)
        await channelsApi.changeEpisode({ channel_id, batch_id: batchId, ...onlyOf(changed, fields) });
      else await channelsApi.createEpisode({ channel_id, status, ...fields });
      // Reached only after the request succeeded, so a failed save keeps the form for another try.
      // It stands before the focus check because the draft is stored by now, wherever the reader
      // has gone.
      letGo();
      reloadShown(channelsApi.listEpisodes);
      if (!navigation.isFocused()) return;
      await tell(batchId ? '已保存' : status === 'published' ? '已发布' : '已存草稿');
      leaveFor(beneath);
    },
    { failed: batchId ? '保存失败' : '失败' },
  );
}

/** Has the server put the next episode together, and shows how far it is. */
function Generation({ channelId }: { channelId: number }) {
  const navigation = useNavigation();
  const { border, cardBackground } = usePalette();
  const { form, put } = useForm('next episode', { note: '' });
  const { note } = form;
  const [log, setLog] = useState<EpisodeGenerateEvent[]>([]);
  // Each run starts with an empty log, fills it as events arrive and ends with the id of the new
  // batch. Errors are caught inside, not left to useBusy, so that they are shown only while this
  // screen is in front.
  const generating = useBusy(async () => {
    setLog([]);
    try {
      // A blank note is sent as null. The log grows through an updater because this callback
      // outlives the render that made it: the `log` seen here would be an old one, and events
      // would overwrite each other.
      const { batch_id } = await streamChannelEpisodeGenerate(
        { channel_id: channelId, user_note: note.trim() || null },
        (event) => setLog((before) => [...before, event]),
      );
      if (!navigation.isFocused()) return;
      // The stream can end without an id. There is then no episode to open, so the reader is sent
      // to look in the channel.
      if (!batch_id) return alert('已结束', '未返回批次 ID，请回到频道查看');
      await tell('生成完成', undefined, '查看');
      // What was typed here meanwhile is there again on the way back.
      openPath('/channel/[id]/episode/[batchId]', { id: channelId, batchId: batch_id });
    } catch (error) {
      if (navigation.isFocused()) alertError('生成失败', error);
    }
  });
  return (
    <View style={[styles.generation, { borderColor: border }]}>
      <ThemedText type="heading">AI 生成下一期</ThemedText>
      <ThemedText type="hint">让 AI 基于抓取池条目自动组合一期。可写一句话提示风格或重点。</ThemedText>
      <TextField
        bare
        multiline
        label="AI 生成提示"
        placeholder="（可选）AI 生成提示"
        most={500}
        value={note}
        onChangeText={(note) => put({ note })}
      />
      <Button
        icon="sparkles-outline"
        title="开始 AI 生成"
        busy={generating.busy}
        onPress={generating.run}
        style={styles.generate}
      />
      {log.length ? (
        <ScrollView style={[styles.log, { backgroundColor: cardBackground }]}>
          {log.map((event) => (
            <ThemedText type="hint" key={JSON.stringify(event)} style={styles.logText}>
              {JSON.stringify(event)}
            </ThemedText>
          ))}
        </ScrollView>
      ) : null}
    </View>
  );
}

/**
 * The log's height is capped at 200, so a long run scrolls inside its own box and doesn't stretch
 * the form.
 */
const styles = StyleSheet.create({
  page: { gap: 12, padding: 16, paddingBottom: 40 },
  row: { flexDirection: 'row', gap: 10 },
  half: { flex: 1 },
  generation: { gap: 10, marginTop: 12, paddingTop: 16, borderTopWidth: StyleSheet.hairlineWidth },
  generate: { backgroundColor: '#b45309' },
  log: { maxHeight: 200, borderRadius: 10, padding: 10 },
  logText: { fontFamily: MONOSPACE, fontSize: 11, lineHeight: 16 },
});
