import type { PlatformRequest } from '@/lib/api/requests';

type Status = PlatformRequest['status'];

const REQUEST_STATUS_META: Record<Status, { label: string; color: string }> = {
  open: { label: '征集中', color: '#6d8cff' },
  planned: { label: '已规划', color: '#f59e0b' },
  in_progress: { label: '开发中', color: '#10b981' },
  done: { label: '已完成', color: '#9ca3af' },
  rejected: { label: '暂不实现', color: '#ef4444' },
};
/** One that this version doesn't know counts as open. */
export const statusOf = ({ status }: { status: string }) =>
  REQUEST_STATUS_META[status as Status] ?? REQUEST_STATUS_META.open;

/** What wishes for a feature are sorted by. */
export const FEATURE_CATEGORIES = [
  { value: 'general', label: '综合建议' },
  { value: 'ai', label: 'AI 能力' },
  { value: 'learning', label: '学习功能' },
  { value: 'ui', label: '界面体验' },
  { value: 'content', label: '内容资源' },
  { value: 'other', label: '其他' },
];
/** Wishes for content. */
export const CONTENT_CATEGORIES = [
  { value: 'discover_course', label: '找课程' },
  { value: 'discover_bank', label: '找题库' },
];

export const WISH_KINDS = [
  { value: 'content', label: '找内容' },
  { value: 'feature', label: '做功能' },
] as const;
export type WishKind = (typeof WISH_KINDS)[number]['value'];

/** Heads what is wished for where learners look for content, which may be a feature too. */
export const kindLine = (kind: WishKind) =>
  `【需求类型】${WISH_KINDS.find(({ value }) => value === kind)?.label}`;

/** What its author wrote, without the kind, which stands beside it; a description that repeats the title says nothing. */
export function asWritten(request: { title: string; description: string }) {
  const title = request.title.replace(/^\[[^\]]*\]\s*/, '');
  const description = request.description.replace(/^【需求类型】.*\n?/, '');
  return { title, description: description === title ? '' : description };
}

/** What it stands under on the board, wherever it was written. */
export const categoryOnBoard = ({
  category,
  description,
}: Pick<PlatformRequest, 'category' | 'description'>) =>
  description?.startsWith(kindLine('feature')) ? 'general' : category;
