import type { ContentItem } from '@/lib/api/library';
import { parseBackendTime } from '@/lib/time';
import { FORMATS, type Format, formatOf } from './formats';
import { countedOptions } from './rows';

const asMade = ({ made, ...format }: Format) => ({ ...format, ...made });

/** How a content looks among those made from one document. */
export const madeLook = ({ content_format }: ContentItem) => asMade(formatOf(content_format));

const LABELS = Object.fromEntries(
  Object.values<Format>(FORMATS).map((format) => [asMade(format).label, asMade(format).label]),
);

/** What the list can be narrowed to: its kinds, by the names that the learner reads. */
export const madeOptions = (items: ContentItem[]) =>
  countedOptions(
    items.map((item) => madeLook(item).label),
    '全部',
    LABELS,
  );

type Compare = (one: ContentItem, other: ContentItem) => number;
const timeOf = ({ created_at }: ContentItem) => parseBackendTime(created_at).getTime() || 0;
const collator = new Intl.Collator('zh-Hans-CN');
const byTime: Compare = (one, other) => timeOf(one) - timeOf(other);
const byTitle: Compare = (one, other) => collator.compare(one.title ?? '', other.title ?? '');

/** Each press of the sort button takes the next. */
export const MADE_SORTS: { label: string; compare: Compare }[] = [
  { label: '最新优先', compare: (one, other) => byTime(other, one) },
  { label: '最早优先', compare: byTime },
  { label: '标题 A-Z', compare: byTitle },
  { label: '标题 Z-A', compare: (one, other) => byTitle(other, one) },
];

/** The items of a kind, or all, in one of the orders. */
export const shownMade = (items: ContentItem[], kind: string, sort: number) =>
  items.filter((item) => kind === 'all' || madeLook(item).label === kind).sort(MADE_SORTS[sort]?.compare);
