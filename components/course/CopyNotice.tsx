import { StyleSheet, View } from 'react-native';
import { Button, CenterCard, Icon, ThemedText } from '@/components/ui';
import { usePalette } from '@/lib/theme/use-theme';

type Props = { onLeave: () => void; onClose: () => void };

/** Tells what a copy of somebody else's course is. */
export function CopyNotice({ onLeave, onClose }: Props) {
  const { primary } = usePalette();
  return (
    <CenterCard visible label="Fork 学习副本" onClose={onClose}>
      <View style={styles.head}>
        <Icon name="git-branch-outline" size={28} color={primary} />
        <ThemedText type="heading">Fork 学习副本</ThemedText>
      </View>
      <ThemedText style={styles.text}>
        这是你加入课程时得到的个人副本，和作者自己的课程分开保存，学习进度只属于你。
      </ThemedText>
      <ThemedText type="hint">
        副本没有发布和公开设置，也不能修改 PDF 的正文起始页；按章节学习和练习即可。
      </ThemedText>
      <View style={styles.buttons}>
        <Button kind="danger" icon="exit-outline" title="退出学习" onPress={onLeave} style={styles.button} />
        <Button title="知道了" onPress={onClose} style={styles.button} />
      </View>
    </CenterCard>
  );
}

const styles = StyleSheet.create({
  head: { alignItems: 'center', gap: 8 },
  text: { fontSize: 15, lineHeight: 23 },
  buttons: { marginTop: 4, flexDirection: 'row', gap: 12 },
  button: { flex: 1, paddingHorizontal: 8 },
});
