import { LinearGradient } from 'expo-linear-gradient';
import { StyleSheet, Text, View } from 'react-native';
import { Icon, type IconName, Tap } from '@/components/ui';
import type { Course } from '@/lib/api/courses';
import { overviewOf } from '@/lib/courses/overview';
import { progressOf } from '@/lib/courses/progress';
import { openPath, openTab } from '@/lib/navigation';

export const openDiscover = () => openTab({ pathname: '/(tabs)/explore', params: { tab: 'content' } });
export const openOwnCourses = () => openPath('/files', { kind: 'course' });

/** How far the learner is with these courses, and where to go on. */
export function Overview({ courses }: { courses: Course[] }) {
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
        <Count value={total} caption="我的课程" />
        <Count value={learning} caption="学习中" />
        <Count value={completed} caption="已学完" />
      </View>
      {next && !isAllDone ? (
        <Step
          caption="继续学习"
          title={next.title}
          hint={`当前进度 ${progressOf(next).percent}%`}
          icon="play"
          onPress={() => openPath('/course/[id]', { id: next.id })}
        />
      ) : next ? (
        <Step caption="当前课程均已学完" title="去发现更多好课" icon="trophy" onPress={openDiscover} />
      ) : (
        <Step
          caption="开始你的学习之旅"
          title="去发现页挑选感兴趣的课程"
          icon="compass"
          onPress={openDiscover}
        />
      )}
    </LinearGradient>
  );
}

const Count = ({ value, caption }: { value: number; caption: string }) => (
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
  caption: { fontSize: 12, color: 'rgba(255, 255, 255, 0.9)' },
  step: {
    // As high with two lines as with three: the page keeps its place when the courses come.
    minHeight: 78,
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
  title: { fontSize: 16, fontWeight: '600', color: WHITE },
});
