/*
 * Draws the study plan screen: a switch between the learner's own plans and a market of public
 * templates, with a strip of courses beneath from which a new plan can be started. PlansHub loads
 * the plan list and gives each card the list's reload, so that a removal refreshes what is on
 * screen. The market and the course strip load their own data when they mount, and search text and
 * category live only in the market's state. On the first tab the course strip is held back until
 * the plans are no longer awaited.
 */
import { useState } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import {
  Button,
  Card,
  ChipRow,
  EmptyState,
  IconButton,
  Loaded,
  Pill,
  RemoveButton,
  Screen,
  SearchField,
  Segments,
  Tap,
  ThemedText,
  usePullToRefresh,
} from '@/components/ui';
import { courseApi } from '@/lib/api/courses';
import { planTemplateApi, type ScheduleTemplate } from '@/lib/api/plan-templates';
import { type StudyPlanSummary, studyPlanBoardApi } from '@/lib/api/study-plans';
import { isAwaited, reloadScreen, useLoad, useReloadWhile } from '@/lib/load';
import { openPath, openTab } from '@/lib/navigation';
import { usePerson } from '@/lib/person';
import {
  inPlanOrder,
  planCourses,
  planPeriodText,
  planStatusVisual,
  sortCoursesForHub,
} from '@/lib/plans/texts';
import { holdsWords } from '@/lib/text';
import { useTint } from '@/lib/theme/use-theme';
import { useRemoving } from '@/lib/use-removing';
import { AllCoursesChip, CourseChip } from './CourseChip';
import { Facts } from './Facts';
import { TemplateCard } from './TemplateCard';

/**
 * `as const` keeps the two values as literals, so the tab state below can take its type from this
 * array and a new tab needs no second list.
 */
const TABS = [
  { value: 'mine', label: '我的计划' },
  { value: 'market', label: '计划市场' },
] as const;

/** The learner's plans, those of others, and the way to a new one. */
export function PlansHub() {
  const [tab, setTab] = useState<(typeof TABS)[number]['value']>('mine');
  // The second argument is `false` as long as usePerson() gives undefined, and the parameters
  // afterwards. Only undefined counts here; a null person would still pass the parameters.
  const plans = useLoad(studyPlanBoardApi.list, usePerson() !== undefined && { limit: 50 });
  // True while at least one loaded plan is still being generated. Before the first data arrives
  // the optional chain gives undefined, which Boolean turns into false.
  useReloadWhile(plans, Boolean(plans.data?.some(({ is_generating }) => is_generating)));
  // Market and FromCourse keep their loads to themselves, so the pull goes to reloadScreen;
  // `plans.reload` would cover the plan list alone.
  const refreshControl = usePullToRefresh(reloadScreen);
  // Switching back to 'mine' unmounts Market, which drops its search text and picked category.
  // FromCourse sits outside that choice and stays mounted across tabs once the plans have settled.
  return (
    <Screen
      title="我的学习计划"
      right={<IconButton icon="calendar-outline" label="日历" onPress={() => openPath('/calendar')} />}
    >
      <ScrollView
        refreshControl={refreshControl}
        keyboardShouldPersistTaps="handled"
        contentContainerStyle={styles.page}
      >
        <Segments options={TABS} value={tab} onChange={setTab} />
        {tab === 'mine' ? (
          <Loaded load={plans}>
            {(list) =>
              list.length ? (
                inPlanOrder(list).map((plan) => (
                  <PlanCard key={plan.id} plan={plan} onRemoved={plans.reload} />
                ))
              ) : (
                <>
                  <EmptyState
                    icon="clipboard-outline"
                    title="暂时还没有学习计划"
                    description="从下方「我的课程」开一份，或去「计划市场」看看公开计划。"
                  />
                  <Button
                    small
                    kind="soft"
                    title="在聊天里排好的计划，去日历看"
                    onPress={() => openPath('/calendar')}
                  />
                </>
              )
            }
          </Loaded>
        ) : (
          <Market />
        )}
        {tab === 'mine' && isAwaited(plans) ? null : <FromCourse />}
      </ScrollView>
    </Screen>
  );
}

