import type { CourseNode } from '@/lib/api/courses';
import { grouped } from '@/lib/grouped';
import { percent } from '@/lib/percent';
import { byOrder, isLesson } from './outline';
import { isDone } from './statuses';

type Branch = { node: CourseNode; below: Branch[] };

/** A part of the outline that opens and closes: a directory at the top, or a lesson that lies in none. */
export type ChapterGroup = {
  key: string;
  title: string;
  directory?: CourseNode;
  inside: Branch[];
  lessons: CourseNode[];
};

function buildNodeForest(nodes: CourseNode[]): Branch[] {
  const known = new Set(nodes.map(({ id }) => id));
  const above = ({ parent_id }: CourseNode) => (parent_id && known.has(parent_id) ? parent_id : 0);
  const inside = grouped(nodes.toSorted(byOrder), above);
  const branchOf = (node: CourseNode): Branch => ({ node, below: (inside.get(node.id) ?? []).map(branchOf) });
  return (inside.get(0) ?? []).map(branchOf);
}

const lessonsIn = ({ node, below }: Branch): CourseNode[] => [
  ...(isLesson(node) ? [node] : []),
  ...below.flatMap(lessonsIn),
];

const filled = (branches: Branch[]): Branch[] =>
  branches.flatMap((branch) => (lessonsIn(branch).length ? { ...branch, below: filled(branch.below) } : []));

/** Directories without lessons show only to whoever can fill them. */
export function chaptersOf(nodes: CourseNode[], canEdit = false): ChapterGroup[] {
  const tree = canEdit ? buildNodeForest(nodes) : filled(buildNodeForest(nodes));
  if (tree.every(({ node }) => isLesson(node)))
    return [{ key: 'default', title: '学习节点', inside: tree, lessons: tree.flatMap(lessonsIn) }];
  return tree.map((branch) => {
    const { id, title } = branch.node;
    const lessons = lessonsIn(branch);
    return isLesson(branch.node)
      ? { key: String(id), title, inside: [branch], lessons }
      : { key: String(id), title, directory: branch.node, inside: branch.below, lessons };
  });
}

export type ChapterRow = { node: CourseNode; depth: number; hasMore: boolean; isOpen: boolean };

/** What shows of a chapter while some of its branches are closed. */
export function flattenNodeForest(inside: Branch[], closed: ReadonlySet<string>, depth = 0): ChapterRow[] {
  return inside.flatMap(({ node, below }) => {
    const isOpen = !closed.has(`row ${node.id}`);
    const row = { node, depth, hasMore: below.length > 0, isOpen };
    return isOpen ? [row, ...flattenNodeForest(below, closed, depth + 1)] : [row];
  });
}

/** How far the learner is, by the lessons right in a chapter and by all of them. */
export function chapterProgress({ directory, lessons }: ChapterGroup) {
  const direct = lessons.filter(({ parent_id }) => parent_id === directory?.id);
  const chapters = direct.length ? direct : lessons;
  const done = lessons.filter(isDone).length;
  return {
    chapters: `${chapters.filter(isDone).length}/${chapters.length}`,
    lessons: `${done}/${lessons.length}`,
    percent: percent(done, lessons.length),
    begun: lessons.filter(({ status }) => status === 'in_progress').length,
  };
}
