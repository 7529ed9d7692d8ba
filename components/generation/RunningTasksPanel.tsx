/*
 * Draws a foldable card of the active generation tasks, with a retry notice, one row per task and
 * a link to the history. The tasks come from generateTasksStore, which is polled once on mount and
 * read through useStore, so rows come and go as the store changes. Each row can cancel its task. A
 * row whose task has log sections also gets a progress bar and a fold of its own that opens the
 * full log. The open or closed state of the card and of each course row is kept locally, not in
 * the store.
 */
import { useEffect, useState } from 'react';
import { type StyleProp, StyleSheet, Text, View, type ViewStyle } from 'react-native';
import { Card, Icon, Spinner, Tap, ThemedText } from '@/components/ui';
import type { GenerateTask } from '@/lib/api/generation';
import {
  courseProgress,
  getCourseTaskLogSections,
  hasCourseTaskLogSections,
} from '@/lib/generation/course-log';
import { taskTypeOf } from '@/lib/generation/task-types';
import { generateTasksStore, isActive } from '@/lib/generation/tasks';
import { useCancelTask } from '@/lib/generation/use-cancel-task';
import { openPath } from '@/lib/navigation';
import { useStore } from '@/lib/store';
import { usePalette, useTint } from '@/lib/theme/use-theme';
import { CourseTaskLog } from './CourseTaskLog';

/**
 * showViewAll set to false leaves out the link to /task-history at the foot of the open list; the
 * number in the head and the rows stay the same.
 */
type Props = { style?: StyleProp<ViewStyle>; showViewAll?: boolean };

/** What is being made just now, below the controls that started it. Draws nothing while there is nothing. */
export function RunningTasksPanel({ style, showViewAll = true }: Props) {
  const { primary, accentText, border, mutedIcon } = usePalette();
  // The store's value may be absent, which counts as no tasks. Finished tasks drop out here, so
  // the badge number and the rows always come from the same filtered list.
  const running = useStore(generateTasksStore)?.filter(isActive) ?? [];
  // This outlives an empty list, because the component stays mounted while it draws nothing: a
  // panel left open is open again when the next task starts.
  const [isOpen, setOpen] = useState(false);
  // The empty dependency list makes this one poll per mount. Anything later reaches the panel
  // through the store subscription above.
  useEffect(() => {
    generateTasksStore.poll();
  }, []);
  // This return has to stay below every hook call. Above one of them, the number of hooks would
  // change when the first task appears or the last one ends, and React would throw.
  if (!running.length) return null;
  return (
    <Card style={style}>
      <Tap
        label={isOpen ? '收起后台生成任务列表' : '展开后台生成任务列表'}
        onPress={() => setOpen(!isOpen)}
        style={styles.head}
      >
        <Icon name="hourglass-outline" size={18} color={primary} />
        <ThemedText type="label">后台生成中</ThemedText>
        <View style={[styles.count, { backgroundColor: primary }]}>
          <Text style={styles.number}>{running.length}</Text>
        </View>
        <View style={styles.space} />
        <Icon name={isOpen ? 'chevron-up' : 'chevron-down'} size={18} color={mutedIcon} />
      </Tap>
      {isOpen ? (
        <>
          <RetryNotice />
          {running.map((task) => (
            <TaskRow key={task.task_id} task={task} />
          ))}
          {showViewAll ? (
            <Tap onPress={() => openPath('/task-history')} style={[styles.all, { borderColor: border }]}>
              <Text style={{ color: accentText }}>查看全部任务</Text>
            </Tap>
          ) : null}
        </>
      ) : null}
    </Card>
  );
}

/**
 * Reads retryMs, a second store that hangs on the task store, so a change of the delay redraws
 * this notice and not the whole panel. It is mounted only while the list is open.
 */
function RetryNotice() {
  // Zero or no value means no retry is waiting, and nothing is drawn. The text rounds up to whole
  // seconds: 4200 ms reads as 5 and 300 ms as 1, so a waiting retry is never announced as 0
  // seconds.
  const ms = useStore(generateTasksStore.retryMs);
  const { color, fill: backgroundColor } = useTint({ color: '#B45309', fill: '#FEF3C7' });
  return ms ? (
    <View role="status" style={[styles.notice, { backgroundColor }]}>
      <Icon name="cloud-offline-outline" size={16} color={color} />
      <Text numberOfLines={1} style={[styles.noticeText, { color }]}>
        网络不稳定，正在重试 · 约 {Math.ceil(ms / 1000)} 秒后刷新
      </Text>
    </View>
  ) : null;
}

/**
 * A component of its own because it calls useCancelTask, and a hook can't be called inside the map
 * over a list of changing length. An empty progress_text falls back to a sentence built from the
 * label of the task's type.
 */
