import { expect, test } from 'vitest';
import {
  addChildByPath,
  addSiblingByPath,
  deleteNodeByPath,
  type MindmapNode,
  mindmapTreeToMarkdown,
  parseMarkdownHeadingsToMindmapTree,
  pathFromLayoutId,
  saysMoreThanItsMap,
  setNodeTitleByPath,
} from './tree';

/** "A(B C(D))" */
const shape = ({ title, children }: MindmapNode): string =>
  title + (children.length ? `(${children.map(shape).join(' ')})` : '');
const read = (text: string) => {
  const tree = parseMarkdownHeadingsToMindmapTree(text);
  return tree && shape(tree);
};
const node = (title: string, ...children: MindmapNode[]): MindmapNode => ({ title, children });

test.each([
  ['# A\n### B\n## C\n#### D', 'A(B C(D))'],
  ['## A\n# B\n## C', '思维导图(A B(C))'],
  ['前言\r\n\r\n\u3000##\u3000A \r\n#没有空格\r\n####### 七级\r\n##\r\n- ### 列表', 'A'],
  ['# 若 $a \\neq b$，则 $a \\times b$', '若 $a \\neq b$，则 $a \\times b$'],
  ['没有标题', null],
  ['', null],
])('%j reads as %s', (text, expected) => expect(read(text)).toBe(expected));

test('a map that is written reads the same, down to the sixth level', () => {
  const deep = ['六', '五', '四', '三', '二'].reduce(
    (below, title) => node(title, below, node('叶')),
    node('底'),
  );
  const text = mindmapTreeToMarkdown(deep);
  expect(parseMarkdownHeadingsToMindmapTree(text)).toEqual(deep);
  expect(mindmapTreeToMarkdown(node(' 两\r\n行 ', node('\n')))).toBe('# 两 行\n## （无标题）');
});

test.each([
  ['# A\n\n## B\n##', false],
  ['# A\n## B\n- 要点', true],
])('%j says more than its map: %s', (text, expected) => expect(saysMoreThanItsMap(text)).toBe(expected));

test.each<[string, string, (tree: MindmapNode, path: number[]) => boolean, string | false]>([
  [
    'a new title stands on one line',
    'r.1',
    (tree, path) => setNodeTitleByPath(tree, path, ' 甲\n乙 '),
    'A(B 甲 乙(D))',
  ],
  ['an empty title is refused', 'r.1', (tree, path) => setNodeTitleByPath(tree, path, ' \n '), false],
  ['a child comes last', 'r.1', addChildByPath, 'A(B C(D 新节点))'],
  ['a sibling comes next', 'r.0', addSiblingByPath, 'A(B 新节点 C(D))'],
  ['beside the root there is room in a map of both', 'r', addSiblingByPath, '思维导图(A(B C(D)) 新节点)'],
  ['what is deleted goes with all below it', 'r.1', deleteNodeByPath, 'A(B)'],
  ['the root stays', 'r', deleteNodeByPath, false],
  ['what is not there can’t be deleted', 'r.2', deleteNodeByPath, false],
])('%s', (_, id, step, expected) => {
  const tree = node('A', node('B'), node('C', node('D')));
  const before = shape(tree);
  expect(step(tree, pathFromLayoutId(id) ?? [])).toBe(expected !== false);
  expect(shape(tree)).toBe(expected || before);
});

test('a map of several takes another one in', () => {
  const tree = node('思维导图', node('A'), node('B'));
  addSiblingByPath(tree, []);
  expect(shape(tree)).toBe('思维导图(A B 新节点)');
});
