import { useState } from 'react';
import { ScrollView, StyleSheet, Text, View } from 'react-native';
import { BottomSheet, Button, Pill, Tap, ThemedText } from '@/components/ui';
import type { BiliNodeStatus } from '@/lib/api/media';
import { badgesOf, isTranscribing, pillOf, stepsOf } from '@/lib/courses/transcription';
import { useTranscription } from '@/lib/courses/use-transcription';
import { useColorScheme, usePalette } from '@/lib/theme/use-theme';
import { useCloseOnBlur } from '@/lib/use-close-on-blur';

type Props = {
  courseId: number;
  nodeId: number;
  /** The words of the video have come, and are the lesson's text now. */
  onTranscribed: () => void;
};

/** Has the words of a lesson's video written down. Draws nothing for lessons that come from elsewhere. */
export function BiliTranscribePanel({ courseId, nodeId, onTranscribed }: Props) {
  const { status, node, course } = useTranscription(courseId, nodeId, onTranscribed);
  const [isOpen, setOpen] = useState(false);
  useCloseOnBlur(() => setOpen(false));
  const isNight = useColorScheme() === 'dark';
  if (status?.source_type !== 'bili_video') return null;
  const { label, edge, ...look } = pillOf(status);
  const borderColor = isNight ? `${look.color}99` : edge;
  return (
    <>
      <Tap label="音频转写" onPress={() => setOpen(true)} style={styles.pill}>
        <Pill
          icon="mic-outline"
          label={`音频转写 · ${label}`}
          leads
          busy={label === '生成中…'}
          style={{ borderWidth: 1, borderColor }}
          {...look}
        />
      </Tap>
      <BottomSheet stays visible={isOpen} icon="mic-outline" title="音频转写" onClose={() => setOpen(false)}>
        <Steps status={status} node={node} course={course} />
      </BottomSheet>
    </>
  );
}

type StepsProps = Pick<ReturnType<typeof useTranscription>, 'node' | 'course'> & { status: BiliNodeStatus };

function Steps({ status, node, course }: StepsProps) {
  const { danger } = usePalette();
  const { next, canGoOn, canRedo, hasFailed, hint } = stepsOf(status);
  const isWriting = isTranscribing(status);
  return (
    <ScrollView contentContainerStyle={styles.steps}>
      <View style={styles.badges}>
        {badgesOf(status).map((badge) => (
          <Pill key={badge.label} {...badge} />
        ))}
      </View>
      <Button
        title={next}
        icon={canGoOn ? 'play' : 'lock-closed'}
        busy={node.busy || isWriting}
        disabled={!canGoOn}
        onPress={() => node.run(false)}
      />
      {canRedo ? (
        <Button
          kind="soft"
          icon="refresh"
          title="强制重做"
          disabled={node.busy || isWriting}
          onPress={() => node.run(true)}
        />
      ) : null}
      <Button kind="soft" icon="layers-outline" title="整门课转写" busy={course.busy} onPress={course.run} />
      {hasFailed ? <Text style={{ color: danger }}>⚠ 解析失败联系客服</Text> : null}
      {hint ? <ThemedText type="hint">{hint}</ThemedText> : null}
    </ScrollView>
  );
}

const styles = StyleSheet.create({
  pill: { flexShrink: 1 },
  steps: { gap: 12, paddingHorizontal: 20, paddingTop: 8 },
  badges: { flexDirection: 'row', flexWrap: 'wrap', gap: 8 },
});
