import { countsOf } from '@/lib/counts';
import { formatOf } from '@/lib/library/formats';

/** What a lesson calls the kinds of its steps, in the order in which it offers them. */
const ITEM_TYPE_LABELS = {
  text: '文本',
  question_study: '核心问题引导',
  mindmap: '思维导图',
  slides: '幻灯片',
  section_summary: '本节概要',
  lesson: '课程',
  reading: '阅读',
  video: '视频',
  audio: '音频',
  pdf: '文档',
  link: '链接',
  flashcard: '闪卡',
  wordbook: '词书',
  quiz: '测验',
  practice: '练习',
  cloze: '填空',
};
const ITEM_TYPE_ORDER = Object.keys(ITEM_TYPE_LABELS);

type OfKind = { item_type?: string | null };

export const normalizeItemTypeKey = ({ item_type }: OfKind) => item_type?.trim().toLowerCase() || 'other';
export const kindLabel = (kind: string) =>
  ITEM_TYPE_LABELS[kind as keyof typeof ITEM_TYPE_LABELS] ?? formatOf(kind).label;

/** Can be read right in the lesson. */
export const isText = (kind: string) => kind === 'reading' || formatOf(kind).viewer.path === '/text-content';

export const ALL_KINDS = '';

/** One choice for all steps, and one for each kind among them. */
export function kindChoices(steps: OfKind[]) {
  const place = (kind: string) =>
    ITEM_TYPE_ORDER.includes(kind) ? ITEM_TYPE_ORDER.indexOf(kind) : ITEM_TYPE_ORDER.length;
  const kinds = [...countsOf(steps.map(normalizeItemTypeKey))].sort(
    ([a], [b]) => place(a) - place(b) || (a < b ? -1 : 1),
  );
  return [
    { value: ALL_KINDS, label: `全部 · ${steps.length}` },
    ...kinds.map(([value, count]) => ({ value, label: `${kindLabel(value)} · ${count}` })),
  ];
}
