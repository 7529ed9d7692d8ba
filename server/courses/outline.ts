import type { LearningStatus } from '@/lib/api/courses';
import { grouped } from '@/lib/grouped';
import type { CourseNode } from './records';

/** Hold lessons, and are none themselves. */
export const DIRECTORIES = ['module', 'chapter', 'section'];
export const isLesson = ({ node_type }: CourseNode) => !DIRECTORIES.includes(node_type);

/** How many lessons open to whoever hasn't joined. */
const FREE = 2;

/** A node with its place in the whole: `sort_order` counts through the outline from top to bottom. */
export type PlacedNode = CourseNode & { path: string; level: number; status: LearningStatus };

/**
 * The nodes in the order of reading. Where each stands and whether it is open follows from what lies around it,
 * so that moving one keeps all others true. Without `hasProgress` nothing of the holder's progress shows.
 */
export function outlineOf(nodes: CourseNode[], hasProgress = true): PlacedNode[] {
  const inOrder = nodes.toSorted((a, b) => a.sort_order - b.sort_order || a.id - b.id);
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

/** What somebody who hasn't joined may open: the first lessons of the outline, or the newest of the timeline. */
export function freeNodes(nodes: CourseNode[], layout: 'chapter' | 'timeline') {
  if (layout === 'timeline')
    return nodes
      .filter(isLesson)
      .toSorted(newestFirst)
      .slice(0, FREE)
      .map(({ id }) => id);
  const parents = new Set(nodes.map(({ parent_id }) => parent_id));
  const outline = outlineOf(nodes, false);
  const [branches, leaves] = [true, false].map((has) => outline.filter(({ id }) => parents.has(id) === has));
  return [...(branches ?? []), ...(leaves ?? []).slice(0, FREE)].map(({ id }) => id);
}

/** The newest batch first, and within one as the outline goes. */
export const newestFirst = (a: CourseNode, b: CourseNode) =>
  (b.batch_id ?? 0) - (a.batch_id ?? 0) || a.sort_order - b.sort_order || a.id - b.id;
