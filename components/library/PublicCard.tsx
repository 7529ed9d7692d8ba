import { useState } from 'react';
import { ActivityIndicator, StyleSheet, Text, View } from 'react-native';
import { Card } from '@/components/ui';
import { Toggle } from '@/components/ui/Toggle';
import type { StudyFolder } from '@/lib/api/library';
import { studyApi } from '@/lib/api/study';
import { alertError } from '@/lib/platform/dialog';
import { ACCENT } from './accent';

type Props = { folder: StudyFolder | undefined; onChange: (folder: StudyFolder) => void };

/** Puts a folder on the discover plaza, or takes it away from there. */
export function PublicCard({ folder, onChange }: Props) {
  const [saving, setSaving] = useState(false);
  const isOrdinary = !folder?.sub_type || folder.sub_type === 'normal';
  const change = async (is_public: boolean) => {
    if (!folder) return;
    setSaving(true);
    await studyApi
      .setFolderDiscoverVisibility({ folder_id: folder.id, is_public })
      .then(onChange, (error) => alertError('操作失败', error));
    setSaving(false);
  };
  return (
    <Card style={styles.card}>
      <View style={styles.words}>
        <Text style={styles.title}>公开到学习广场</Text>
        <Text style={styles.text}>
          开启后可在发现页「资料」中被浏览；关闭后分享口令将失效。仅根目录文件夹会出现在广场列表中。
        </Text>
        {isOrdinary ? null : <Text style={styles.warning}>该类型文件夹不支持在学习广场公开</Text>}
      </View>
      {saving ? (
        <ActivityIndicator size="small" color={ACCENT} />
      ) : (
        <Toggle
          label="公开到学习广场"
          value={folder?.is_public ?? false}
          disabled={!folder || !isOrdinary}
          color={ACCENT}
          onChange={change}
        />
      )}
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
