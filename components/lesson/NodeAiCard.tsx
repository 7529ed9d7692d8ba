/*
 * Folds the AI actions for a lesson into a card, with the panel of running tasks standing below it
 * whether the card is open or not. Opening the card mounts `Actions`, which loads the course and,
 * for a video lesson, the video's status. From these it works out the material, and
 * `ActionButtons` asks `isReady` before `begin` starts a task on that material. The listener for
 * completed tasks sits in the outer component, so folding the card doesn't stop it.
 */
import { useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { ActionButtons } from '@/components/generation/ActionButtons';
import { RunningTasksPanel } from '@/components/generation/RunningTasksPanel';
import { Card, Icon, Spinner, Tap, ThemedText } from '@/components/ui';
import { type CourseNode, courseApi } from '@/lib/api/courses';
import { bilibiliApi } from '@/lib/api/media';
import { materialOf, NODE_AI_ACTIONS, startFromLesson, whyNotYet } from '@/lib/generation/from-lesson';
import { useTaskCompleted } from '@/lib/generation/use-task-completed';
import { isAwaited, useLoad } from '@/lib/load';
import { openPath } from '@/lib/navigation';
import { useIsGuest } from '@/lib/person';
import { alert } from '@/lib/platform/dialog';
import { signedInToCreate } from '@/lib/sign-in/signed-in-first';
import { usePalette } from '@/lib/theme/use-theme';

const COURSE_NODE_AI_HELP_SLUG = 'course-node-ai-generate';

type Props = {
  node: CourseNode;
  /** Something has been made, perhaps for this lesson. */
  onMade: () => void;
};

/** Has something to learn made of a lesson, and shows what is on its way. */
export function NodeAiCard({ node, onMade }: Props) {
  // `accentText` colours the help link, which is a `Tap` of its own beside the switch, so pressing
  // it leaves the card as it was.
  const { primary, accentText, mutedIcon } = usePalette();
  const [isOpen, setOpen] = useState(false);
  // The callback takes no account of which task has ended, so `onMade` has to be harmless when
  // nothing changed for this lesson.
  useTaskCompleted(onMade);
  return (
    <View style={styles.section}>
      <Card style={styles.card}>
        <View style={styles.head}>
          <Tap
            label={isOpen ? '收起 AI 生成助手' : '展开 AI 生成助手'}
            aria-expanded={isOpen}
            onPress={() => setOpen(!isOpen)}
            style={styles.switch}
          >
            <Icon name="sparkles" size={18} color={primary} />
            <ThemedText type="heading" style={styles.title}>
              AI 生成助手
            </ThemedText>
            <Icon name={isOpen ? 'chevron-up' : 'chevron-down'} size={18} color={mutedIcon} />
          </Tap>
          <Tap
            label="使用帮助"
            onPress={() => openPath('/my/help/doc-detail', { slug: COURSE_NODE_AI_HELP_SLUG })}
            style={styles.help}
          >
            <Icon name="help-circle-outline" size={15} color={accentText} />
            <Text style={[styles.helpText, { color: accentText }]}>使用帮助</Text>
          </Tap>
        </View>
        {isOpen ? <Actions node={node} /> : null}
      </Card>
      <RunningTasksPanel />
    </View>
  );
}

/**
 * Mounted only while the card is open, so its two loads don't start for a card that stays folded.
 */
function Actions({ node }: { node: CourseNode }) {
  const isGuest = useIsGuest();
  // A lesson without a `course_id` passes a falsy value here instead of parameters.
  const course = useLoad(courseApi.getCourse, node.course_id && { course_id: node.course_id });
  const isVideo = node.source_type === 'bili_video';
  const video = useLoad(bilibiliApi.getNodeStatus, isVideo && { node_id: node.id });
  // The `course_id` test keeps a lesson outside any course from waiting for a course. The video
  // status isn't waited for: the buttons appear at once, and `whyNotYet` has to cope with a status
  // that hasn't come.
  const isWaiting = node.course_id && isAwaited(course);
  if (isWaiting) return <Spinner style={styles.body} />;

  const material = materialOf(node, course.data);
  // Tells whether an action may start, and shows the reason itself when it may not. A refusal
  // comes before the sign-in prompt, so a guest isn't sent to sign in for a lesson that couldn't
  // be used anyway. A signed-in person with usable material gets true and sees nothing.
  function isReady() {
    // `refusal` is a list of arguments for `alert`, or falsy when nothing stands in the way.
    const refusal = whyNotYet(material, video.data);
    if (refusal) alert(...refusal);
    else if (isGuest) signedInToCreate();
    return !refusal && !isGuest;
  }
  return (
    <View style={styles.body}>
      {material.hint ? (
        <ThemedText type="hint" numberOfLines={2}>
          {material.hint}
        </ThemedText>
      ) : null}
      <ActionButtons
        rows={NODE_AI_ACTIONS}
        source={material.source}
        isReady={isReady}
        begin={(action, options) => startFromLesson(node, material, action, options)}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  section: { gap: 12 },
  card: { paddingHorizontal: 14 },
  head: { justifyContent: 'center' },
  switch: { minHeight: 52, flexDirection: 'row', alignItems: 'center', gap: 8 },
  title: { flex: 1 },
  // Beside the chevron, and yet no part of what it opens.
  help: { position: 'absolute', right: 28, flexDirection: 'row', alignItems: 'center', gap: 3 },
  helpText: { fontSize: 13 },
  body: { gap: 12, paddingBottom: 14 },
});
