/*
 * Turns a channel into the values of an editable form, and the form into what is sent to the
 * server. A form starts from `blankForm` or `formOf`, and `settingsOf` trims and limits it;
 * `changesOf` and `newChannelOf` both build on that result, so one set of rules holds for editing
 * and creating. Source rows carry the server's own object along, which is sent in place of the row
 * for as long as it is there.
 */
import type { Channel, ChannelSettings, ChannelSource } from '@/lib/api/channels';
import { isFeed } from './texts';

type SourceKind = ChannelSource['kind'];
/** A place that a feed reads, as it stands in the form. */
export type SourceRow = {
  /** Names the row while others come and go. */
  key: number;
  kind: SourceKind;
  url: string;
  /** As it is on the server, until the row is changed. */
  stored?: ChannelSource;
};

export const SOURCE_KINDS: Record<
  SourceKind,
  { label: string; placeholder: string; isAddress: boolean; hasFeeds: boolean }
> = {
  rss: { label: 'RSS', placeholder: 'RSS 或网站首页 URL', isAddress: true, hasFeeds: true },
  wechat_mp: { label: '公众号', placeholder: '公众号 ID / wxname', isAddress: false, hasFeeds: false },
  html: { label: 'HTML', placeholder: '页面 URL', isAddress: true, hasFeeds: true },
  bilibili: { label: 'B站', placeholder: 'RSS 或网站首页 URL', isAddress: true, hasFeeds: false },
};

/** What is typed into the form of a channel. */
export type ChannelForm = {
  kind: 'feed' | 'column';
  title: string;
  description: string;
  cover: string;
  topic: string;
  isPublic: boolean;
  isDiscoverable: boolean;
  sources: SourceRow[];
  mode: 'digest' | 'raw';
  /**
   * Kept as typed, even when it is no number; `windowIn` settles it on sending.
   */
  window: string;
  isScheduled: boolean;
  schedule: 'cron' | 'every' | 'at';
  expression: string;
  zone: string;
  wanted: string;
  unwanted: string;
};

const ZONE = 'Asia/Shanghai';
const WINDOW = 5;
const MOST_WINDOW = 500;

/**
 * Goes up before each use and is never set back, so no two rows made here share a key.
 */
let keys = Date.now();
export const sourceRow = (kind: SourceKind, url = '', stored?: ChannelSource): SourceRow => ({
  key: ++keys,
  kind,
  url,
  stored,
});

/**
 * Case doesn't matter: "HTML" gives "html", while a missing kind or one like "other" gives "rss".
 */
export const normalizeKind = (kind: string | null | undefined): SourceKind => {
  const name = kind?.toLowerCase() ?? '';
  return name in SOURCE_KINDS ? (name as SourceKind) : 'rss';
};

export const blankForm = (kind: ChannelForm['kind']): ChannelForm => ({
  kind,
  title: '',
  description: '',
  cover: '',
  topic: '',
  isPublic: false,
  isDiscoverable: true,
  sources: [],
  mode: 'digest',
  window: String(WINDOW),
  isScheduled: false,
  schedule: 'cron',
  expression: '',
  zone: ZONE,
  wanted: '',
  unwanted: '',
});

/**
 * The first value is the fallback, so the order of the list matters, and the values must be in
 * lower case to be found.
 */
const oneOf = <Value extends string>(values: Value[], text: string | null | undefined) =>
  values.find((value) => value === text?.toLowerCase()) ?? (values[0] as Value);

/**
 * A source without a url gets no row. A missing is_discoverable counts as true, a missing
 * is_public as false.
 */
