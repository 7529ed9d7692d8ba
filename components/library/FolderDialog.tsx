import { StyleSheet, View } from 'react-native';
import { Button, CenterCard, TextField } from '@/components/ui';
import type { StudyFolder } from '@/lib/api/library';
import { studyApi } from '@/lib/api/study';
import { alert } from '@/lib/platform/dialog';
import { useBusy } from '@/lib/use-busy';
import { onlyOf, useForm } from '@/lib/use-unsaved';

type Fields = { title: string; description: string };
type Save = (folder_id: number, fields: Fields, changed: Partial<Fields>) => Promise<StudyFolder>;
type Mode = { heading: string; yes: string; failed: string; save: Save };

const MODES = {
  edit: {
    heading: '编辑文件夹',
    yes: '保存',
    failed: '保存失败',
    save: (folder_id, _, changed) => studyApi.updateFolder({ folder_id, ...changed }),
  },
  'create-child': {
    heading: '新建子文件夹',
    yes: '创建',
    failed: '创建失败',
    save: (parent_id, { title, description }) =>
      studyApi.createFolder({ parent_id, title, description: description || undefined }),
  },
} satisfies Record<string, Mode>;
export type FolderDialogMode = keyof typeof MODES;

type Props = {
  mode: FolderDialogMode;
  /** The one that is edited, or that gets another inside it. */
  folder: StudyFolder;
  /** Is given the folder as the server has it now. */
  onSaved: (folder: StudyFolder) => void;
  onClose: () => void;
};

/** Asks what a folder is called and what it is for. */
export function FolderDialog({ mode, folder, onSaved, onClose }: Props) {
  const { heading, yes, failed, save }: Mode = MODES[mode];
  const isNew = mode === 'create-child';
  const { form, changed, put, letGo } = useForm(`folder ${mode}`, {
    title: isNew ? '' : folder.title,
    description: isNew ? '' : (folder.description ?? ''),
  });
  const { title, description } = form;
  function close() {
    letGo();
    onClose();
  }
  const { busy, run: submit } = useBusy(
    async () => {
      if (!title.trim()) return alert('提示', '标题不能为空');
      const fields = { title: title.trim(), description: description.trim() };
      onSaved(await save(folder.id, fields, onlyOf(changed, fields)));
      close();
    },
    { failed },
  );

  return (
    <CenterCard visible title={heading} onClose={busy ? () => {} : close}>
      <TextField
        label="标题"
        placeholder="文件夹标题"
        most={60}
        value={title}
        onChangeText={(title) => put({ title })}
      />
      <TextField
        label="描述（可选）"
        placeholder="一句话描述这个文件夹的用途"
        most={200}
        multiline
        value={description}
        onChangeText={(description) => put({ description })}
      />
      <View style={styles.buttons}>
        <Button kind="soft" title="取消" disabled={busy} onPress={close} style={styles.button} />
        <Button title={yes} busy={busy} onPress={submit} style={styles.button} />
      </View>
    </CenterCard>
  );
}

const styles = StyleSheet.create({
  buttons: { marginTop: 4, flexDirection: 'row', gap: 12 },
  button: { flex: 1 },
});
