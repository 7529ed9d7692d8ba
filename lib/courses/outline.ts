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
