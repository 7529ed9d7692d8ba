import { branchIndexFromLayoutId, type MindmapLayoutNode, nodeIsVisible, toggleOf } from './layout';
import { type Letters, MACARON_LIGHT as LOOK, lettersAt, TOGGLE_LETTERS } from './look';

export const SIGNS = { folds: '−', unfolds: '+' };

type Line = { line?: string; width?: number };
/** What a map is drawn of; whoever draws one knows how to draw these. */
export type Shape =
  | (Line & { kind: 'box'; x: number; y: number; w: number; h: number; radius: number; fill?: string })
  | (Line & { kind: 'curve'; from: Point; bend: number; to: Point })
  | {
      kind: 'text';
      x: number;
      y: number;
      text: string;
      letters: Letters;
      color: string;
      isCentred?: boolean;
    };
type Point = { x: number; y: number };

const ROOT = { fill: LOOK.rootFill, border: LOOK.rootBorder, line: LOOK.rootBorder, text: LOOK.rootText };
const colorsOf = ({ id, parent }: MindmapLayoutNode) =>
  (parent && LOOK.branches[branchIndexFromLayoutId(id) % LOOK.branches.length]) || ROOT;

/** The lines between all nodes that are to be seen, and then the nodes. */
export function shapesOf(flat: MindmapLayoutNode[]): Shape[] {
  const visible = flat.filter(nodeIsVisible);
  return [...visible.flatMap(wayTo), ...visible.flatMap((node) => [boxOf(node), ...wordsOf(node)])];
}

/** From its parent to a node. */
function wayTo(node: MindmapLayoutNode): Shape[] {
  const { x, y, h, parent } = node;
  if (!parent) return [];
  const from = { x: parent.x + parent.w, y: parent.y + parent.h / 2 };
  const to = { x, y: y + h / 2 };
  const bend = (from.x + to.x) / 2;
  return [{ kind: 'curve', from, bend, to, line: colorsOf(node).line, width: LOOK.lineWidth }];
}

function boxOf(node: MindmapLayoutNode): Shape {
  const { x, y, w, h } = node;
  const { fill, border } = colorsOf(node);
  return { kind: 'box', x, y, w, h, radius: LOOK.cornerRadius, fill, line: border, width: 2 };
}

/** The lines of a title, or what covers them. */
function wordsOf(node: MindmapLayoutNode): Shape[] {
  const letters = lettersAt(node.depth);
  const x = node.x + LOOK.paddingX;
  const first = node.y + LOOK.paddingY + Math.round(letters.size * 1.1);
  return node.lines.map((text, place) => {
    const y = first + place * letters.lineHeight;
    if (!node.blurred) return { kind: 'text', x, y, text, letters, color: colorsOf(node).text };
    const [w, h] = [node.w - 2 * LOOK.paddingX + 2, 0.98 * letters.lineHeight];
    return { kind: 'box', x: x - 1, y: y - 0.88 * letters.size, w, h, radius: 0, fill: '#94a3b8' };
  });
}

/** The node that is marked, if any, and in which colour. */
export type Mark = { id: string | null; color: string };

export const ringOf = (flat: MindmapLayoutNode[], { id, color }: Mark): Shape[] =>
  flat
    .filter((node) => node.id === id && nodeIsVisible(node))
    .map(({ x, y, w, h }) => {
      const radius = LOOK.cornerRadius + 3;
      return { kind: 'box', x: x - 1.5, y: y - 1.5, w: w + 3, h: h + 3, radius, line: color, width: 3 };
    });

/** The squares by which nodes are folded and unfolded. */
export const togglesOf = (flat: MindmapLayoutNode[]) =>
  flat.filter((node) => node.children.length && nodeIsVisible(node)).flatMap(drawnToggle);

function drawnToggle(node: MindmapLayoutNode): Shape[] {
  const { x, y, w, h } = toggleOf(node);
  const color = LOOK.toggleColor;
  return [
    { kind: 'box', x, y, w, h, radius: 6, fill: 'rgba(255, 255, 255, 0.85)', line: color, width: 1.25 },
    {
      kind: 'text',
      x: x + w / 2,
      y: y + h / 2 + 5,
      text: node.expanded ? SIGNS.folds : SIGNS.unfolds,
      letters: TOGGLE_LETTERS,
      color,
      isCentred: true,
    },
  ];
}
