import type { CourseNode } from '@/lib/api/courses';
import { NodeForm } from './NodeForm';
import { type Editing, NodeMenu } from './NodeMenu';
import { NodeMove } from './NodeMove';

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
