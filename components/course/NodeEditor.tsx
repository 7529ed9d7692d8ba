import type { CourseNode } from '@/lib/api/courses';
import { NodeForm } from './NodeForm';
import { NodeMenu } from './NodeMenu';
import { NodeMove } from './NodeMove';

/** What the learner is about to do with the outline. */
export type Editing =
  | { step: 'menu' | 'move'; node: CourseNode }
  | { step: 'form'; node?: CourseNode; parent_id?: number; node_type: string };

type Props = {
  editing: Editing;
  onStep: (next: Editing | null) => void;
  courseId: number;
  nodes: CourseNode[];
  onChanged: () => Promise<unknown>;
  onRemove: (node: CourseNode) => void;
};

export function NodeEditor({ editing, onStep, courseId, nodes, onChanged, onRemove }: Props) {
  const onClose = () => onStep(null);
  const onSaved = () => {
    onClose();
    return onChanged();
  };
  if (editing.step === 'form')
    return <NodeForm {...editing} courseId={courseId} onSaved={onSaved} onClose={onClose} />;
  const { step, node } = editing;
  if (step === 'move') return <NodeMove node={node} nodes={nodes} onSaved={onSaved} onClose={onClose} />;
  return <NodeMenu node={node} onStep={onStep} onRemove={onRemove} />;
}
