import type { MindmapLayoutNode } from '@/lib/mindmap/layout';
import { setNodeTitleByPath } from '@/lib/mindmap/tree';
import type { Mindmap } from '@/lib/mindmap/use-mindmap';
import { alert } from '@/lib/platform/dialog';
import { TextCard } from './TextCard';

type Props = { map: Mindmap; node: MindmapLayoutNode; onClose: () => void };

export function RenameCard({ map, node, onClose }: Props) {
  function rename(title: string) {
    if (!title.trim()) return alert('提示', '标题不能为空');
    map.edit(node.id, (tree, path) => setNodeTitleByPath(tree, path, title));
    onClose();
  }
  return (
    <TextCard
      title="编辑标题"
      placeholder="节点标题"
      first={node.title}
      yes="确定"
      onSubmit={rename}
      onClose={onClose}
    />
  );
}
