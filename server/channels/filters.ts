import type { ChannelFilterDimension, ChannelFilterOption, ChannelFilterValues } from '@/lib/api/channels';
import { grouped } from '@/lib/grouped';
import { getFormatLabel } from '@/lib/library/formats';
import type { Sent } from '../sent';
import type { Entry, Episode } from './records';

/** By what episodes can be told apart. A channel shows those that it has something for. */
const DIMENSIONS: ChannelFilterDimension[] = [
  { key: 'format', label: '资料类型', type: 'tag' },
  { key: 'region', label: '地区', type: 'tag' },
  { key: 'stage', label: '阶段' },
];

const REGIONS =
  /全国|北京|天津|河北|山西|内蒙古|辽宁|吉林|黑龙江|上海|江苏|浙江|安徽|福建|江西|山东|河南|湖北|湖南|广东|广西|海南|重庆|四川|贵州|云南|西藏|陕西|甘肃|青海|宁夏|新疆/g;
const STAGES: [string, RegExp][] = [
  ['报名', /报名|缴费/],
  ['考试', /准考证|笔试|面试|考试时间/],
  ['成绩', /成绩|出分|录取/],
];

/** What an entry is about, by dimension. */
function tagsIn({
  kind,
  title,
  description,
  content_format,
}: Omit<Entry, 'id' | 'episode_id'>): Episode['tags'] {
  if (kind === 'content') return { format: content_format ? [getFormatLabel(content_format)] : [] };
  const stage = STAGES.find(([, words]) => words.test(title))?.[0];
  return { region: `${title}${description}`.match(REGIONS) ?? [], stage: stage ? [stage] : [] };
}

export function tagsOf(entries: Omit<Entry, 'id' | 'episode_id'>[]) {
  const found = entries.flatMap((entry) => Object.entries(tagsIn(entry)));
  const byDimension = grouped(found, ([dimension]) => dimension);
  return Object.fromEntries(
    [...byDimension].map(([dimension, tags]) => [
      dimension,
      [...new Set(tags.flatMap(([, values]) => values))],
    ]),
  );
}

export function optionsIn(episodes: Episode[], most: number): Record<string, ChannelFilterOption[]> {
  const optionsOf = (key: string) =>
    [
      ...grouped(
        episodes.flatMap(({ tags }) => tags[key] ?? []),
        (value) => value,
      ),
    ]
      .map(([value, all]) => ({ value, label: value, item_count: all.length }))
      .sort((one, other) => other.item_count - one.item_count)
      .slice(0, most);
  return Object.fromEntries(DIMENSIONS.map(({ key }) => [key, optionsOf(key)]));
}

export function dimensionsIn(episodes: Episode[]) {
  const options = optionsIn(episodes, 1);
  return DIMENSIONS.filter(({ key }) => options[key]?.length);
}

/** The chosen values: one or several texts for each dimension. */
export function filtersIn(sent: Sent): ChannelFilterValues {
  const chosen = DIMENSIONS.filter(({ key }) => sent.has(key));
  return Object.fromEntries(chosen.map(({ key }) => [key, sent.texts(key)]));
}

/** Any of the values of a dimension will do, and every dimension counts. */
export const fits =
  (chosen: ChannelFilterValues) =>
  ({ tags }: Episode) =>
    Object.entries(chosen).every(([key, values]) =>
      [values].flat().some((value) => tags[key]?.includes(value)),
    );
