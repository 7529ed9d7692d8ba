/** One node of a mind map, which is kept as Markdown: each heading is a node, and its level says how deep it lies. */
export type MindmapNode = { title: string; children: MindmapNode[] };
/** The way from the root to a node: at each step the place of a child. */
type Path = number[];

/** Markdown knows no more levels of headings. */
export const MOST_LEVELS = 6;
/** Holds the maps of a text that begins several. */
const HOLDER = '思维导图';
const NEW_NODE = '新节点';

const linesOf = (text: string) => text.split(/\r?\n/).map((line) => line.trim());
const marksOf = (line: string) => /^#{1,6}(?=\s)/.exec(line)?.[0] ?? '';

export function parseMarkdownHeadingsToMindmapTree(text: string): MindmapNode | null {
  const tops: MindmapNode[] = [];
  const open: { node: MindmapNode; level: number }[] = [];
  for (const line of linesOf(text)) {
    const level = marksOf(line).length;
    if (!level) continue;
    const node = { title: line.slice(level).trim(), children: [] };
    while ((open.at(-1)?.level ?? 0) >= level) open.pop();
    (open.at(-1)?.node.children ?? tops).push(node);
    open.push({ node, level });
  }
  const [first = null, ...others] = tops;
  return others.length ? { title: HOLDER, children: tops } : first;
}

const onOneLine = (title: string) => title.replace(/\r?\n/g, ' ').trim();

export function mindmapTreeToMarkdown(root: MindmapNode) {
  const lines: string[] = [];
  const write = ({ title, children }: MindmapNode, level: number) => {
    lines.push(`${'#'.repeat(Math.min(level, MOST_LEVELS))} ${onOneLine(title) || '（无标题）'}`);
    for (const child of children) write(child, level + 1);
  };
  write(root, 1);
  return lines.join('\n');
}

/** Whether a text says more than the headings that its map is made of. */
export const saysMoreThanItsMap = (text: string) =>
  linesOf(text).some((line) => line && !/^#{1,6}(\s|$)/.test(line));

export const countLevels = ({ children }: MindmapNode): number =>
  1 + Math.max(0, ...children.map(countLevels));

export const copyOf = ({ title, children }: MindmapNode): MindmapNode => ({
  title,
  children: children.map(copyOf),
});

/** The layout names each node by its path: "r" is the root, "r.2.0" the first child of its third. */
export function pathFromLayoutId(id: string): Path | null {
  const [root, ...steps] = id.split('.');
  const path = steps.map((step) => Number.parseInt(step, 10));
  return root === 'r' && !path.some(Number.isNaN) ? path : null;
}

export const getNodeByPath = (root: MindmapNode, path: Path): MindmapNode | null =>
  path.reduce<MindmapNode | null>((node, place) => node?.children[place] ?? null, root);

/** The ids of all nodes without children, also of those that are folded away. */
export const collectLeafPathsFromTree = ({ children }: MindmapNode, id = 'r'): string[] =>
  children.length
    ? children.flatMap((child, place) => collectLeafPathsFromTree(child, `${id}.${place}`))
    : [id];

/** The node above, with the place of this one in it; nothing for the root or where there is none. */
function placeOf(root: MindmapNode, path: Path) {
  const place = path.at(-1);
  const parent = getNodeByPath(root, path.slice(0, -1));
  return place !== undefined && parent?.children[place] ? { parent, place } : null;
}

// The steps of an editor change the tree that they are given, and tell whether they did.

export function setNodeTitleByPath(root: MindmapNode, path: Path, title: string) {
  const node = getNodeByPath(root, path);
  const cleaned = onOneLine(title);
  if (!node || !cleaned) return false;
  node.title = cleaned;
  return true;
}

export function addChildByPath(root: MindmapNode, path: Path) {
  const node = getNodeByPath(root, path);
  node?.children.push({ title: NEW_NODE, children: [] });
  return node !== null;
}

/** Beside the root there is room only once another holds both. */
export function addSiblingByPath(root: MindmapNode, path: Path) {
  if (!path.length) {
    if (root.title !== HOLDER) Object.assign(root, { title: HOLDER, children: [{ ...root }] });
    return addChildByPath(root, path);
  }
  const found = placeOf(root, path);
  found?.parent.children.splice(found.place + 1, 0, { title: NEW_NODE, children: [] });
  return found !== null;
}

export function deleteNodeByPath(root: MindmapNode, path: Path) {
  const found = placeOf(root, path);
  found?.parent.children.splice(found.place, 1);
  return found !== null;
}
