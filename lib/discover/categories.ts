import type { DiscoverCategory } from '@/lib/api/discover';

export const WHOLE = '__all__';
/** The server's way to other lists; it holds nothing itself. */
const CHANNEL_SIDEBAR = '__channel_sidebar__';

export const DISCOVER_KINDS = [
  { value: 'all', label: '全部' },
  { value: 'course', label: '课程' },
  { value: 'material', label: '资料' },
  { value: 'bank', label: '题库' },
  { value: 'channel', label: '频道' },
] as const;
export type DiscoverKind = (typeof DISCOVER_KINDS)[number]['value'];

/** How much of a kind is public below a category. One that tells nothing may hold something. */
export function branchCountForSidebarKind(
  kind: DiscoverKind,
  { published_counts = {}, published_count }: DiscoverCategory,
) {
  const { course, bank, channel, material } = published_counts;
  if ([course, bank, channel, material].every((count) => typeof count !== 'number'))
    return Number(published_count ?? 1);
  const counts = { course: Number(course ?? 0), bank: Number(bank ?? 0), channel: Number(channel ?? 0) };
  // A server that doesn't count it offers it wherever there is something to learn.
  if (kind === 'material') return material ?? counts.course + counts.bank;
  return kind === 'all' ? counts.course + counts.bank + counts.channel + (material ?? 0) : counts[kind];
}

/** The categories in which there is something of that kind; the whole catalogue always stays. */
export const filterDiscoverSidebarByKind = (
  nodes: DiscoverCategory[],
  kind: DiscoverKind,
): DiscoverCategory[] =>
  nodes.flatMap((node) => {
    if (node.key === CHANNEL_SIDEBAR) return [];
    if (node.key === WHOLE) return [{ ...node, children: [] }];
    const children = filterDiscoverSidebarByKind(node.children ?? [], kind);
    return children.length || branchCountForSidebarKind(kind, node) > 0 ? [{ ...node, children }] : [];
  });
