/*
 * Asks for the words of a covered node and compares the answer with its title.
 */
import { mindmapDictationMatch } from '@/lib/mindmap/dictation';
import type { Mindmap } from '@/lib/mindmap/use-mindmap';
import { alert } from '@/lib/platform/dialog';
import { TextCard, type Writing } from './TextCard';

/** A covered node is uncovered for whoever knows what it says. */
export function DictationCard({ map, node: { id, title }, ...field }: Writing & { map: Mindmap }) {
  // A wrong answer shows the right one and leaves the card open for another try; only a match
  // touches the map and closes it.
  function judge(answer: string) {
    if (!mindmapDictationMatch(answer, title)) return alert('再试试吧', `参考答案：${title}`);
    map.cover(id);
    field.onClose();
  }
  return (
    <TextCard {...field} title="听写：输入该节点内容" placeholder="请输入…" yes="提交" onSubmit={judge} />
  );
}
