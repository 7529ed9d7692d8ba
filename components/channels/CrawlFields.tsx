/*
 * Edits how a feed channel is filled: its sources, how entries become episodes, when it updates,
 * and which keywords let an entry in or keep it out. The form belongs to the caller, and each edit
 * goes back as a change to it. Sources are the delicate part, because looking for feeds takes time
 * and the form may change meanwhile. Changes to the rows therefore start from latest(), and a
 * search result is dropped when its row is no longer as it was.
 */
import { useNavigation } from 'expo-router';
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { Button, Card, ChipRow, IconButton, TextField, ThemedText } from '@/components/ui';
import { channelsApi, type FeedCandidate } from '@/lib/api/channels';
import { type ChannelForm, SOURCE_KINDS, type SourceRow, sourceRow } from '@/lib/channels/settings';
import { alert, alertError, choose } from '@/lib/platform/dialog';
import { clip } from '@/lib/text';
import { usePalette } from '@/lib/theme/use-theme';
import type { FormProps } from './use-channel-form';

type Words = {
  title: string;
  hint?: string;
  /** Explains the mode "digest". */
  digest: string;
  /** Told when no feed was found at an address. */
  noFeed: string;
};

/**
 * The placeholder shows the notation each kind expects, and the field for the time looks it up by
 * the chosen value. Picking another kind leaves the typed expression as it is.
 */
const SCHEDULES = [
  { value: 'cron', label: 'Cron', placeholder: 'cron 表达式，如 0 8 * * *' },
  { value: 'every', label: '间隔', placeholder: '间隔，如 30m / 2h' },
  { value: 'at', label: '定点', placeholder: '定点时间，如 08:00' },
] as const;
/**
 * The kinds that can be added by a button here, in the order of the buttons. Any other kind has to
 * come in through `more` or already be in the form.
 */
const ADDED = ['rss', 'wechat_mp', 'html'] as const;

/** What a feed reads, how often, and what it makes of it. `more` stands beside the buttons that add a source. */
export function CrawlFields({
  form,
  latest,
  onChange,
  words,
  more,
}: FormProps & { words: Words; more?: React.ReactNode }) {
  const navigation = useNavigation();
  // Numbers and keyword lists are held as the text that was typed; nothing here enforces the range
  // named in a label. The schedule fields appear only while isScheduled is on, and turning it off
  // leaves their values in the form.
  const { sources, mode, window, isScheduled, schedule, expression, zone, wanted, unwanted } = form;
  // Reads the rows at the moment of the change and not from the form of this render. A feed search
  // ends long after its render, and writing back that old list would undo rows added, edited or
  // removed since. A changed row keeps its key, so its field is not mounted anew while somebody
  // types in it.
  const put = (change: (rows: SourceRow[]) => SourceRow[]) => onChange({ sources: change(latest().sources) });
  return (
    <>
      <ThemedText type="label">{words.title}</ThemedText>
      {words.hint ? <ThemedText type="hint">{words.hint}</ThemedText> : null}
      {sources.map((row) => (
        <Source
          key={row.key}
          row={row}
          noFeed={words.noFeed}
          isThere={() =>
            navigation.isFocused() &&
            latest().sources.some(({ key, url }) => key === row.key && url === row.url)
          }
          onChange={(changed) =>
            put((rows) => rows.map((one) => (one.key === row.key ? { key: row.key, ...changed } : one)))
          }
          onRemove={() => put((rows) => rows.filter(({ key }) => key !== row.key))}
        />
      ))}
      <View style={styles.row}>
        {ADDED.map((kind) => (
          <Button
            key={kind}
            small
            kind="soft"
            title={`+ ${SOURCE_KINDS[kind].label}`}
            onPress={() => put((rows) => [...rows, sourceRow(kind)])}
          />
        ))}
        {more}
      </View>
      <ThemedText type="label">成期模式</ThemedText>
      <ChipRow
        wrap
        options={[
          { value: 'digest', label: words.digest },
          { value: 'raw', label: '条目直通' },
        ]}
        value={mode}
        onChange={(mode) => onChange({ mode: mode as ChannelForm['mode'] })}
      />
      <TextField
        label="每期最少条目数（1–500）"
        inputMode="numeric"
        most={6}
        value={window}
        onChangeText={(window) => onChange({ window })}
      />
      <ThemedText type="label">更新策略</ThemedText>
      <ChipRow
        wrap
        options={[
          { value: 0, label: '手动' },
          { value: 1, label: '定时' },
        ]}
        value={Number(isScheduled)}
        onChange={(picked) => onChange({ isScheduled: picked === 1 })}
      />
      {isScheduled ? (
        <>
          <ChipRow
            wrap
            options={SCHEDULES}
            value={schedule}
            onChange={(schedule) => onChange({ schedule })}
          />
          <TextField
            bare
            label="更新时间"
            placeholder={SCHEDULES.find(({ value }) => value === schedule)?.placeholder}
            autoCapitalize="none"
            most={100}
            value={expression}
            onChangeText={(expression) => onChange({ expression })}
          />
          <TextField
            bare
            label="时区"
            placeholder="时区，如 Asia/Shanghai"
            autoCapitalize="none"
            most={60}
            value={zone}
            onChangeText={(zone) => onChange({ zone })}
          />
        </>
      ) : null}
      <TextField
        multiline
        label="关键词白名单（每行一条，可选）"
        placeholder="命中才入池，留空表示不过滤"
        most={4000}
        value={wanted}
        onChangeText={(wanted) => onChange({ wanted })}
      />
      <TextField
        multiline
        label="关键词黑名单（每行一条，可选）"
        placeholder="命中则丢弃"
        most={4000}
        value={unwanted}
        onChangeText={(unwanted) => onChange({ unwanted })}
      />
    </>
  );
}

