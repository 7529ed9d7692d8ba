import { useState } from 'react';
import { FlatList, StyleSheet } from 'react-native';
import { BottomSheet, Button, ListRow } from '@/components/ui';
import { type CourseNode, updateCourseNode } from '@/lib/api/courses';
import { moveTargets } from '@/lib/courses/outline';
import { useBusy } from '@/lib/use-busy';

type Props = {
  node: CourseNode;
  nodes: CourseNode[];
  onSaved: () => Promise<unknown>;
  onClose: () => void;
};

/** Asks where a part of the outline goes, with all that is in it. */
export function NodeMove({ node, nodes, onSaved, onClose }: Props) {
  const [target, setTarget] = useState<number | null>(null);
  const { busy, run: move } = useBusy(
    async (parent_id: number) => {
      setTarget(parent_id);
      await updateCourseNode({ node_id: node.id, parent_id });
      await onSaved();
    },
    { failed: '移动失败' },
  );
  return (
    <BottomSheet
      visible
      title={`移动「${node.title}」到`}
      onClose={busy ? () => {} : onClose}
      foot={<Button kind="soft" title="取消" disabled={busy} onPress={onClose} />}
    >
      <FlatList
        data={moveTargets(node, nodes)}
        keyExtractor={({ id }) => String(id)}
        style={styles.list}
        renderItem={({ item: { id, title }, index }) => (
          <ListRow
            icon={id ? 'folder-outline' : 'home-outline'}
            title={title}
            disabled={busy}
            busy={busy && id === target}
            divided={index > 0}
            onPress={() => move(id)}
          />
        )}
      />
    </BottomSheet>
  );
}

const styles = StyleSheet.create({ list: { flexGrow: 0, maxHeight: 420 } });
