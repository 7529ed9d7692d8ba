import { useState } from 'react';
import { StyleSheet, TextInput, View } from 'react-native';
import { IconButton, Spinner, ThemedText } from '@/components/ui';
import { type Course, courseApi, getCourseNode } from '@/lib/api/courses';
import { forgetLoaded } from '@/lib/load';
import { alert } from '@/lib/platform/dialog';
import { usePalette } from '@/lib/theme/use-theme';
import { useBusy } from '@/lib/use-busy';

const HELP =
  '当书本印刷页码与 PDF 文件页码不一致时使用「偏移」对齐：书本第 N 页对应 PDF 第「N + 偏移」页。「正文从第 x 页开始」中的 x 指书本第 1 页正文在 PDF 中的页码（即 1 + 偏移）。';

type Props = { course: Course; canEdit: boolean; onChange: (changed: Partial<Course>) => void };

/** On which page of the PDF the first page of the book stands. */
export function StartPage({ course, canEdit, onChange }: Props) {
  const { mutedIcon } = usePalette();
  const start = 1 + (course.source_page_offset ?? 0);
  return (
    <View style={styles.row}>
      {canEdit ? (
        <StartPageField key={start} course={course} start={start} onChange={onChange} />
      ) : (
        <ThemedText type="hint">正文从第 {start} 页开始</ThemedText>
      )}
      <IconButton
        icon="help-circle-outline"
        label="页码说明"
        size={17}
        color={mutedIcon}
        onPress={() => alert('页码说明', HELP)}
      />
    </View>
  );
}

type FieldProps = Omit<Props, 'canEdit'> & { start: number };

function StartPageField({ course, start, onChange }: FieldProps) {
  const { text, border, pageBackground } = usePalette();
  const [typed, setTyped] = useState(String(start));
  const { busy: saving, run: save } = useBusy(
    async (page: number) => {
      setTyped(String(page));
      const source_page_offset = page - 1;
      if (page === start) return;
      const saved = courseApi.updateCourse({ course_id: course.id, source_page_offset });
      const changed = await saved.catch((error) => {
        setTyped(String(start));
        throw error;
      });
      // Each lesson tells its pages as the book counts them.
      forgetLoaded(getCourseNode);
      onChange({ source_page_offset: changed.source_page_offset ?? source_page_offset });
    },
    { failed: '保存失败' },
  );
  const page = Number.parseInt(typed, 10) || start;
  const step = (label: string, icon: 'remove' | 'add', by: number) => (
    <IconButton
      icon={icon}
      label={label}
      size={18}
      busy={saving}
      onPress={() => save(Math.max(1, page + by))}
    />
  );
  return (
    <>
      <ThemedText type="hint">正文从第</ThemedText>
      {step('上一页', 'remove', -1)}
      <TextInput
        aria-label="正文起始页"
        value={typed}
        onChangeText={(entered) => setTyped(entered.replace(/\D/g, '').slice(0, 4))}
        onBlur={() => save(page)}
        editable={!saving}
        inputMode="numeric"
        returnKeyType="done"
        maxLength={4}
        selectTextOnFocus
        style={[styles.field, { color: text, borderColor: border, backgroundColor: pageBackground }]}
      />
      {step('下一页', 'add', 1)}
      <ThemedText type="hint">页开始</ThemedText>
      {saving ? <Spinner /> : null}
    </>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', flexWrap: 'wrap', marginBottom: -10 },
  field: {
    width: 48,
    height: 44,
    borderWidth: 1,
    borderRadius: 8,
    padding: 0,
    textAlign: 'center',
    fontSize: 14,
  },
});
