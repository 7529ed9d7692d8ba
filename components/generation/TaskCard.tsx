/*
 * Draws one task of the history as a card: badges, title, times, result or error and, where the
 * task has log sections, the log beneath. Facts is built once and put either in a pressable area
 * that opens the result or in a plain view, depending on madeBy. An active task also gets its
 * progress text and a cancel button. Nothing is stored here, so the card shows whatever the task
 * object says at each render.
 */
import { StyleSheet, Text, View } from 'react-native';
import { Card, Icon, Spinner, Tap, ThemedText } from '@/components/ui';
import type { GenerateTask } from '@/lib/api/generation';
import { hasCourseTaskLogSections } from '@/lib/generation/course-log';
import { openMade } from '@/lib/generation/open-made';
import { madeBy, statusOf, taskTypeOf } from '@/lib/generation/task-types';
import { isActive } from '@/lib/generation/tasks';
import { useCancelTask } from '@/lib/generation/use-cancel-task';
import { usePalette, useThemeColor, useTint } from '@/lib/theme/use-theme';
import { shortTime } from '@/lib/time';
import { CourseTaskLog } from './CourseTaskLog';

/** A task of the history: how it stands or ended, and the way to what it made. */
export function TaskCard({ task }: { task: GenerateTask }) {
  const { border } = usePalette();
  // Made before the choice of wrapper so that both branches show the same content. The log stays
  // outside the pressable area, so touching it does not open the result.
  const facts = <Facts task={task} />;
  return (
    <Card>
      {madeBy(task) ? (
        <Tap label={`查看「${task.title}」`} onPress={() => openMade(task)} style={styles.card}>
          {facts}
        </Tap>
      ) : (
        <View style={styles.card}>{facts}</View>
      )}
      {hasCourseTaskLogSections(task) ? (
        <View style={[styles.log, { borderColor: border }]}>
          <CourseTaskLog foldsProcess task={task} headings={['输入', '过程', '输出', '诊断']} />
        </View>
      ) : null}
    </Card>
  );
}

/**
 * Which lines appear depends on the task: the count needs a completed task that is not deleted,
 * the error needs a failed one, and a remark shows in any state.
 */
function Facts({ task }: { task: GenerateTask }) {
  const { softBackground, accentText } = usePalette();
  // An item_count of 0 hides the result line. It is tested in a ternary and not with a bare &&,
  // which would yield the 0 itself, and React Native refuses a number outside a Text.
  const { status, is_deleted, task_type, title, item_count, remark, error } = task;
  return (
    <>
      <View style={styles.badges}>
        <StatusBadge task={task} />
        <Text style={[styles.type, { backgroundColor: softBackground, color: accentText }]}>
          {taskTypeOf(task_type).label}
        </Text>
      </View>
      <ThemedText numberOfLines={2} style={styles.title}>
        {title}
      </ThemedText>
      <ThemedText type="hint" style={styles.time}>
        {timesOf(task)}
      </ThemedText>
      {status === 'completed' && !is_deleted && item_count ? (
        <View style={styles.result}>
          <Icon name="documents-outline" size={15} color={accentText} />
          <Text style={[styles.resultText, { color: accentText }]}>生成 {item_count} 项内容</Text>
          <Icon name="chevron-forward" size={15} color={accentText} />
        </View>
      ) : null}
      {remark ? <ThemedText type="hint">{remark}</ThemedText> : null}
      {status === 'failed' && error ? (
        <Text numberOfLines={2} style={styles.error}>
          {error}
        </Text>
      ) : null}
      {isActive(task) ? <Progress task={task} /> : null}
    </>
  );
}

/**
 * An active task shows a spinner where the others show the glyph of their status.
 */
function StatusBadge({ task }: { task: GenerateTask }) {
  const { label, glyph, color, background } = statusOf(task);
  // Light mode uses the status's own background. Dark mode thins the status colour instead: 2b is
  // 43 of 255, about 17% opacity. The suffix only works on a six-digit hex colour, so statusOf
  // must keep giving those.
  const backgroundColor = useThemeColor({ light: background, dark: `${color}2b` }, 'background');
  return (
    <View style={[styles.status, { backgroundColor }]}>
      {isActive(task) ? (
        <Spinner color={color} style={styles.spinner} />
      ) : (
        <Icon name={glyph} size={14} color={color} />
      )}
      <Text style={[styles.statusText, { color }]}>{label}</Text>
    </View>
  );
}

/**
 * Separate from Facts so that useCancelTask runs only for active tasks. Called in Facts, it would
 * have to run for every card, as a hook can't stand behind a condition.
 */
function Progress({ task }: { task: GenerateTask }) {
  const { busy, cancel } = useCancelTask(task);
  const { color, fill: backgroundColor } = useTint({ color: '#EF4444', fill: '#FEE2E2' });
  return (
    <View style={styles.progress}>
      <ThemedText type="hint" numberOfLines={1} style={styles.progressText}>
        {task.progress_text}
      </ThemedText>
      <Tap onPress={cancel} busy={busy} style={[styles.cancel, { backgroundColor }]}>
        {busy ? <Spinner color="#9CA3AF" /> : <Text style={[styles.cancelText, { color }]}>取消</Text>}
      </Tap>
    </View>
  );
}

/** When it began, and how long it took. */
function timesOf({ created_at, completed_at }: GenerateTask) {
  // Without a start there is neither a time nor a duration to tell, so the line stays empty even
  // if completed_at is set.
  if (!created_at) return '';
  // The task's times are in seconds, and shortTime is given milliseconds.
  const began = shortTime(created_at * 1000);
  if (!completed_at) return began;
  // Rounded to whole seconds before being split into minutes. 119.6 becomes 120 and reads 2m0s;
  // splitting first and rounding the rest would give 1m60s.
  const seconds = Math.round(completed_at - created_at);
  // Below 60 only seconds are shown, so 45 reads 45s. There is no step for hours: 3725 seconds
  // read 62m5s.
  const took = seconds < 60 ? `${seconds}s` : `${Math.floor(seconds / 60)}m${seconds % 60}s`;
  return `${began}  耗时 ${took}`;
}

/**
 * The spinner's box is 14 by 14 like the icon it replaces, so the status label does not shift when
 * a task ends. The type badge is a bare Text, which is why it centres its words by a line height
 * equal to its height and needs hidden overflow for its round corners.
 */
const styles = StyleSheet.create({
  card: { padding: 14, gap: 6 },
  badges: { flexDirection: 'row', gap: 8 },
  status: {
    height: 22,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 4,
    paddingHorizontal: 8,
    borderRadius: 11,
  },
  statusText: { fontSize: 12, fontWeight: '600' },
  spinner: { width: 14, height: 14, transform: [{ scale: 0.6 }] },
  type: {
    height: 22,
    lineHeight: 22,
    overflow: 'hidden',
    paddingHorizontal: 8,
    borderRadius: 11,
    fontSize: 12,
  },
  title: { fontSize: 15, fontWeight: '600', lineHeight: 21 },
  time: { fontSize: 12 },
  result: { flexDirection: 'row', alignItems: 'center', gap: 4 },
  resultText: { fontSize: 13 },
  error: { fontSize: 13, lineHeight: 19, color: '#EF4444' },
  progress: { flexDirection: 'row', alignItems: 'center', gap: 12 },
  progressText: { flex: 1 },
  cancel: {
    minWidth: 56,
    height: 32,
    borderRadius: 16,
    alignItems: 'center',
    justifyContent: 'center',
  },
  cancelText: { fontSize: 13 },
  log: { padding: 14, borderTopWidth: StyleSheet.hairlineWidth },
});
