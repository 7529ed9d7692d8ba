/*
 * Shows one plan: its state and progress, a grid of weeks and the tasks of the week picked there.
 * The loaded detail is the one source for all of it, and generating, committing and pulling down
 * all end in reloading it. The button at the foot is derived from that detail, so it moves on by
 * itself from generating to scheduling to the calendar as the plan changes.
 */
import { useState } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import {
  Button,
  Card,
  IconButton,
  Loaded,
  Missing,
  Pill,
  Screen,
  SignedIn,
  Spinner,
  ThemedText,
  usePullToRefresh,
} from '@/components/ui';
import { type StudyPlanDetail, studyPlanBoardApi } from '@/lib/api/study-plans';
import { useLoad, useReloadWhile } from '@/lib/load';
import { backTo, openPath } from '@/lib/navigation';
import { percent } from '@/lib/percent';
import { doneOf, masteryOf, planSpanText, planViewVisual } from '@/lib/plans/texts';
import { findCurrentPlanWeek, footerHint, weekLine } from '@/lib/plans/weeks';
import { shareWithMiniprogramQr } from '@/lib/share-poster/share';
import { usePalette } from '@/lib/theme/use-theme';
import { useBusy } from '@/lib/use-busy';
import { useNow } from '@/lib/use-now';
import { CommitSheet } from './CommitSheet';
import { PlanWeek, WeekGrid } from './PlanWeek';

const TITLE = '计划视图';

/** A plan by its weeks. */
export const PlanPage = ({ id }: { id: number }) => (
  <SignedIn title={TITLE}>
    <Plan id={id} />
  </SignedIn>
);

function Plan({ id }: { id: number }) {
  const load = useLoad(studyPlanBoardApi.detail.orThrow, { plan_id: id });
  // Before the first answer there is no data, and the empty object leaves plan undefined instead
  // of throwing.
  const { plan } = load.data ?? {};
  // Generation goes on in the background, so the detail is fetched again until a loaded plan is no
  // longer marked as generating.
  useReloadWhile(load, Boolean(plan?.is_generating));
  const [isPlanning, setPlanning] = useState(false);
  const generating = useBusy(
    async () => {
      // The reload is awaited within the busy action, so the button stays busy until the fresh
      // detail decides what replaces it. The button is only drawn once there is a detail, so 60
      // merely covers the undefined plan in the types.
      await studyPlanBoardApi.aiGenerate({ plan_id: id, mastery_pct: plan ? masteryOf(plan) : 60 });
      await load.reload();
    },
    { failed: '生成失败' },
  );
  const sharing = useBusy(
    async () =>
      plan &&
      shareWithMiniprogramQr({
        kind: 'plan',
        targetId: id,
        sourceTag: 'app-share-plan',
        title: plan.title || '学习计划',
        description: plan.description || undefined,
      }),
    { failed: '分享失败' },
  );

  // The order of the checks matters. A plan that is being generated may have no weeks yet and must
  // not offer to generate again, and a draft without weeks has to get them before it can be
  // scheduled. Whatever is no draft leads to the calendar.
  function nextStep({ plan, weeks }: StudyPlanDetail) {
    if (plan.is_generating) return <Button title="正在生成计划…" disabled onPress={() => {}} />;
    if (!weeks.length) return <Button title="生成计划" busy={generating.busy} onPress={generating.run} />;
    if (plan.status === 'draft')
      return <Button icon="calendar-outline" title="安排到日历" onPress={() => setPlanning(true)} />;
    // Keeps the day of a longer timestamp: "2026-05-04T00:00:00" gives "2026-05-04". Without a
    // start the date is undefined.
    const date = plan.timeline_start?.slice(0, 10);
    return (
      <Button
        icon="calendar-outline"
        title="在学习日历查看已排条目"
        onPress={() => openPath('/calendar', { date })}
      />
    );
  }

  // The sheet stands outside Loaded and gets the same reload, so after a commit the detail is
  // fresh before the sheet's message appears.
  return (
    <Screen
      title={TITLE}
      onBack={backTo('/study-plan-board')}
      right={
        plan ? (
          <IconButton
            icon="share-social-outline"
            label="分享计划"
            busy={sharing.busy}
            onPress={sharing.run}
          />
        ) : null
      }
      foot={load.data ? nextStep(load.data) : null}
    >
      <Loaded whole load={load}>
        {(shown) => (shown ? <Weeks detail={shown} reload={load.reload} /> : <Missing title="计划不存在" />)}
      </Loaded>
      <CommitSheet
        planId={id}
        visible={isPlanning}
        onClose={() => setPlanning(false)}
        onCommitted={load.reload}
      />
    </Screen>
  );
}

