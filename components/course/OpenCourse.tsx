import { useNavigation } from 'expo-router';
import { useState } from 'react';
import { Animated } from 'react-native';
import { Screen } from '@/components/ui';
import type { Course } from '@/lib/api/courses';
import { continueTarget } from '@/lib/courses/continuing';
import { joinCourse, leaving, removeCourse } from '@/lib/courses/membership';
import { openLesson } from '@/lib/courses/open-lesson';
import { relationTo } from '@/lib/courses/relation';
import { isGuideCourse } from '@/lib/courses/types';
import { useAutoContinue } from '@/lib/courses/use-auto-continue';
import { useFirstLessonTip } from '@/lib/courses/use-first-lesson-tip';
import { useOutline } from '@/lib/courses/use-outline';
import { pickFirstBilibiliCompanionUrl } from '@/lib/courses/video';
import type { ChangeableLoad } from '@/lib/load';
import { goBack } from '@/lib/navigation';
import { usePerson } from '@/lib/person';
import { useBusy } from '@/lib/use-busy';
import { useRemoving } from '@/lib/use-removing';
import { CopyNotice } from './CopyNotice';
import { CourseActions } from './CourseActions';
import { CourseHero } from './CourseHero';
import { CourseSettings } from './CourseSettings';
import { DetailBottomBar } from './DetailBottomBar';
import { FirstLessonTip } from './FirstLessonTip';
import { LearningPath } from './LearningPath';
import { LearningPathTimeline } from './LearningPathTimeline';
import { OutlineHead } from './OutlineHead';
import { SourceCard } from './SourceCard';

type Props = { course: Course; load: ChangeableLoad<Course> };

export function OpenCourse({ course, load }: Props) {
  const person = usePerson();
  const relation = relationTo(course, person?.id);
  const { isCreator, isOwner, isCopy, hasAccess } = relation;
  const outline = useOutline(course);
  const { nodes } = outline;
  const video = nodes && pickFirstBilibiliCompanionUrl(nodes);
  // What the outline is going to tell keeps its place until then.
  const hasVideo = nodes ? Boolean(video) : course.source_type === 'bili_video';
  const target = hasAccess && nodes ? continueTarget(nodes, course.last_studied_node?.id) : null;
  const goOn = target && (() => openLesson(course, target));
  useAutoContinue(goOn);
  const isGuide = isGuideCourse(course);
  const tip = useFirstLessonTip(isGuide && target !== null);
  const [isEditing, edit] = useState(false);
  const [panel, openPanel] = useState<'settings' | 'copy' | null>(null);
  const [scrolled] = useState(() => new Animated.Value(0));
  const navigation = useNavigation();

  const { busy: joining, run: join } = useBusy(() => joinCourse(course, navigation), { failed: '加入失败' });
  const removal = { ...leaving(course), remove: () => removeCourse(course), failed: '退出失败' };
  const { busy: isLeaving, run: leave } = useRemoving(removal, () => {
    if (navigation.isFocused()) goBack();
  });
  function askToLeave() {
    openPanel(null);
    leave();
  }

  const change = (changed: Partial<Course>) => load.change((before) => ({ ...before, ...changed }));
  const page = {
    onScroll: Animated.event([{ nativeEvent: { contentOffset: { y: scrolled } } }], {
      useNativeDriver: true,
    }),
    head: (
      <>
        <CourseHero
          course={course}
          relation={relation}
          hasVideo={hasVideo}
          video={video}
          isLeaving={isLeaving}
          onLeave={askToLeave}
        />
        <SourceCard course={course} relation={relation} onChange={change} />
        <OutlineHead
          course={course}
          isTimeline={outline.isTimeline}
          isPreview={!hasAccess}
          isWaiting={!nodes}
          target={target}
        />
      </>
    ),
  };
  return (
    <Screen
      title={course.title}
      titleOpacity={scrolled.interpolate({
        inputRange: [60, 140],
        outputRange: [0, 1],
        extrapolate: 'clamp',
      })}
      right={
        <CourseActions
          course={course}
          relation={relation}
          hasVideo={hasVideo}
          isEditing={isEditing}
          onEdit={outline.isTimeline ? undefined : () => edit(!isEditing)}
          onPanel={openPanel}
        />
      }
      foot={hasAccess ? undefined : <DetailBottomBar variant="join" loading={joining} onPress={join} />}
    >
      {outline.isTimeline ? (
        <LearningPathTimeline course={course} load={outline.updates} isPreview={!hasAccess} page={page} />
      ) : (
        <LearningPath
          course={course}
          load={outline.chapters}
          isPreview={!hasAccess}
          canEdit={isOwner}
          isEditing={isEditing && isCreator}
          onChanged={() => Promise.all([outline.reload(), load.reload()])}
          page={page}
          marked={target && { id: target.id, ...tip.anchor }}
        />
      )}
      {goOn ? <FirstLessonTip tip={tip} onStart={goOn} /> : null}
      {isCreator && panel === 'settings' ? (
        <CourseSettings course={course} onChange={change} onClose={() => openPanel(null)} />
      ) : null}
      {isCopy && panel === 'copy' ? (
        <CopyNotice onLeave={askToLeave} onClose={() => openPanel(null)} />
      ) : null}
    </Screen>
  );
}
