import { useState } from 'react';
import { StyleSheet } from 'react-native';
import { Card, Icon, MenuSheet, Tap, ThemedText } from '@/components/ui';
import { UPLOAD_TABS, type UploadTab } from '@/lib/ai-create/upload-tabs';
import { openPath } from '@/lib/navigation';
import { usePalette } from '@/lib/theme/use-theme';
import { useCloseOnBlur } from '@/lib/use-close-on-blur';

/** Takes a file, from wherever the learner has it, to make something of it. */
function UploadCard({ tab }: { tab: UploadTab }) {
  const { primary } = usePalette();
  const { call, selectMode, ofLibrary } = UPLOAD_TABS[tab];
  const [isChoosing, setChoosing] = useState(false);
  useCloseOnBlur(() => setChoosing(false));
  return (
    <Card>
      <Tap onPress={() => setChoosing(true)} style={styles.card}>
        <Icon name="cloud-upload-outline" size={32} color={primary} />
        <ThemedText style={styles.call}>点击{call}</ThemedText>
        <ThemedText type="hint">可从我的文件选择，也可从手机上传文件或图片</ThemedText>
      </Tap>
      <MenuSheet
        visible={isChoosing}
        onClose={() => setChoosing(false)}
        title={call}
        rows={[
          {
            icon: 'folder-open-outline',
            title: '从我的文件中选择',
            hint: ofLibrary,
            onPress: () => openPath('/files', { tab: 'all', selectMode }),
          },
          {
            icon: 'cloud-outline',
            title: '从百度网盘导入',
            hint: '授权后浏览网盘文件，一键导入到翎学并触发生成',
            onPress: () => openPath('/baidu-netdisk', { target_tab: tab }),
          },
        ]}
      />
    </Card>
  );
}

export const CourseCard = () => <UploadCard tab="course" />;
export const FlashcardCard = () => <UploadCard tab="flashcard" />;
export const QuizCard = () => <UploadCard tab="upload" />;

const styles = StyleSheet.create({
  card: { alignItems: 'center', gap: 8, padding: 24 },
  call: { fontSize: 16, fontWeight: '600', textAlign: 'center' },
});
