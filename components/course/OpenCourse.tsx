import { router, useNavigation } from 'expo-router';
import { useState } from 'react';
import { Animated } from 'react-native';
import { Button, Screen } from '@/components/ui';
import { type Course, courseApi } from '@/lib/api/courses';
import { continueTarget } from '@/lib/courses/continuing';
import { relationTo } from '@/lib/courses/relation';
import { useOutline } from '@/lib/courses/use-outline';
import { pickFirstBilibiliCompanionUrl } from '@/lib/courses/video';
import type { ChangeableLoad } from '@/lib/load';
import { goBack, openSignIn } from '@/lib/navigation';
import { usePerson } from '@/lib/person';
import { confirm } from '@/lib/platform/dialog';
import { useBusy } from '@/lib/use-busy';
import { ChapterOutline } from './ChapterOutline';
import { CopyNotice } from './CopyNotice';
import { CourseActions } from './CourseActions';
import { CourseHero } from './CourseHero';
import { CourseSettings } from './CourseSettings';
import { OutlineHead } from './OutlineHead';
import { SourceCard } from './SourceCard';
import { Timeline } from './Timeline';

type Props = { course: Course; load: ChangeableLoad<Course> };

export function OpenCourse({ course, load }: Props) {
  const person = usePerson();
  const relation = relationTo(course, person?.id);
  const { isCreator, isOwner, isCopy, hasAccess } = relation;
  const outline = useOutline(course);
  const nodes = outline.nodes ?? [];
  const video = pickFirstBilibiliCompanionUrl(nodes);
  const target = hasAccess ? continueTarget(nodes) : null;
  const [isEditing, edit] = useState(false);
  const [panel, openPanel] = useState<'settings' | 'copy' | null>(null);
  const [scrolled] = useState(() => new Animated.Value(0));
  const navigation = useNavigation();

  const { busy: joining, run: join } = useBusy(() => joinCourse(course, Boolean(person), navigation), {
    failed: '加入失败',
  });
  const { run: leave } = useBusy(
    async () => {
      openPanel(null);
      if ((await leaveCopy(course)) && navigation.isFocused()) goBack();
    },
    { failed: '退出失败' },
  );

  const change = (changed: Partial<Course>) => load.change((before) => ({ ...before, ...changed }));
  const page = {
    onScroll: Animated.event([{ nativeEvent: { contentOffset: { y: scrolled } } }], {
      useNativeDriver: true,
    }),
    head: (
      <>
        <CourseHero course={course} relation={relation} video={video} onLeave={leave} />
        <SourceCard course={course} relation={relation} onChange={change} />
        <OutlineHead course={course} isTimeline={outline.isTimeline} isPreview={!hasAccess} target={target} />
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
          hasVideo={Boolean(video)}
          isEditing={isEditing}
          onEdit={() => edit(!isEditing)}
          onPanel={openPanel}
        />
      }
      foot={hasAccess ? undefined : <Button title="加入学习" busy={joining} onPress={join} />}
    >
      {outline.isTimeline ? (
        <Timeline course={course} load={outline.updates} isPreview={!hasAccess} page={page} />
      ) : (
        <ChapterOutline
          course={course}
          load={outline.chapters}
          isPreview={!hasAccess}
          canEdit={isOwner}
          isEditing={isEditing && isCreator}
          onChanged={() => Promise.all([outline.reload(), load.reload()])}
          page={page}
        />
      )}
      {isCreator && panel === 'settings' ? (
        <CourseSettings course={course} onChange={change} onClose={() => openPanel(null)} />
      ) : null}
      {isCopy && panel === 'copy' ? <CopyNotice onLeave={leave} onClose={() => openPanel(null)} /> : null}
    </Screen>
  );
}

type Navigation = { isFocused: () => boolean };

/** Puts the learner's own copy in place of the page, unless they have gone on meanwhile. */
async function joinCourse({ id }: Course, isSignedIn: boolean, navigation: Navigation) {
  if (!isSignedIn) {
    if (await confirm('请先登录', '登录后可加入学习，进度会一直保留', { yes: '去登录' })) openSignIn();
    return;
  }
  const { course: copy } = await courseApi.forkCourse.orThrow({ course_id: id });
  if (navigation.isFocused()) router.replace({ pathname: '/course/[id]', params: { id: copy.id } });
}

async function leaveCopy({ id, title }: Course) {
  const loss = '你的学习副本与该课程下的进度将被移除，原作者的课程不受影响。';
  const isSure = await confirm('退出学习', `确定退出「${title}」？\n${loss}`, {
    yes: '退出',
    destructive: true,
  });
  if (isSure) await courseApi.deleteCourse.orThrow({ course_id: id });
  return isSure;
}
