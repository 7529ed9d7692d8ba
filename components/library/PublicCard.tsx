/*
 * Shows a card with a title, an explanation and a toggle for making a folder public. All state and
 * saving sit in the usePublicSwitch hook; the card only shares out what it returns.
 */
import { StyleSheet, Text, View } from 'react-native';
import { Card } from '@/components/ui';
import type { StudyFolder } from '@/lib/api/library';
import { usePublicSwitch } from '@/lib/library/use-public-switch';
import { ACCENT } from './accent';
import { PublicToggle } from './PublicToggle';

type Props = { folder: StudyFolder | undefined; onChange: (folder: StudyFolder) => void };

/** Puts a folder on the discover plaza, or takes it away from there. */
export function PublicCard({ folder, onChange }: Props) {
  // The warning is drawn here under the text, and status is taken out because PublicToggle doesn't
  // accept it. What remains is exactly the toggle's props, apart from the colour.
  const { warning, status, ...toggle } = usePublicSwitch(folder, onChange);
  return (
    <Card style={styles.card}>
      <View style={styles.words}>
        <Text style={styles.title}>公开到学习广场</Text>
        <Text style={styles.text}>
          开启后可在发现页「资料」中被浏览；关闭后分享口令将失效。仅根目录文件夹会出现在广场列表中。
        </Text>
        {warning ? <Text style={styles.warning}>{warning}</Text> : null}
      </View>
      <PublicToggle {...toggle} color={ACCENT} />
    </Card>
  );
}

const styles = StyleSheet.create({
  card: { flexDirection: 'row', alignItems: 'center', gap: 12, padding: 14 },
  words: { flex: 1, gap: 4 },
  title: { fontSize: 15, fontWeight: '600', color: '#0f172a' },
  text: { fontSize: 12, lineHeight: 18, color: '#64748b' },
  warning: { fontSize: 12, color: '#b45309' },
});