export const formOf = (channel: Channel): ChannelForm => ({
  kind: isFeed(channel) ? 'feed' : 'column',
  title: channel.title ?? '',
  description: channel.description ?? '',
  cover: channel.cover_url ?? '',
  topic: channel.topic_prompt ?? '',
  isPublic: Boolean(channel.is_public),
  isDiscoverable: channel.is_discoverable !== false,
  sources: (channel.sources ?? []).flatMap((source) =>
    source.url ? sourceRow(normalizeKind(source.kind), source.url, source) : [],
  ),
  mode: oneOf(['digest', 'raw'], channel.ingestion_mode),
  window: String(channel.fetch_window ?? WINDOW),
  isScheduled: channel.update_strategy?.toLowerCase() === 'scheduled',
  schedule: oneOf(['cron', 'every', 'at'], channel.schedule_kind),
  expression: channel.schedule_expr ?? '',
  zone: channel.schedule_tz || ZONE,
  wanted: (channel.keyword_whitelist ?? []).join('\n'),
  unwanted: (channel.keyword_blacklist ?? []).join('\n'),
});

function windowIn(text: string) {
  const number = Number.parseInt(text, 10);
  // NaN fails the comparison too, so "abc" and "0" give 5, while "12abc" gives 12 and "800" gives
  // 500.
  return number >= 1 ? Math.min(number, MOST_WINDOW) : WINDOW;
}
const linesIn = (text: string) =>
  text
    .split(/\r?\n/)
    .map((line) => line.trim())
    .filter(Boolean);

function sourcesIn(rows: SourceRow[]) {
  return rows.flatMap(({ kind, url, stored }): ChannelSource[] => {
    // This wins over the row's kind and url, so whoever edits a row must clear `stored`, or the
    // edit is not sent.
    if (stored) return [stored];
    if (!url.trim()) return [];
    return [{ kind, url: url.trim(), ...(kind === 'html' && { config: {} }) }];
  });
}

/** Without a time to go by, it is updated by hand. */
function updatesIn({ kind, isScheduled, schedule, expression, zone }: ChannelForm): Partial<ChannelSettings> {
  // Only the strategy is returned here; the schedule fields are absent, not emptied.
  if (kind !== 'feed' || !isScheduled || !expression.trim()) return { update_strategy: 'manual' };
  return {
    update_strategy: 'scheduled',
    schedule_kind: schedule,
    schedule_expr: expression.trim(),
    schedule_tz: zone.trim() || ZONE,
  };
}

/** What is sent to change a channel. */
export function settingsOf(form: ChannelForm): ChannelSettings {
  // For a column the feed fields are missing altogether, since spreading false adds nothing. A
  // blank description or cover becomes null, but a blank topic stays an empty string.
  return {
    title: form.title.trim(),
    description: form.description.trim() || null,
    cover_url: form.cover.trim() || null,
    topic_prompt: form.topic.trim(),
    is_public: form.isPublic,
    is_discoverable: form.isDiscoverable,
    ...updatesIn(form),
    ...(form.kind === 'feed' && {
      sources: sourcesIn(form.sources),
      ingestion_mode: form.mode,
      fetch_window: windowIn(form.window),
      keyword_whitelist: linesIn(form.wanted),
      keyword_blacklist: linesIn(form.unwanted),
    }),
  };
}

/** The same without what stands as it was. */
export function changesOf(form: ChannelForm, before: ChannelForm): Partial<ChannelSettings> {
  // Compared as JSON, because `settingsOf` builds new arrays on each call that would never be
  // equal by identity. The order within a list therefore counts as a change.
  const old = new Map(
    Object.entries(settingsOf(before)).map(([name, value]) => [name, JSON.stringify(value)]),
  );
  // Goes by the names in the new settings: switching a schedule off sends just update_strategy
  // "manual", and a name that the old settings lacked is sent as changed.
  return Object.fromEntries(
    Object.entries(settingsOf(form)).filter(([name, value]) => JSON.stringify(value) !== old.get(name)),
  );
}

/** The same for a new one, which leaves out what is blank. */
export function newChannelOf(form: ChannelForm) {
  const { description, ...settings } = settingsOf(form);
  const lists = ['sources', 'keyword_whitelist', 'keyword_blacklist'] as const;
  // Deleting a list that a column never had does no harm. A null cover_url and an empty
  // topic_prompt do stay in.
  for (const name of lists) if (!settings[name]?.length) delete settings[name];
  return { kind: form.kind, ...(description && { description }), ...settings };
}
