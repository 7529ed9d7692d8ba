import { ScrollView, StyleSheet, View } from 'react-native';
import { BottomSheet, Button, ChipRow, TextField, ThemedText } from '@/components/ui';
import { type CourseNode, createCourseNode, updateCourseNode } from '@/lib/api/courses';
import { NODE_CHOICES } from '@/lib/courses/node-types';
import { alert } from '@/lib/platform/dialog';
import { useBusy } from '@/lib/use-busy';
import { onlyOf, useForm } from '@/lib/use-unsaved';

type Props = {
  courseId: number;
  /** The one that is changed, in place of a new one. */
  node?: CourseNode;
  /** Where a new one goes; without it to the top. */
  parent_id?: number;
  node_type: string;
  onSaved: () => Promise<unknown>;
  onClose: () => void;
};

/** Asks what a part of the outline is called, and what it is. */
export function NodeForm({ courseId, node, parent_id, onSaved, onClose, ...first }: Props) {
  const { form, changed, put, letGo } = useForm(
    node ? `node ${node.id}` : `${first.node_type} in ${parent_id}`,
    {
      title: node?.title ?? '',
      description: node?.description ?? '',
      node_type: first.node_type,
    },
  );
  const { title, description, node_type } = form;
  function close() {
    letGo();
    onClose();
  }
  const { busy, run: save } = useBusy(async () => {
    const fields = { title: title.trim(), description: description.trim(), node_type };
    if (!fields.title) return alert('提示', '请输入节点标题');
    if (node) await updateCourseNode({ node_id: node.id, ...onlyOf(changed, fields) });
    else
      await createCourseNode({
        course_id: courseId,
        parent_id,
        ...fields,
        description: fields.description || undefined,
      });
    letGo();
    await onSaved();
  });
  return (
    <BottomSheet
      visible
      title={node ? '编辑节点' : '新增节点'}
      onClose={busy ? () => {} : close}
      foot={
        <View style={styles.buttons}>
          <Button kind="soft" title="取消" disabled={busy} onPress={close} style={styles.button} />
          <Button title={busy ? '保存中...' : '保存'} busy={busy} onPress={save} style={styles.button} />
        </View>
      }
    >
      <ScrollView keyboardShouldPersistTaps="handled" contentContainerStyle={styles.form}>
        <TextField
          label="标题"
          placeholder="节点标题"
          most={100}
          value={title}
          onChangeText={(title) => put({ title })}
        />
        <TextField
          label="描述（可选）"
          placeholder="简要描述"
          most={500}
          multiline
          value={description}
          onChangeText={(description) => put({ description })}
        />
        <View style={styles.types}>
          <ThemedText type="label">类型</ThemedText>
          <ChipRow
            wrap
            options={NODE_CHOICES}
            value={node_type}
            onChange={(node_type) => put({ node_type })}
          />
        </View>
      </ScrollView>
    </BottomSheet>
  );
}

const styles = StyleSheet.create({
  form: { gap: 14, paddingHorizontal: 20, paddingVertical: 8 },
  types: { gap: 8 },
  buttons: { flexDirection: 'row', gap: 12 },
  button: { flex: 1 },
});
