import { StyleSheet, Text, View } from 'react-native';
import { DropPanel, PanelRow } from '@/components/study/DropPanel';
import { Toggle } from '@/components/ui';
import { usePracticeLook } from '@/lib/practice/look';
import type { QuestionPractice } from '@/lib/practice/use-question-practice';

type Props = {
  visible: boolean;
  onClose: () => void;
  top: number;
  practice: QuestionPractice;
};

/** How questions are read aloud. */
export function PracticeListenSpeechSheet({ practice, ...panel }: Props) {
  const { textColor, iconColor } = usePracticeLook();
  return (
    <DropPanel title="听题朗读设置" {...panel}>
      <View style={styles.head}>
        <Text role="heading" style={[styles.title, { color: textColor }]}>
          听题朗读设置
        </Text>
        <Text style={[styles.hint, { color: iconColor }]}>与右上角「做题设置」独立，仅调整听题朗读行为</Text>
      </View>
      <PanelRow label="听题只读正确项" hint="开启：先读题干，再读本题应选项；关闭：朗读题干与全部选项">
        <Toggle
          label="听题只读正确项"
          value={practice.listenReadCorrectOnly}
          onChange={practice.setListenReadCorrectOnly}
        />
      </PanelRow>
    </DropPanel>
  );
}

const styles = StyleSheet.create({
  head: { gap: 4, paddingVertical: 12 },
  title: { fontSize: 17, fontWeight: '700' },
  hint: { fontSize: 12 },
});
