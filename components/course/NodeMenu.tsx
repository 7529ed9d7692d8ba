import { StyleSheet, View } from 'react-native';
import { BottomSheet, Button, ListRow } from '@/components/ui';
import { type CourseNode, deleteCourseNode } from '@/lib/api/courses';
import { alertError, confirm } from '@/lib/platform/dialog';
import { usePalette } from '@/lib/theme/use-theme';
import type { Editing } from './NodeEditor';

type Props = {
  node: CourseNode;
  onStep: (next: Editing | null) => void;
  onChanged: () => Promise<unknown>;
};

/** What can be done with a part of the outline. */
export function NodeMenu({ node, onStep, onChanged }: Props) {
  const { text, danger } = usePalette();
  const close = () => onStep(null);
  const remove = () => {
    close();
    removeNode(node, onChanged);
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

async function removeNode({ id: node_id, title }: CourseNode, onChanged: () => Promise<unknown>) {
  const question = `确定删除「${title}」？该操作会同时删除节点下的所有内容和进度数据。`;
  if (!(await confirm('删除节点', question, { yes: '删除', destructive: true }))) return;
  try {
    await deleteCourseNode.orThrow({ node_id });
  } catch (error) {
    return alertError('删除失败', error);
  }
  await onChanged();
}

const styles = StyleSheet.create({ apart: { marginTop: 6 } });
