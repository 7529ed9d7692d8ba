/*
 * Shows a dialog with a title and a description, both to create a folder and to change one. What
 * is typed lives in useForm under a key for the folder in question, and submit sends it through
 * studyApi with the outer spaces cut off. On success the form is let go, the dialog closes, and
 * only then does the caller get the saved folder. A failed call skips these steps, so the dialog
 * stays open.
 */
import { StyleSheet, View } from 'react-native';
import { Button, CenterCard, TextField } from '@/components/ui';
import type { StudyFolder } from '@/lib/api/library';
import { studyApi } from '@/lib/api/study';
import { alert } from '@/lib/platform/dialog';
import { useBusy } from '@/lib/use-busy';
import { onlyOf, useForm } from '@/lib/use-unsaved';

type Props = {
  /** The one that is changed, in place of a new one. */
  folder?: StudyFolder;
  /** Where a new one goes; without it to the top. */
  parent_id?: number;
  /** Is given the folder as the server has it now. */
  onSaved: (folder: StudyFolder) => void;
  onClose: () => void;
};

/** Asks what a folder is called and what it is for. */
export function FolderDialog({ folder, parent_id, onSaved, onClose }: Props) {
  // The key sets the forms apart: folder 7 has its own, a new one within it uses "folder in 7",
  // and a new one at the top "folder in undefined".
  const { form, changed, put, letGo } = useForm(folder ? `folder ${folder.id}` : `folder in ${parent_id}`, {
    title: folder?.title ?? '',
    description: folder?.description ?? '',
  });
  const { title, description } = form;
  // Cancelling and saving both end here, so the form is let go either way.
  function close() {
    letGo();
    onClose();
  }
  const { busy, run: submit } = useBusy(
    async () => {
      // A title of spaces alone counts as empty; returning here sends nothing and leaves the
      // dialog open.
      if (!title.trim()) return alert('提示', '标题不能为空');
      const fields = { title: title.trim(), description: description.trim() };
      // A change passes through onlyOf with what was changed; a new folder sends its title and
      // turns an empty description into undefined.
      const saved = folder
        ? await studyApi.updateFolder({ folder_id: folder.id, ...onlyOf(changed, fields) })
        : await studyApi.createFolder({ parent_id, ...fields, description: fields.description || undefined });
      close();
      onSaved(saved);
    },
    { failed: folder ? '保存失败' : '创建失败' },
  );

  // While the call runs, closing the card does nothing and cancel is disabled, so the dialog can't
  // go away under a request.
  return (
    <CenterCard
      visible
      title={folder ? '编辑文件夹' : parent_id ? '新建子文件夹' : '新建文件夹'}
      onClose={busy ? () => {} : close}
    >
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
        <Button title={folder ? '保存' : '创建'} busy={busy} onPress={submit} style={styles.button} />
      </View>
    </CenterCard>
  );
}

const styles = StyleSheet.create({
  buttons: { marginTop: 4, flexDirection: 'row', gap: 12 },
  button: { flex: 1 },
});
