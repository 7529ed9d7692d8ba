import { StyleSheet, View } from 'react-native';
import { EmptyState } from '@/components/ui';
import { IS_ANDROID_TEMP } from '@/lib/build';
import type { Lesson } from '@/lib/lesson/opening';
import type { Step } from '@/lib/lesson/steps';
import { StepCard } from './StepCard';

type Props = { steps: Step[]; lesson: Lesson; onDone: (step: Step) => void };

export function StepList({ steps, ...props }: Props) {
  if (!steps.length)
    return (
      <EmptyState
        title="这个节点暂时还没有内容"
        description={IS_ANDROID_TEMP ? '这个节点暂无可用内容' : '可使用上方 AI 生成入口创建学习内容'}
      />
    );
  return (
    <View style={styles.list}>
      {steps.map((step) => (
        <StepCard key={step.key} step={step} {...props} />
      ))}
    </View>
  );
}

const styles = StyleSheet.create({ list: { gap: 10 } });
