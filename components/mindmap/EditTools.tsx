/*
 * Offers adding a child or a sibling, deleting and saving as a row of buttons. The first three
 * hand a tree function, uncalled, to the map's rebuild together with the selected node's path, and
 * without a selection they only show a hint.
 */
import { addChildByPath, addSiblingByPath, deleteNodeByPath } from '@/lib/mindmap/tree';
import type { Mindmap } from '@/lib/mindmap/use-mindmap';
import { alert, confirm } from '@/lib/platform/dialog';
import { Tool, ToolRow } from './Toolbar';

type Props = { map: Mindmap; saving: { busy: boolean; run: () => void } };

/** What can be done to the selected node, and the way to keep it. */
export function EditTools({ map, saving }: Props) {
  const { selected, rebuild } = map;
  const first = () => alert('提示', '请先点击节点');

  async function remove() {
    if (!selected) return first();
    // 'r' is the root's path. It is refused before the question, so nobody confirms a deletion
    // that can't happen.
    if (selected === 'r') return alert('提示', '不能删除根节点');
    const sure = { yes: '删除', destructive: true };
    if (await confirm('删除节点', '将同时删除其下所有子节点，确定？', sure))
      rebuild(selected, deleteNodeByPath);
  }
  return (
    <ToolRow>
      <Tool
        title="加子节点"
        onPress={() => (selected ? rebuild(selected, addChildByPath) : alert('提示', '请先点击选中节点'))}
      />
      <Tool title="加同级" onPress={() => (selected ? rebuild(selected, addSiblingByPath) : first())} />
      <Tool title="删除" kind="danger" onPress={remove} />
      <Tool title="保存" kind="main" busy={saving.busy} onPress={saving.run} />
    </ToolRow>
  );
}
