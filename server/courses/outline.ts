import type { LearningStatus } from '@/lib/api/courses';
import { byOrder, FREE, isLesson, lockedNodes } from '@/lib/courses/outline';
import { grouped } from '@/lib/grouped';
import type { CourseNode } from './records';

/** A node with its place in the whole: `sort_order` counts through the outline from top to bottom. */
export type PlacedNode = CourseNode & { path: string; level: number; status: LearningStatus };

/**
 * The nodes in the order of reading. Where each stands and whether it is open follows from what lies around it,
 * so that moving one keeps all others true. Without `hasProgress` nothing of the holder's progress shows.
 */
export function outlineOf(nodes: CourseNode[], hasProgress = true): PlacedNode[] {
  const inOrder = nodes.toSorted((a, b) => byOrder(a, b) || a.id - b.id);
  const inside = grouped(inOrder, ({ parent_id }) => parent_id);

  const placed: PlacedNode[] = [];
  let isNext = true;
  function place(node: CourseNode, above: string, level: number) {
    const path = above + node.id;
    const own = hasProgress ? node : { is_completed: false, is_started: false };
    const status = own.is_completed
      ? 'completed'
      : own.is_started
        ? 'in_progress'
        : isNext
          ? 'unlocked'
          : 'locked';
    if (isLesson(node)) isNext = own.is_completed;
    placed.push({ ...node, path, level, status, sort_order: placed.length });
    for (const child of inside.get(node.id) ?? []) place(child, `${path}.`, level + 1);
  }
  for (const node of inside.get(null) ?? []) place(node, '', 0);
  return placed;
}

/** The lessons as updates tell of them: the newest first, and those of one update as the outline goes. */
export const newestFirst = (outline: PlacedNode[]) =>
  outline.filter(isLesson).toSorted((a, b) => (b.batch_id ?? 0) - (a.batch_id ?? 0));

/** What somebody who hasn't joined may open. */
export function freeNodes(nodes: CourseNode[], layout: 'chapter' | 'timeline') {
  const outline = outlineOf(nodes, false);
  if (layout === 'timeline')
    return newestFirst(outline)
      .slice(0, FREE)
      .map(({ id }) => id);
  const locked = lockedNodes(outline);
  return outline.map(({ id }) => id).filter((id) => !locked.has(id));
}