function TaskRow({ task }: { task: GenerateTask }) {
  const { border } = usePalette();
  // While busy, the cross gives way to a spinner inside the same 48 by 44 button, so the row keeps
  // its layout.
  const { busy, cancel } = useCancelTask(task);
  return (
    <View style={[styles.task, { borderColor: border }]}>
      <View style={styles.line}>
        <View style={styles.words}>
          <ThemedText numberOfLines={1} style={styles.name}>
            {task.title}
          </ThemedText>
          <View style={styles.progress}>
            <Spinner style={styles.spinner} />
            <ThemedText type="hint" numberOfLines={1} style={styles.progressText}>
              {task.progress_text || `正在调用 AI 生成${taskTypeOf(task.task_type).label}...`}
            </ThemedText>
          </View>
        </View>
        <Tap label={`取消「${task.title}」`} busy={busy} onPress={cancel} style={styles.cancel}>
          {busy ? (
            <Spinner color="#EF4444" />
          ) : (
            <Icon name="close-circle-outline" size={22} color="#EF4444" />
          )}
        </Tap>
      </View>
      {hasCourseTaskLogSections(task) ? <CourseProgress task={task} /> : null}
    </View>
  );
}

/** How far a course is, and all that is known of it when asked for. */
function CourseProgress({ task }: { task: GenerateTask }) {
  // Folding the panel unmounts the rows, so an opened log is closed again the next time the panel
  // is unfolded.
  const { mutedIcon, softBackground } = usePalette();
  const [isOpen, setOpen] = useState(false);
  // A percent of 0 or none hides the bar altogether and leaves just the stage line. The width of
  // the bar is held to 100% so that it can't be asked to outgrow its track.
  const percent = courseProgress(task);
  // The stage is found by its displayed label, so this string must match the one
  // getCourseTaskLogSections writes. If the label is changed there alone, the line falls back to
  // the general text for work in progress.
  const stage = getCourseTaskLogSections(task).process.find(({ label }) => label === '当前阶段')?.value;
  return (
    <View style={styles.course}>
      {percent ? (
        <View
          role="progressbar"
          aria-label="生成进度"
          aria-valuenow={percent}
          style={[styles.track, { backgroundColor: softBackground }]}
        >
          <View style={[styles.bar, { width: `${Math.min(percent, 100)}%` }]} />
          <ThemedText style={styles.percent}>{percent}%</ThemedText>
        </View>
      ) : null}
      <Tap aria-expanded={isOpen} onPress={() => setOpen(!isOpen)} style={styles.stage}>
        <ThemedText type="hint" numberOfLines={1} style={styles.progressText}>
          {stage ?? '处理中...'}
        </ThemedText>
        <Icon name={isOpen ? 'chevron-up' : 'chevron-down'} size={14} color={mutedIcon} />
      </Tap>
      {isOpen ? (
        <CourseTaskLog task={task} headings={['输入参数', '处理过程', '输出结果', '诊断信息']} />
      ) : null}
    </View>
  );
}

/**
 * The bar is positioned absolutely and comes before the percent text, so the text lies on top of
 * it, and the track's hidden overflow rounds the bar's ends. The text's line height equals the
 * track height of 16. Scaling the spinner shrinks its drawing but not the room it takes in the
 * row.
 */
const styles = StyleSheet.create({
  head: { minHeight: 48, flexDirection: 'row', alignItems: 'center', gap: 8, paddingHorizontal: 14 },
  count: {
    minWidth: 20,
    height: 20,
    borderRadius: 10,
    paddingHorizontal: 5,
    alignItems: 'center',
    justifyContent: 'center',
  },
  number: { color: '#ffffff', fontSize: 12, fontWeight: '700' },
  space: { flex: 1 },
  notice: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 6,
    marginHorizontal: 14,
    marginBottom: 8,
    paddingHorizontal: 10,
    paddingVertical: 7,
    borderRadius: 8,
  },
  noticeText: { flex: 1, fontSize: 12 },
  task: { paddingLeft: 14, paddingVertical: 10, gap: 6, borderTopWidth: StyleSheet.hairlineWidth },
  line: { flexDirection: 'row', alignItems: 'center' },
  words: { flex: 1 },
  name: { fontSize: 14 },
  progress: { flexDirection: 'row', alignItems: 'center', gap: 6, marginTop: 3 },
  spinner: { transform: [{ scale: 0.7 }] },
  progressText: { flexShrink: 1, fontSize: 12 },
  cancel: { width: 48, height: 44, alignItems: 'center', justifyContent: 'center' },
  course: { gap: 6, paddingRight: 14 },
  track: { height: 16, borderRadius: 8, overflow: 'hidden', justifyContent: 'center' },
  bar: { position: 'absolute', left: 0, top: 0, bottom: 0, backgroundColor: '#3B82F6' },
  percent: { fontSize: 11, lineHeight: 16, textAlign: 'center', fontWeight: '600' },
  stage: { flexDirection: 'row', alignItems: 'center', gap: 4 },
  all: {
    minHeight: 44,
    alignItems: 'center',
    justifyContent: 'center',
    borderTopWidth: StyleSheet.hairlineWidth,
  },
});