type WeeksProps = { detail: StudyPlanDetail; reload: () => Promise<unknown> };

function Weeks({ detail: { plan, weeks }, reload }: WeeksProps) {
  const { primary, softBackground } = usePalette();
  const refreshControl = usePullToRefresh(reload);
  const now = useNow();
  const current = findCurrentPlanWeek(weeks, now);
  // Undefined until a week is tapped; so long, the page follows the current week as time goes on.
  const [picked, pick] = useState<number>();
  // Places are indexes into weeks, not week numbers. If current points at no week, as -1 would,
  // the first one is shown. With no weeks at all, week below is undefined and the grid isn't
  // drawn.
  const place = picked ?? (weeks[current] ? current : 0);
  const week = weeks[place];
  const tasks = weeks.flatMap((one) => one.tasks);
  // Counts the tasks of all weeks, not just the picked one. The bar is left out when there are no
  // tasks, so a share of nothing is never shown.
  const done = percent(doneOf(tasks), tasks.length);
  // The key on PlanWeek makes React build it anew for another week; otherwise days folded in one
  // week would stay folded in the next. While a plan without weeks is being generated, the card
  // with the spinner stands in for the hint to press the button.
  return (
    <ScrollView refreshControl={refreshControl} contentContainerStyle={styles.page}>
      <ThemedText type="title">{plan.title}</ThemedText>
      <View style={styles.row}>
        <Pill {...planViewVisual(plan)} />
        <ThemedText type="hint">{weekLine(plan, weeks, now)}</ThemedText>
      </View>
      {plan.goal?.trim() ? <ThemedText type="hint">{plan.goal.trim()}</ThemedText> : null}
      <Card style={styles.card}>
        <ThemedText type="heading">总体规划</ThemedText>
        <ThemedText type="hint">{planSpanText(plan)}</ThemedText>
        {tasks.length ? (
          <>
            <View style={[styles.track, { backgroundColor: softBackground }]}>
              <View style={[styles.fill, { width: `${done}%`, backgroundColor: primary }]} />
            </View>
            <ThemedText type="hint">
              完成 {doneOf(tasks)} / {tasks.length} 任务 · {done}%
            </ThemedText>
          </>
        ) : null}
      </Card>
      {plan.is_generating ? (
        <Card style={[styles.card, styles.row]}>
          <Spinner />
          <View style={styles.words}>
            <ThemedText type="heading">AI 正在后台生成计划</ThemedText>
            <ThemedText type="hint">可以离开本页，生成完成后阶段和任务会自动出现，通常 10–30 秒</ThemedText>
          </View>
        </Card>
      ) : null}
      {week ? (
        <>
          <View>
            <ThemedText type="heading">按周查看</ThemedText>
            <ThemedText type="hint">点选一周，下方仅展示该周阶段与任务</ThemedText>
          </View>
          <WeekGrid weeks={weeks} place={place} current={current} onPick={pick} />
          <PlanWeek
            key={week.week_no}
            week={week}
            isCurrent={place === current}
            fallbackCourseId={plan.reference_courses?.[0]?.id}
          />
        </>
      ) : plan.is_generating ? null : (
        <ThemedText type="hint">这份计划还没有阶段和任务，点下方按钮生成。</ThemedText>
      )}
      {weeks.length ? <ThemedText type="hint">{footerHint(plan, weeks, now)}</ThemedText> : null}
    </ScrollView>
  );
}

/**
 * The track hides what overflows, so the fill keeps to its rounded ends.
 */
const styles = StyleSheet.create({
  page: { gap: 12, padding: 16 },
  row: { flexDirection: 'row', alignItems: 'center', gap: 10 },
  card: { gap: 8, padding: 14 },
  track: { height: 8, borderRadius: 4, overflow: 'hidden' },
  fill: { height: 8, borderRadius: 4 },
  words: { flex: 1 },
});