function PlanCard({ plan, onRemoved }: { plan: StudyPlanSummary; onRemoved: () => void }) {
  const { id, title, goal, phase_count, task_count, is_generating, status, target_audience } = plan;
  // The same look feeds the status pill and the tint; the tint's colour is used below only for the
  // period of an active plan.
  const look = planStatusVisual(plan);
  const { color } = useTint(look);
  const isActive = status === 'active';
  const courses = planCourses(plan);
  // A title of blanks counts as missing: '  ' becomes '学习计划'. Heading, spoken label and deletion
  // question all use this name, so they agree.
  const name = title.trim() || '学习计划';
  // One object serves both ways of deleting, the long press and the trash button, so both ask the
  // same question and make the same call.
  const removal = {
    title: '删除计划',
    message: `确定要删除「${name}」吗？计划下的任务和日历安排也会一并删除，无法恢复。`,
    // Kept as a function so that building the card sends nothing; the request goes out only when a
    // removal runs it.
    remove: () => studyPlanBoardApi.delete({ plan_id: id }),
  };
  // PlansHub passes `plans.reload` as `onRemoved`, so the card does not take itself off the list;
  // it goes when the reloaded list no longer holds it.
  const removing = useRemoving(removal, onRemoved);
  return (
    <Card style={[styles.plan, isActive && styles.active]}>
      <Tap
        label={name}
        onPress={() => openPath('/study-plan-board/[id]', { id })}
        onLongPress={removing.run}
        style={styles.main}
      >
        <View style={styles.head}>
          <ThemedText type="heading" numberOfLines={2} style={styles.title}>
            {name}
          </ThemedText>
          <Pill {...look} style={styles.status} />
        </View>
        <ThemedText type="hint">
          {is_generating ? 'AI 正在生成阶段与任务…' : `${phase_count} 阶段 · ${task_count} 任务`}
        </ThemedText>
        <Facts
          facts={[
            ['目标', goal, '（未填写，进入后可让助手帮你补全）'],
            ['预计学习时间', planPeriodText(plan), '', { color: isActive ? color : undefined }],
            ['关联课程', courses.titles, '暂未关联课程', { more: courses.count }],
            ['适合人群', target_audience, '暂未填写（待 AI 生成）'],
          ]}
        />
      </Tap>
      <RemoveButton icon="trash-outline" label={`删除「${name}」`} {...removal} onRemoved={onRemoved} />
    </Card>
  );
}

/**
 * Both the label of the first chip and the value that filterMarketRows takes as "no category
 * filter", so the two must stay the same string.
 */
const WHOLE = '全部';

/**
 * A row must pass both tests. Its category is trimmed as the chips are, and a row without one
 * shows only under WHOLE. The fields are joined by line breaks so that the end of one and the
 * start of the next don't run together into a word neither holds; a null field joins as empty
 * text.
 */
function filterMarketRows(rows: ScheduleTemplate[], category: string, typed: string) {
  return rows.filter(
    ({ title, description, target_audience, category: own }) =>
      (category === WHOLE || own?.trim() === category) &&
      holdsWords([title, description, target_audience].join('\n'), typed.trim()),
  );
}

