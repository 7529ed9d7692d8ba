import { useState } from 'react';
import { type CourseNode, deleteCourseNode } from '@/lib/api/courses';
import { alertError, confirm } from '@/lib/platform/dialog';

/** Takes parts out of an outline once the learner is sure. `isGoing` tells which are on their way out. */
export function useNodeRemoval(onRemoved: () => Promise<unknown>) {
  const [going, setGoing] = useState<number[]>([]);
  async function remove({ id, title }: CourseNode) {
    const question = `确定删除「${title}」？该操作会同时删除节点下的所有内容和进度数据。`;
    if (!(await confirm('删除节点', question, { yes: '删除', destructive: true }))) return;
    setGoing((before) => [...before, id]);
    try {
      await deleteCourseNode.orThrow({ node_id: id });
      await onRemoved();
    } catch (error) {
      alertError('删除失败', error);
    }
    setGoing((before) => before.filter((other) => other !== id));
  }
  return { remove, isGoing: (node?: CourseNode) => node !== undefined && going.includes(node.id) };
}
