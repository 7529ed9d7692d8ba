import type { ContentItem } from '@/lib/api/library';
import { grouped } from '@/lib/grouped';
import { getFormatLabel } from '@/lib/library/formats';
import { holdsWords } from '@/lib/text';
import { parseBackendTime } from '@/lib/time';

const MOST_RECENT = 200;
/** The kinds that come first, where there are any. */
const FIRST =
  'pdf flashcard quiz cloze mindmap video audio slides doc docx markdown md image knowledge_image text txt question_study section_summary'.split(
    ' ',
  );

/** What channels call some kinds of material; the rest has its usual name. */
const LABELS: Record<string, string> = { quiz: '测验', cloze: '挖空', text: '文本', mixed: '混合' };
export const formatFormatLabel = (format: string) => LABELS[format] ?? getFormatLabel(format);

export const formatKeyOf = ({ content_format }: ContentItem) => content_format?.toLowerCase() || 'other';
export const contentTitle = ({ title, original_filename, id }: ContentItem) =>
  title || original_filename || `资料 ${id}`;

export function recentFirst(contents: ContentItem[]) {
  const timeOf = ({ created_at }: ContentItem) => parseBackendTime(created_at).getTime() || 0;
  return contents.toSorted((one, other) => timeOf(other) - timeOf(one)).slice(0, MOST_RECENT);
}

/** How many there are of each kind, and in all. */
export function buildFormatChips(contents: ContentItem[]) {
  const kinds = grouped(contents, formatKeyOf);
  const keys = [
    ...FIRST.filter((key) => kinds.has(key)),
    ...[...kinds.keys()].filter((key) => !FIRST.includes(key)),
  ];
  return [
    { value: 'all', label: '全部', count: contents.length },
    ...keys.map((value) => ({ value, label: getFormatLabel(value), count: kinds.get(value)?.length ?? 0 })),
  ];
}

/** Those of a kind, if one is chosen, whose names or number hold what was typed. */
export function findMaterial(contents: ContentItem[], format: string, typed: string) {
  return contents
    .filter((content) => !format || formatKeyOf(content) === format)
    .filter(({ title, original_filename, id }) =>
      holdsWords([title, original_filename, id].join('\n'), typed.trim()),
    );
}