function Market() {
  // Search and categories work on these rows alone, at most 50, so typing sends no request.
  const load = useLoad(planTemplateApi.listScheduleTemplatesMarket, { limit: 50 });
  const [typed, type] = useState('');
  const [picked, pick] = useState(WHOLE);
  return (
    <Loaded load={load} empty="暂无公开模板，下拉刷新或稍后再试。">
      {(rows) => {
        // A missing or blank category becomes an empty array, which flatMap drops, and the Set
        // removes repeats: ' 英语 ', '英语' and null give ['全部', '英语'].
        const categories = [WHOLE, ...new Set(rows.flatMap(({ category }) => category?.trim() || []))];
        // A reload can take away the picked category. The view then falls back to WHOLE without
        // touching the state, so the choice applies again if the category returns.
        const category = categories.includes(picked) ? picked : WHOLE;
        // Filters by the checked category, not by `picked`, so the rows agree with the highlighted
        // chip.
        const found = filterMarketRows(rows, category, typed);
        return (
          <>
            <SearchField placeholder="搜索标题 / 简介 / 适合人群" value={typed} onChange={type} />
            <ChipRow
              filled
              inset={16}
              options={categories.map((value) => ({ value, label: value }))}
              value={category}
              onChange={pick}
            />
            {found.map((template) => (
              <TemplateCard key={template.id} template={template} />
            ))}
            {found.length ? null : (
              <ThemedText type="hint">没有符合条件的计划，换个分类或搜索词试试。</ThemedText>
            )}
          </>
        );
      }}
    </Loaded>
  );
}

/**
 * The most course chips in the strip; the chip for all courses follows them and isn't counted.
 */
const SHOWN = 10;

/** A plan is best made for something to learn. */
function FromCourse() {
  // Up to 40 courses are fetched although only SHOWN are drawn, because the sorting comes before
  // the cut. A lower limit would leave fewer to choose the first ten from.
  const courses = useLoad(courseApi.listCourses, { limit: 40, include_public: false });
  // The create button stands outside Loaded and waits only for isAwaited, so a learner with no
  // courses gets it too, below the two ways to find one.
  return (
    <View style={styles.courses}>
      <ThemedText type="heading" style={styles.title}>
        从我的课程选择制定
      </ThemedText>
      <ThemedText type="hint">选一门课程，助手能读它的章节与进度，按真实学习体量安排周任务</ThemedText>
      <Loaded load={courses}>
        {(list) =>
          list.length ? (
            <ScrollView
              horizontal
              keyboardShouldPersistTaps="handled"
              showsHorizontalScrollIndicator={false}
              style={styles.strip}
              contentContainerStyle={styles.chips}
            >
              {sortCoursesForHub(list)
                .slice(0, SHOWN)
                .map((course) => (
                  <CourseChip key={course.id} course={course} />
                ))}
              <AllCoursesChip />
            </ScrollView>
          ) : (
            <>
              <ThemedText type="hint">
                暂无课程——先去「AI 创作」用 B 站链接或文档生成一门，计划才能对照章节来排。
              </ThemedText>
              <Button
                small
                kind="soft"
                title="去「AI 创作」导入 / 生成课程"
                onPress={() => openTab('/(tabs)/ai-create')}
              />
              <Button
                small
                kind="soft"
                title="或去「探索」加入公开课程"
                onPress={() => openTab('/(tabs)/explore')}
              />
            </>
          )
        }
      </Loaded>
      {isAwaited(courses) ? null : (
        <Button kind="soft" title="制定新计划" onPress={() => openPath('/study-plan-board/create')} />
      )}
    </View>
  );
}

/**
 * The strip's margin of -16 cancels the page padding, so chips scroll to the screen's edges, while
 * the 16 inside `chips` lines the first one up with the text. In a plan's head the title shrinks
 * and the status pill doesn't, so a long name can't squeeze the pill.
 */
const styles = StyleSheet.create({
  page: { gap: 12, padding: 16 },
  plan: { flexDirection: 'row' },
  active: {
    borderWidth: 1,
    borderColor: 'rgba(34,197,94,0.45)',
    boxShadow: '0 4px 12px rgba(34,197,94,0.16)',
  },
  main: { flex: 1, gap: 8, padding: 14, paddingRight: 4 },
  head: { flexDirection: 'row', alignItems: 'flex-start', gap: 8 },
  title: { flexShrink: 1 },
  status: { flexShrink: 0 },
  courses: { gap: 10, paddingTop: 12 },
  strip: { marginHorizontal: -16 },
  chips: { gap: 8, paddingHorizontal: 16 },
});
