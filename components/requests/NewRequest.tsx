import { useNavigation } from 'expo-router';
import { StyleSheet } from 'react-native';
import { BottomSheet, Button, ChipRow, Fields, TextField, ThemedText } from '@/components/ui';
import { createPlatformRequest, getPlatformRequests } from '@/lib/api/requests';
import { reloadShown } from '@/lib/load';
import { alert } from '@/lib/platform/dialog';
import { signedInFirst } from '@/lib/sign-in/signed-in-first';
import { useBusy } from '@/lib/use-busy';
import { useForm } from '@/lib/use-unsaved';

type Props = {
  /** What the wish can be sorted under; `first` is chosen until the learner takes another. */
  categories: { value: string; label: string }[];
  first: string;
  visible: boolean;
  onClose: () => void;
};

/** What was typed outlives the sheet, and a reload, until it has been sent. */
export function NewRequest({ categories, first, visible, onClose }: Props) {
  const { form, put, letGo } = useForm('request', { title: '', description: '', category: first });
  const { title, description, category } = form;
  const navigation = useNavigation();
  const sending = useBusy(
    async () => {
      if (!title.trim()) return alert('提示', '请填写需求标题');
      if (!(await signedInFirst('需要登录', '登录后即可提交需求。'))) return onClose();
      const id = await createPlatformRequest.orThrow({
        title: title.trim(),
        description: description.trim(),
        category,
      });
      if (!id) return alert('提交失败', '请稍后重试');
      letGo();
      reloadShown(getPlatformRequests.orThrow);
      if (!navigation.isFocused()) return;
      onClose();
      alert('提交成功', '感谢你的建议！我们会认真考虑每一条需求。');
    },
    { failed: '提交失败', otherwise: '请稍后重试' },
  );
  return (
    <BottomSheet
      visible={visible}
      title="提交新需求"
      onClose={onClose}
      foot={<Button title="提交需求" busy={sending.busy} onPress={sending.run} />}
    >
      <Fields busy={sending.busy} style={styles.form}>
        <TextField
          label="需求标题 *"
          placeholder="用一句话描述你的需求"
          most={80}
          value={title}
          onChangeText={(title) => put({ title })}
        />
        <TextField
          multiline
          label="详细描述（可选）"
          placeholder="补充背景、使用场景或期望效果…"
          most={500}
          value={description}
          onChangeText={(description) => put({ description })}
        />
        <ThemedText type="label">分类</ThemedText>
        <ChipRow
          filled
          inset={20}
          options={categories}
          value={category}
          onChange={(category) => put({ category })}
        />
      </Fields>
    </BottomSheet>
  );
}

const styles = StyleSheet.create({
  form: { gap: 12, paddingHorizontal: 20 },
});
