import { StyleSheet, View } from 'react-native';
import { Button, Card, Icon, ThemedText } from '@/components/ui';
import type { Course } from '@/lib/api/courses';
import { openSource } from '@/lib/courses/open-source';
import type { Relation } from '@/lib/courses/relation';
import { usePalette } from '@/lib/theme/use-theme';
import { StartPage } from './StartPage';

type Props = { course: Course; relation: Relation; onChange: (changed: Partial<Course>) => void };

/** The document that a course was made from; nothing where there is none. */
export function SourceCard({ course, relation, onChange }: Props) {
  const { primary } = usePalette();
  const { source_type, source_file_url, source_file_name, source_pages_images } = course;
  const { hasAccess, isCreator } = relation;
  const canOpen = Boolean(source_file_url || source_pages_images?.length);
  // Whoever hasn't joined is only told its name.
  if (source_type === 'bili_video' || !(canOpen || (!hasAccess && source_file_name))) return null;
  const isPdf = source_type === 'pdf';
  return (
    <Card style={styles.card}>
      <View style={styles.document}>
        <Icon name={isPdf ? 'document-text' : 'document'} size={26} color={primary} />
        <View style={styles.words}>
          <ThemedText type="hint" style={styles.label}>
            来源文档
          </ThemedText>
          <ThemedText numberOfLines={hasAccess ? 1 : 2} style={styles.name}>
            {source_file_name || '未命名文档'}
          </ThemedText>
          {hasAccess ? null : (
            <ThemedText type="hint" style={styles.label}>
              加入学习后，可以对照课程打开来源文档
            </ThemedText>
          )}
        </View>
        {hasAccess ? (
          <Button small leads kind="soft" title="查看原文" onPress={() => openSource(course)} />
        ) : null}
      </View>
      {hasAccess && isPdf ? <StartPage course={course} canEdit={isCreator} onChange={onChange} /> : null}
    </Card>
  );
}

const styles = StyleSheet.create({
  card: { gap: 6, padding: 16 },
  document: { flexDirection: 'row', alignItems: 'center', gap: 12 },
  words: { flex: 1, gap: 3 },
  label: { fontSize: 12 },
  name: { fontSize: 15, fontWeight: '600' },
});
