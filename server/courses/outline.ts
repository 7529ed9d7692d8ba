import type { LearningStatus } from '@/lib/api/courses';
import { byOrder, FREE, isLesson, lockedNodes } from '@/lib/courses/outline';
import { grouped } from '@/lib/grouped';
import type { CourseNode } from './records';

type Layout = 'chapter' | 'timeline';

/** A node with its place in the whole: `sort_order` counts through the outline from top to bottom. */
export type PlacedNode = CourseNode & { path: string; level: number; status: LearningStatus };

/**
 * The nodes from top to bottom. Where each stands and whether it is open follows from what lies around it, so that
 * moving one keeps all others true. Without `hasProgress` nothing of the holder's progress shows.
 */
export function outlineOf(nodes: CourseNode[], layout: Layout, hasProgress = true): PlacedNode[] {
  const inOrder = nodes.toSorted((a, b) => byOrder(a, b) || a.id - b.id);
  const inside = grouped(inOrder, ({ parent_id }) => parent_id);

  const placed: PlacedNode[] = [];
  function place(node: CourseNode, above: string, level: number) {
    const path = above + node.id;
    placed.push({ ...node, path, level, status: 'locked', sort_order: placed.length });
    for (const child of inside.get(node.id) ?? []) place(child, `${path}.`, level + 1);
  }
  for (const node of inside.get(null) ?? []) place(node, '', 0);

  let isNext = true;
  for (const node of layout === 'timeline' ? newestFirst(placed) : placed) {
    const isCompleted = hasProgress && node.is_completed;
    if (isCompleted) node.status = 'completed';
    else if (hasProgress && node.is_started) node.status = 'in_progress';
    else if (isNext) node.status = 'unlocked';
    if (isLesson(node)) isNext = isCompleted;
  }
  return placed;
}

/** The lessons as updates tell of them: the newest first, and those of one update as the outline goes. */
export const newestFirst = (outline: PlacedNode[]) =>
  outline.filter(isLesson).toSorted((a, b) => (b.batch_id ?? 0) - (a.batch_id ?? 0));

/** What somebody who hasn't joined may open. */
export function freeNodes(nodes: CourseNode[], layout: Layout) {
  const outline = outlineOf(nodes, layout, false);
  if (layout === 'timeline')
    return newestFirst(outline)
      .slice(0, FREE)
      .map(({ id }) => id);
  const locked = lockedNodes(outline);
  return outline.map(({ id }) => id).filter((id) => !locked.has(id));
}
