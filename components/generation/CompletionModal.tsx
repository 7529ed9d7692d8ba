/*
 * Tells the learner in a card which generation tasks have finished or failed. The default
 * component only decides when to speak: there must be news, a quiet spell, and no question open.
 * News then draws either a single outcome with a button to view it, or a list whose rows open what
 * was made. Each way out passes the whole list to heard, in the shared news store, before anything
 * else happens.
 */
import { ScrollView, StyleSheet, View } from 'react-native';
import { Button, CenterCard, Icon, Settled, Tap, ThemedText } from '@/components/ui';
import type { GenerateTask } from '@/lib/api/generation';
import { front } from '@/lib/front';
import { heard, isAsking, taskNews } from '@/lib/generation/news';
import { openMade } from '@/lib/generation/open-made';
import { madeBy, resultOf, taskTypeOf } from '@/lib/generation/task-types';
import { undisturbed } from '@/lib/generation/use-undisturbed';
import { questions } from '@/lib/platform/questions';
import { useStore } from '@/lib/store';
import { usePalette } from '@/lib/theme/use-theme';
import { useStayed } from '@/lib/use-stayed';

/** One step of the learner's follows the last within this time. */
const STEP = 1000;

/** All that the learner hasn't been told yet, and nothing while they are being asked something. */
export default function CompletionModal() {
  const tasks = useStore(taskNews);
  const path = useStore(front);
  const isOnTheWay = useStore(undisturbed) > 0;
  // The second test works on the present render: as soon as undisturbed rises above 0 the card
  // goes, whatever the hook answers about the time before.
  const isOver = useStayed(STEP, isOnTheWay) && !isOnTheWay;
  const isAsked = useStore(questions).length > 0 || isAsking(path);
  return tasks.length && isOver && !isAsked ? <News tasks={tasks} /> : null;
}

const hasWorked = ({ status }: GenerateTask) => status === 'completed';

function News({ tasks }: { tasks: GenerateTask[] }) {
  // One success is enough for the good heading. With two failures and one completed task it reads
  // 生成完成, and each row still tells its own outcome.
  const isGood = tasks.some(hasWorked);
  const heading = isGood ? '生成完成' : '生成失败';
  // made stays falsy when there are several tasks, so the button for viewing appears for a single
  // one that has something to open; several are opened from their rows.
  const [only, ...others] = tasks;
  const made = only && !others.length && madeBy(only);
  const close = () => heard(tasks);
  // The news is marked as heard before the move to what was made. This covers all tasks in the
  // card, not just the opened one.
  const open = (task: GenerateTask) => {
    close();
    openMade(task);
  };
  // Settled is keyed by the number of tasks, so its content is mounted afresh when another one
  // arrives while the card is open.
  return (
    <CenterCard visible label={heading} onClose={close}>
      <View style={styles.head}>
        <Icon
          name={isGood ? 'checkmark-circle' : 'close-circle'}
          size={36}
          color={isGood ? '#10b981' : '#ef4444'}
        />
        <ThemedText role="heading" style={styles.heading}>
          {heading}
        </ThemedText>
      </View>
      <Settled key={tasks.length} style={styles.settled}>
        <ScrollView style={styles.list} contentContainerStyle={styles.rows}>
          {others.length
            ? tasks.map((task) => <Row key={task.task_id} task={task} onOpen={() => open(task)} />)
            : only && <Outcome task={only} />}
        </ScrollView>
        <View style={styles.buttons}>
          <Button kind="soft" title={isGood ? '稍后查看' : '知道了'} onPress={close} style={styles.button} />
          {made ? <Button title="立即查看" onPress={() => open(only)} style={styles.button} /> : null}
        </View>
      </Settled>
    </CenterCard>
  );
}

/** One of several. */
function Row({ task, onOpen }: { task: GenerateTask; onOpen: () => void }) {
  const { border: borderColor, mutedIcon } = usePalette();
  const words = (
    <View style={styles.words}>
      <Outcome task={task} align="left" />
    </View>
  );
  // Without something to open, the row is a plain view with no chevron, so it doesn't pose as a
  // button.
  if (!madeBy(task)) return <View style={[styles.row, { borderColor }]}>{words}</View>;
  return (
    <Tap onPress={onOpen} style={[styles.row, { borderColor }]}>
      {words}
      <Icon name="chevron-forward" size={18} color={mutedIcon} />
    </Tap>
  );
}

function Outcome({ task, align: textAlign = 'center' }: { task: GenerateTask; align?: 'left' | 'center' }) {
  // A missing item_count is counted as 0, and an empty error text gets the general wording just as
  // a missing one does.
  const { task_type, title, item_count, error, remark } = task;
  return (
    <>
      <ThemedText style={[styles.message, { textAlign }]}>
        「{title}」
        {hasWorked(task)
          ? resultOf(taskTypeOf(task_type), item_count ?? 0)
          : `\n生成失败：${error || '未知错误'}`}
      </ThemedText>
      {remark ? (
        <ThemedText type="hint" style={{ textAlign }}>
          {remark}
        </ThemedText>
      ) : null}
    </>
  );
}

/**
 * The list may shrink but doesn't grow: a few rows keep the card small, and many scroll inside it
 * with the buttons still in view.
 */
const styles = StyleSheet.create({
  head: { alignItems: 'center', gap: 10 },
  heading: { fontSize: 17, fontWeight: '700' },
  settled: { flexShrink: 1, gap: 18 },
  list: { flexGrow: 0, flexShrink: 1 },
  rows: { gap: 8 },
  row: { flexDirection: 'row', alignItems: 'center', borderWidth: 1, borderRadius: 12, padding: 12 },
  words: { flex: 1 },
  message: { fontSize: 14, lineHeight: 21 },
  buttons: { flexDirection: 'row', gap: 12 },
  button: { flex: 1 },
});
