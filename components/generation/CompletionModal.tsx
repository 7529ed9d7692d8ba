import { StyleSheet, View } from 'react-native';
import { Button, CenterCard, Icon, Settled, ThemedText } from '@/components/ui';
import { markNotificationsRead } from '@/lib/api/account';
import type { GenerateTask } from '@/lib/api/generation';
import { front } from '@/lib/front';
import { isAsking, nextNews, taskNews } from '@/lib/generation/news';
import { openMade } from '@/lib/generation/open-made';
import { madeBy, resultOf, taskTypeOf } from '@/lib/generation/task-types';
import { questions } from '@/lib/platform/questions';
import { useStore } from '@/lib/store';

/** What the learner hasn't been told yet, one task after the other, and none while they are being asked something. */
export default function CompletionModal() {
  const [task] = useStore(taskNews);
  const path = useStore(front);
  const isAsked = useStore(questions).length > 0 || isAsking(path);
  return task && !isAsked ? <News task={task} /> : null;
}

function News({ task }: { task: GenerateTask }) {
  const { status, task_type, title, item_count, error, remark, notification_id } = task;
  const made = madeBy(task);
  const hasWorked = status === 'completed';
  const heading = hasWorked ? '生成完成' : '生成失败';
  return (
    <CenterCard visible label={heading} onClose={nextNews}>
      <View style={styles.words}>
        <Icon
          name={hasWorked ? 'checkmark-circle' : 'close-circle'}
          size={36}
          color={hasWorked ? '#10b981' : '#ef4444'}
        />
        <ThemedText role="heading" style={styles.heading}>
          {heading}
        </ThemedText>
        <ThemedText style={styles.message}>
          「{title}」
          {hasWorked ? resultOf(taskTypeOf(task_type), item_count ?? 0) : `\n${error || '未知错误'}`}
        </ThemedText>
        {remark ? (
          <ThemedText type="hint" style={styles.remark}>
            {remark}
          </ThemedText>
        ) : null}
      </View>
      <Settled key={task.task_id} style={styles.buttons}>
        <Button kind="soft" title={made ? '稍后查看' : '知道了'} onPress={nextNews} style={styles.button} />
        {made ? (
          <Button
            title="立即查看"
            onPress={() => {
              nextNews();
              openMade(task);
              // Whoever has seen the result needs no notice of it.
              if (notification_id) markNotificationsRead([notification_id]);
            }}
            style={styles.button}
          />
        ) : null}
      </Settled>
    </CenterCard>
  );
}

const styles = StyleSheet.create({
  words: { alignItems: 'center', gap: 10 },
  heading: { fontSize: 17, fontWeight: '700' },
  message: { fontSize: 14, lineHeight: 21, textAlign: 'center' },
  remark: { textAlign: 'center' },
  buttons: { flexDirection: 'row', gap: 12, marginTop: 6 },
  button: { flex: 1 },
});
