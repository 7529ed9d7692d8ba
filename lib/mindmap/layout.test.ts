import { expect, test } from 'vitest';
import { buildLayout, findAt, type MindmapLayout, wrapLines } from './layout';
import type { MindmapNode } from './tree';

const node = (title: string, ...children: MindmapNode[]): MindmapNode => ({ title, children });
const ten = () => 10;
const at = ({ flat }: MindmapLayout, id: string) => {
  const found = flat.find((node) => node.id === id);
  if (!found) throw new Error(id);
  return { ...found, middle: found.y + found.h / 2 };
};

test.each([
  ['a'.repeat(80), [20, 20, 20, 20]],
  ['a'.repeat(81), [20, 20, 20, 20]],
  [`${'a'.repeat(19)}😀b`, [20, 1]],
  [`${'甲'.repeat(20)}，乙`, [21, 1]],
  ['', []],
])('the title %s breaks into lines of %j characters', (title, lengths) => {
  const lines = wrapLines(title, ten);
  expect(lines.map((line) => [...line].length)).toEqual(lengths);
  expect(lines.join('').replace(/…$/, '')).toBe(
    title.slice(0, lines.join('').endsWith('…') ? 79 : undefined),
  );
});

test('children stand in a column beside the middle of their parent, and close up when one is folded', () => {
  const tree = node('根', node('一', node('甲'), node('乙'), node('丙')), node('二'), node('三'));
  const open = buildLayout(tree, ten);
  const [root, one, two, three] = ['r', 'r.0', 'r.1', 'r.2'].map((id) => at(open, id));
  expect(root).toMatchObject({ x: 40, middle: 0, w: 80, h: 48 });
  expect(one?.x).toBe(40 + 80 + 64);
  expect(at(open, 'r.0.1')).toMatchObject({ x: 184 + 80 + 38, h: 44, middle: one?.middle });
  // Three boxes of 44 with their gaps stand as high as their parent's place in its column.
  const block = 3 * 44 + 2 * 14;
  expect((two?.middle ?? 0) - (one?.middle ?? 0)).toBe(block / 2 + 14 + 23);
  expect((three?.middle ?? 0) - (two?.middle ?? 0)).toBe(46 + 14);

  const folded = buildLayout(tree, ten, new Set(['r.0']));
  expect(at(folded, 'r.1').middle - at(folded, 'r.0').middle).toBe(46 + 14);
  expect(folded.bounds.maxX).toBe(184 + 80 + 4 + 22);
  const hidden = findAt(folded, { x: at(open, 'r.0.1').x + 5, y: at(folded, 'r.0').middle }, 2);
  expect(hidden).toBeUndefined();
});

test('a finger finds a box, or the square beside it that folds it, however small that is drawn', () => {
  const layout = buildLayout(node('根', node('叶')), ten);
  const found = (x: number, y: number, scale: number) => {
    const hit = findAt(layout, { x, y }, scale);
    return hit && [hit.node.title, hit.isToggle];
  };
  expect(found(60, 0, 1)).toEqual(['根', false]);
  expect(found(126, 0, 4)).toEqual(['根', true]);
  expect(found(200, 0, 1)).toEqual(['叶', false]);
  expect(found(135, 60, 1)).toBeUndefined();
  expect(found(135, 60, 0.3)).toEqual(['根', true]);
});
