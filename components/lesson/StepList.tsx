/*
 * Lists the steps of a lesson, giving slide decks a card that unfolds in place and other steps a
 * card that leads to another screen. Both kinds report through the same `onDone`.
 */
import { StyleSheet, View } from 'react-native';
import { EmptyState } from '@/components/ui';
import { IS_ANDROID_TEMP } from '@/lib/build';
import type { Lesson } from '@/lib/lesson/opening';
import type { Step } from '@/lib/lesson/steps';
import { normalizeFormat } from '@/lib/library/formats';
import { SlidesDeckInlineCard } from './SlidesDeckInlineCard';
import { StepCard } from './StepCard';

type Props = {
  steps: Step[];
  lesson: Lesson;
  /** Something can be made of the lesson, which then gives it to learn. */
  hasSource: boolean;
  onDone: (step: Step) => void;
};

export function StepList({ steps, lesson, hasSource, onDone }: Props) {
  // The text that points to the AI entry above shows only where that entry exists: `OpenLesson`
  // leaves the AI card out under `IS_ANDROID_TEMP`, so the same flag is tested here.
  if (!steps.length)
    return (
      <EmptyState
        title="这个节点暂时还没有内容"
        description={
          IS_ANDROID_TEMP || !hasSource ? '这个节点暂无可用内容' : '可使用上方 AI 生成入口创建学习内容'
        }
      />
    );
  // The type is normalized before the comparison, so other spellings that `normalizeFormat` maps
  // to 'slides' get the deck card too.
  return (
    <View style={styles.list}>
      {steps.map((step) =>
        normalizeFormat(step.item_type) === 'slides' ? (
          <SlidesDeckInlineCard key={step.key} step={step} nodeId={lesson.id} onDone={onDone} />
        ) : (
          <StepCard key={step.key} step={step} lesson={lesson} onDone={onDone} />
        ),
      )}
    </View>
  );
}

const styles = StyleSheet.create({ list: { gap: 10 } });
