import { mindmapDictationMatch } from '@/lib/mindmap/dictation';
import type { MindmapLayoutNode } from '@/lib/mindmap/layout';
import type { Mindmap } from '@/lib/mindmap/use-mindmap';
import { alert } from '@/lib/platform/dialog';
import { TextCard } from './TextCard';

type Props = { map: Mindmap; node: MindmapLayoutNode; onClose: () => void };

/** A covered node is uncovered for whoever knows what it says. */
export function DictationCard({ map, node: { id, title }, onClose }: Props) {
  function judge(answer: string) {
    if (!mindmapDictationMatch(answer, title)) return alert('再试试吧', `参考答案：${title}`);
    map.cover(id);
    onClose();
  }
  return (
    <TextCard
      title="听写：输入该节点内容"
      placeholder="请输入…"
      yes="提交"
      onSubmit={judge}
      onClose={onClose}
    />
  );
}
