import { LinearGradient } from 'expo-linear-gradient';
import { StyleSheet, Text, View } from 'react-native';
import { Icon, type IconName, Tap } from '@/components/ui';
import type { Course } from '@/lib/api/courses';
import { overviewOf } from '@/lib/courses/overview';
import { progressOf } from '@/lib/courses/progress';
import type { Load } from '@/lib/load';
import { openPath, openTab } from '@/lib/navigation';

export const openDiscover = () => openTab({ pathname: '/(tabs)/explore', params: { tab: 'content' } });
export const openOwnCourses = () => openPath('/files', { kind: 'course' });

type Props = { load: Load<unknown>; courses: Course[] };

/** How far the learner is with these courses, and where to go on. */
export function Overview({ load: { data, error }, courses }: Props) {
  const isKnown = data !== undefined;
  const { total, learning, completed, next, isAllDone } = overviewOf(courses);
  return (
    <LinearGradient
      colors={['#5b7ef5', '#3d5ad4']}
      start={{ x: 0, y: 0 }}
      end={{ x: 1, y: 1 }}
      style={styles.card}
    >
      <View style={styles.head}>
        <View style={styles.badge}>
          <Icon name="school" size={14} color={WHITE} />
          <Text style={styles.badgeText}>我的学习总览</Text>
        </View>
        <Tap onPress={openOwnCourses} style={styles.manage}>
          <Text style={styles.manageText}>管理</Text>
          <Icon name="chevron-forward" size={14} color={WHITE} />
        </Tap>
      </View>
      <View style={styles.counts}>
        <Count value={isKnown ? total : '—'} caption="我的课程" />
        <Count value={isKnown ? learning : '—'} caption="学习中" />
        <Count value={isKnown ? completed : '—'} caption="已学完" />
      </View>
      {isKnown ? (
        <NextStep course={next} isAllDone={isAllDone} />
      ) : error ? null : (
        <View style={styles.step} />
      )}
    </LinearGradient>
  );
}

function NextStep({ course, isAllDone }: { course?: Course; isAllDone: boolean }) {
  if (!course)
    return (
      <Step
        caption="开始你的学习之旅"
        title="去发现页挑选感兴趣的课程"
        icon="compass"
        onPress={openDiscover}
      />
    );
  if (isAllDone)
    return <Step caption="当前课程均已学完" title="去发现更多好课" icon="trophy" onPress={openDiscover} />;
  return (
    <Step
      caption="继续学习"
      title={course.title}
      hint={`当前进度 ${progressOf(course).percent}%`}
      icon="play"
      onPress={() => openPath('/course/[id]', { id: course.id })}
    />
  );
}

const Count = ({ value, caption }: { value: number | string; caption: string }) => (
  <View style={styles.count}>
    <Text style={styles.number}>{value}</Text>
    <Text style={styles.caption}>{caption}</Text>
  </View>
);

type StepProps = { caption: string; title: string; hint?: string; icon: IconName; onPress: () => void };

const Step = ({ caption, title, hint, icon, onPress }: StepProps) => (
  <Tap label={[caption, title, hint].filter(Boolean).join('，')} onPress={onPress} style={styles.step}>
    <View style={styles.circle}>
      <Icon name={icon} size={18} color="#3d5ad4" />
    </View>
    <View style={styles.words}>
      <Text style={styles.caption}>{caption}</Text>
      <Text numberOfLines={1} style={styles.title}>
        {title}
      </Text>
      {hint ? <Text style={styles.caption}>{hint}</Text> : null}
    </View>
    <Icon name="chevron-forward" size={18} color={WHITE} />
  </Tap>
);

const WHITE = '#ffffff';
const VEIL = 'rgba(255, 255, 255, 0.16)';
const styles = StyleSheet.create({
  card: { gap: 16, margin: 16, borderRadius: 18, padding: 16 },
  head: { flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between' },
  badge: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 5,
    borderRadius: 12,
    paddingHorizontal: 10,
    paddingVertical: 4,
    backgroundColor: VEIL,
  },
  badgeText: { fontSize: 12, fontWeight: '600', color: WHITE },
  manage: { flexDirection: 'row', alignItems: 'center', gap: 2 },
  manageText: { fontSize: 13, color: WHITE },
  counts: { flexDirection: 'row' },
  count: { flex: 1, alignItems: 'center', gap: 2 },
  number: { fontSize: 24, fontWeight: '700', color: WHITE },
  caption: { fontSize: 12, lineHeight: 17, color: 'rgba(255, 255, 255, 0.9)' },
  step: {
    // As high empty, or with two lines, as with three: the page keeps its place when the courses come.
    minHeight: 84,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    borderRadius: 14,
    padding: 12,
    backgroundColor: VEIL,
  },
  circle: {
    width: 36,
    height: 36,
    borderRadius: 18,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: WHITE,
  },
  words: { flex: 1, gap: 2 },
  title: { fontSize: 16, lineHeight: 22, fontWeight: '600', color: WHITE },
});
