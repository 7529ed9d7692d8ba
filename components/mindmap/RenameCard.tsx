/*
 * Renames a node through a text card: a blank title such as "  " raises an alert and leaves the
 * card open, while any other is written into the tree as typed before the card closes.
 */
import { setNodeTitleByPath } from '@/lib/mindmap/tree';
import type { Mindmap } from '@/lib/mindmap/use-mindmap';
import { alert } from '@/lib/platform/dialog';
import { TextCard, type Writing } from './TextCard';

export function RenameCard({ map, node, ...field }: Writing & { map: Mindmap }) {
  function rename(title: string) {
    if (!title.trim()) return alert('提示', '标题不能为空');
    map.edit(node.id, (tree, path) => setNodeTitleByPath(tree, path, title));
    field.onClose();
  }
  return <TextCard {...field} title="编辑标题" placeholder="节点标题" yes="确定" onSubmit={rename} />;
}
