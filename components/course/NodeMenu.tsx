import { StyleSheet, View } from 'react-native';
import { BottomSheet, Button, ListRow } from '@/components/ui';
import type { CourseNode } from '@/lib/api/courses';
import { usePalette } from '@/lib/theme/use-theme';

/** What the learner is about to do with the outline. */
export type Editing =
  | { step: 'menu' | 'move'; node: CourseNode }
  | { step: 'form'; node?: CourseNode; parent_id?: number; node_type: string };

type Props = {
  node: CourseNode;
  onStep: (next: Editing | null) => void;
  onRemove: (node: CourseNode) => void;
};

/** What can be done with a part of the outline. */
export function NodeMenu({ node, onStep, onRemove }: Props) {
  const { text, danger } = usePalette();
  const close = () => onStep(null);
  const remove = () => {
    close();
    onRemove(node);
  };
  return (
    <BottomSheet
      visible
      title={node.title}
      onClose={close}
      foot={<Button kind="soft" title="取消" onPress={close} />}
    >
      <ListRow
        icon="create-outline"
        iconColor={text}
        title="编辑节点"
        onPress={() => onStep({ step: 'form', node, node_type: node.node_type || 'lesson' })}
      />
      <ListRow
        icon="swap-horizontal-outline"
        iconColor={text}
        title="移动到其他目录"
        onPress={() => onStep({ step: 'move', node })}
      />
      <View style={styles.apart}>
        <ListRow
          divided
          icon="trash-outline"
          iconColor={danger}
          color={danger}
          title="删除节点"
          onPress={remove}
        />
      </View>
    </BottomSheet>
  );
}

const styles = StyleSheet.create({ apart: { marginTop: 6 } });
