/** Hold lessons, and are none themselves. */
export const DIRECTORIES = ['module', 'chapter', 'section'];

type Placed = { id: number; parent_id?: number | null; sort_order?: number };

export const isLesson = ({ node_type }: { node_type?: string | null }) =>
  !DIRECTORIES.includes(node_type ?? '');

export const byOrder = (a: Placed, b: Placed) => (a.sort_order ?? 0) - (b.sort_order ?? 0);

/** How many lessons open to whoever hasn't joined: the first of an outline, the newest of a timeline. */
export const FREE = 2;

/** What stays closed of an outline; whatever holds others is open. */
export function lockedNodes(nodes: Placed[]) {
  const parents = new Set(nodes.map(({ parent_id }) => parent_id));
  const ends = nodes.filter(({ id }) => !parents.has(id)).toSorted((a, b) => byOrder(a, b) || a.id - b.id);
  return new Set(ends.slice(FREE).map(({ id }) => id));
}

type Node = Placed & { title: string; node_type?: string | null };

/** Where a node can go: to the top, or into any directory but its own and those that lie in it. */
export function moveTargets(moved: Node, nodes: Node[]) {
  const inside = new Set([moved.id]);
  // A set also gives what is added while it is gone through.
  for (const above of inside) for (const { id, parent_id } of nodes) if (parent_id === above) inside.add(id);
  const directories = nodes.filter((node) => !isLesson(node) && !inside.has(node.id)).toSorted(byOrder);
  return [{ id: 0, title: '顶级目录（无父节点）' }, ...directories].filter(
    ({ id }) => id !== (moved.parent_id ?? 0),
  );
}
