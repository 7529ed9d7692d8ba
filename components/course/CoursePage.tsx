import { Redirect } from 'expo-router';
import { StyleSheet, View } from 'react-native';
import { CardSkeleton, Loaded, Missing, Screen } from '@/components/ui';
import { courseApi } from '@/lib/api/courses';
import { ApiError } from '@/lib/api/error';
import { useLoad } from '@/lib/load';
import { OpenCourse } from './OpenCourse';

/** A course for whoever comes to it: its maker, somebody who follows it, or a visitor. */
export function CoursePage({ id }: { id: number }) {
  const load = useLoad(courseApi.getCourse, { course_id: id });
  const { data: course, error } = load;
  // Only in their own copy does the learner's progress count.
  const copy = course?.viewer_fork_course_id;
  if (copy) return <Redirect href={{ pathname: '/course/[id]', params: { id: copy } }} />;
  if (course) return <OpenCourse course={course} load={load} />;
  const isMissing = error instanceof ApiError && error.status === 404;
  return (
    <Screen title={error ? '课程详情' : ''}>
      {isMissing ? (
        <Missing icon="school-outline" title="课程不存在" />
      ) : (
        <Loaded load={load} waiting={<Waiting />}>
          {() => null}
        </Loaded>
      )}
    </Screen>
  );
}

const Waiting = () => (
  <View aria-label="加载中" style={styles.waiting}>
    {[220, 240].map((height) => (
      <CardSkeleton key={height} height={height} borderRadius={24} />
    ))}
  </View>
);

const styles = StyleSheet.create({ waiting: { gap: 12, padding: 12 } });