type SourceProps = {
  row: SourceRow;
  noFeed: string;
  /** Whether somebody still waits for what is found. */
  isThere: () => boolean;
  /**
   * Replaces kind and address together, since a detected feed changes both. The row's key is not
   * part of it; the parent puts that back.
   */
  onChange: (changed: Pick<SourceRow, 'kind' | 'url'>) => void;
  onRemove: () => void;
};

/** One address that the channel reads. */
function Source({ row: { kind, url }, noFeed, isThere, onChange, onRemove }: SourceProps) {
  // The kind decides the label, the placeholder, the keyboard and whether feeds can be searched
  // for.
  const { label, placeholder, isAddress, hasFeeds } = SOURCE_KINDS[kind];
  const { mutedIcon } = usePalette();
  const [isSearching, setSearching] = useState(false);
  // The row becomes an RSS source whatever it was before, so its label and placeholder change
  // along with the address.
  const take = (feed: FeedCandidate) => onChange({ kind: 'rss', url: feed.url });

  // Looks for feeds at the typed address. None gives a notice, a single one is taken at once, and
  // several are offered for a choice.
  async function search() {
    const address = url.trim();
    // Blanks alone count as no address, and the check comes before the button turns busy.
    if (!address) return alert('提示', '请先填入网址，再点自动检测');
    setSearching(true);
    try {
      // An answer without items is read as an empty list and ends in the "nothing found" notice.
      const { items = [] } = await channelsApi.discoverFeeds({ url: address });
      // Cleared before any dialog opens, so the button does not go on spinning while the learner
      // reads or chooses.
      setSearching(false);
      // The result belongs to the address that was searched. If the screen is no longer in front,
      // or the row was removed or its address edited, it is dropped without a word.
      if (!isThere()) return;
      // Splitting off the first feed tells the cases apart: no `only` means none was found, and no
      // `others` means exactly one.
      const [only, ...others] = items;
      if (!only) return alert('未发现 RSS', noFeed);
      if (!others.length) {
        take(only);
        return alert('已检测到 RSS', only.title || only.url);
      }
      // Offers the first three at most: of five feeds found, the last two are not shown. Numbering
      // starts at 1, and a feed without a title goes by its address.
      const choices = items.slice(0, 3).map((feed, place) => ({
        label: clip(`${place + 1}. ${feed.title || feed.url}`, 60, ''),
        value: feed,
      }));
      const picked = await choose({ title: '检测到多个 RSS', message: '请选择要使用的源：', choices });
      // Closing the dialog without a choice leaves the row alone. Should the row be gone by then,
      // no key matches in the parent and the rows stay as they are.
      if (picked) take(picked);
    } catch (error) {
      // The failure path has to free the button as well, since a rejected request skips the reset
      // above.
      setSearching(false);
      // An error is told under the same condition as a result, so nobody is interrupted about a
      // search they have left behind.
      if (isThere()) alertError('检测失败', error);
    }
  }
  return (
    <Card style={styles.source}>
      <View style={styles.sourceLine}>
        <ThemedText type="label" style={styles.sourceLabel}>
          {label}
        </ThemedText>
        <View style={styles.sourceField}>
          <TextField
            bare
            label={`${label}地址`}
            placeholder={placeholder}
            inputMode={isAddress ? 'url' : 'text'}
            autoCapitalize="none"
            most={2000}
            value={url}
            onChangeText={(url) => onChange({ kind, url })}
          />
        </View>
        <IconButton icon="close-circle" label="移除抓取源" color={mutedIcon} onPress={onRemove} />
      </View>
      {hasFeeds ? (
        <Button small kind="soft" title="🔎 自动检测 RSS" busy={isSearching} onPress={search} />
      ) : null}
    </Card>
  );
}

/**
 * The fixed label width makes the address fields of all rows start at the same place, whatever
 * their kind is called.
 */
const styles = StyleSheet.create({
  row: { flexDirection: 'row', flexWrap: 'wrap', gap: 8 },
  source: { gap: 8, padding: 12 },
  sourceLine: { flexDirection: 'row', alignItems: 'center', gap: 8 },
  sourceLabel: { width: 52 },
  sourceField: { flex: 1 },
});
