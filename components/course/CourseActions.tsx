import { StyleSheet, View } from 'react-native';
import { ReportButton } from '@/components/report/ReportButton';
import { IconButton, Spinner } from '@/components/ui';
import type { Course } from '@/lib/api/courses';
import type { Relation } from '@/lib/courses/relation';
import { shareWithMiniprogramQr, wantsItPublic } from '@/lib/share-poster/share';
import { usePalette } from '@/lib/theme/use-theme';
import { useBusy } from '@/lib/use-busy';

type Props = {
  course: Course;
  relation: Relation;
  /** Then it is reported beside the video's source. */
  hasVideo: boolean;
  isEditing: boolean;
  /** Where its outline can be changed. */
  onEdit?: () => void;
  onPanel: (panel: 'settings' | 'copy') => void;
};

/** What the bar of a course offers to whom. */
export function CourseActions({ course, relation, hasVideo, isEditing, onEdit, onPanel }: Props) {
  const { primary } = usePalette();
  const { isCreator, isCopy } = relation;
  const { busy, run: share } = useBusy(
    async () => {
      if (!isCreator || course.is_public !== false) return shareCourse(course);
      if (await wantsItPublic('课程')) onPanel('settings');
    },
    { failed: '分享失败' },
  );
  return (
    <>
      {busy ? (
        <Spinner style={styles.slot} />
      ) : (
        <IconButton icon="share-outline" label="分享课程" onPress={share} />
      )}
      {isCreator ? (
        <>
          {onEdit ? (
            <View>
              {isEditing ? <View style={[styles.picked, { backgroundColor: primary }]} /> : null}
              <IconButton
                icon={isEditing ? 'checkmark' : 'create-outline'}
                label={isEditing ? '退出编辑模式' : '进入编辑模式'}
                color={isEditing ? '#ffffff' : undefined}
                onPress={onEdit}
              />
            </View>
          ) : null}
          <IconButton icon="settings-outline" label="课程设置" onPress={() => onPanel('settings')} />
        </>
      ) : isCopy ? (
        <IconButton icon="information-circle-outline" label="Fork 副本说明" onPress={() => onPanel('copy')} />
      ) : (
        <View style={styles.slot}>
          {hasVideo ? null : <ReportButton targetType="course" targetId={course.id} label="举报此课程" />}
        </View>
      )}
    </>
  );
}

const shareCourse = ({ id, title, description, node_count, author_name }: Course) =>
  shareWithMiniprogramQr({
    kind: 'course',
    targetId: id,
    sourceTag: 'app-share-course',
    title: title || '课程',
    description: description || undefined,
    meta: node_count ? `${node_count} 课时` : undefined,
    authorName: author_name || undefined,
  });

const styles = StyleSheet.create({
  slot: { width: 44, height: 44, alignItems: 'center', justifyContent: 'center' },
  picked: { position: 'absolute', top: 5, left: 5, width: 34, height: 34, borderRadius: 17 },
});
