import { StyleSheet, View } from 'react-native';
import { Button, CenterCard, TextField } from '@/components/ui';
import { type AssistantRef, clearAssistantRemark, saveAssistantRemark } from '@/lib/chat/own-look';
import { alert } from '@/lib/platform/dialog';
import { useBusy } from '@/lib/use-busy';

const LONGEST = 24;

type Props = {
  visible: boolean;
  onClose: () => void;
  assistant: AssistantRef;
  /** The nickname that it has, or nothing. */
  remark: string;
  typed: string;
  onType: (text: string) => void;
  onChanged: () => Promise<unknown>;
};

/** Gives an assistant a nickname, on this device. */
export const RemarkDialog = ({ visible, ...form }: Props) => (
  <CenterCard visible={visible} onClose={form.onClose} title="修改助手昵称" stays>
    <Form {...form} />
  </CenterCard>
);

function Form({ onClose, assistant, remark, typed, onType, onChanged }: Omit<Props, 'visible'>) {
  const saving = useBusy(
    async (text: string) => {
      if (text) await saveAssistantRemark(assistant, text);
      else await clearAssistantRemark(assistant);
      await onChanged();
      onClose();
      if (text) alert('设置成功', '助手昵称已更新');
      else alert('已恢复', '已恢复默认助手名称');
    },
    { failed: '设置失败', otherwise: '保存昵称失败' },
  );
  return (
    <>
      <TextField
        bare
        autoFocus
        label="助手昵称"
        placeholder={assistant.title}
        most={LONGEST}
        value={typed}
        onChangeText={onType}
        readOnly={saving.busy}
      />
      <Button title="保存" busy={saving.busy} onPress={() => saving.run(typed.trim())} />
      <View style={styles.buttons}>
        <Button
          small
          kind="soft"
          title="取消"
          disabled={saving.busy}
          onPress={onClose}
          style={styles.button}
        />
        <Button
          small
          kind="soft"
          title="清空昵称"
          disabled={saving.busy || !remark}
          onPress={() => saving.run('')}
          style={styles.button}
        />
      </View>
    </>
  );
}

const styles = StyleSheet.create({
  buttons: { flexDirection: 'row', gap: 10 },
  button: { flex: 1 },
});
