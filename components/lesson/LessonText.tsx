import { ScrollView, StyleSheet } from 'react-native';
import { BottomSheet, Button, TextField } from '@/components/ui';
import { writeCourseNode } from '@/lib/api/courses';
import type { ContentItem } from '@/lib/api/library';
import { useChangedElsewhere } from '@/lib/library/use-changed-elsewhere';
import { useBusy } from '@/lib/use-busy';
import { useForm, useUnsaved } from '@/lib/use-unsaved';

type Props = {
  lessonId: number;
  /** What it gives to read so far. */
  reading?: ContentItem;
  onSaved: () => Promise<unknown>;
};

/** Lets a lesson's author write what there is to read in it. */
export function LessonText(props: Props) {
  const { changed: isOpen, keep: open } = useUnsaved<true>(`writing ${props.lessonId}`);
  return (
    <>
      <Button
        kind="soft"
        icon="create-outline"
        title={props.reading ? '编辑正文' : '写正文'}
        onPress={() => open(true)}
      />
      {isOpen ? <Writing {...props} onClose={() => open(null)} /> : null}
    </>
  );
}

function Writing({ lessonId, reading, onSaved, onClose }: Props & { onClose: () => void }) {
  const { form, put, isChanged, letGo } = useForm(`text of ${lessonId}`, {
    text: reading?.text_content ?? '',
  });
  const elsewhere = useChangedElsewhere(reading, isChanged);
  const { busy, run: save } = useBusy(
    async () => {
      if (reading && !(await elsewhere.mayReplace(reading.id))) return;
      await writeCourseNode({ node_id: lessonId, text: form.text });
      letGo();
      onClose();
      await onSaved();
    },
    { failed: '保存失败' },
  );
  return (
    <BottomSheet
      visible
      title="正文"
      onClose={busy ? () => {} : onClose}
      foot={<Button title="保存" busy={busy} disabled={!form.text.trim()} onPress={save} />}
    >
      <ScrollView keyboardShouldPersistTaps="handled" contentContainerStyle={styles.form}>
        <TextField
          bare
          multiline
          label="正文"
          placeholder="写下或粘贴这一节要学的内容。满 50 字后，AI 就能用它出题、做卡片。"
          most={100_000}
          value={form.text}
          onChangeText={(text) => put({ text })}
          style={styles.text}
        />
      </ScrollView>
    </BottomSheet>
  );
}

const styles = StyleSheet.create({
  form: { paddingHorizontal: 20, paddingVertical: 8 },
  text: { height: 360 },
});
