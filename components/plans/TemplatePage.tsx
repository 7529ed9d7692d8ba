/*
 * Shows one public plan template in full and lets the learner take it over as a plan of their own.
 * The detail is loaded by id and passed through readTemplate, whose summary, courses and steps
 * fill the page from top to bottom. The button at the foot runs the joining: sign-in, request,
 * refresh of the plan list, then a move to the new plan.
 */
import { router, useNavigation } from 'expo-router';
import { useState } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { Button, Card, FoldableText, ListRow, Loaded, Pill, Screen, Tap, ThemedText } from '@/components/ui';
import { planTemplateApi } from '@/lib/api/plan-templates';
import { studyPlanBoardApi } from '@/lib/api/study-plans';
import { reloadShown, useLoad } from '@/lib/load';
import { openPath } from '@/lib/navigation';
import { readTemplate } from '@/lib/plans/template';
import { signedInFirst } from '@/lib/sign-in/signed-in-first';
import { usePalette } from '@/lib/theme/use-theme';
import { useBusy } from '@/lib/use-busy';

/**
 * Each must be a six-digit hex colour, because Step appends two more digits to it as the opacity
 * of the pill's fill.
 */
const COLORS = ['#4E6EF5', '#0f766e', '#b45309', '#a855f7', '#0369a1', '#dc2626'];

/** A public plan to read through, and to take over. */
export function TemplatePage({ id }: { id: number }) {
  const { accentText, softBackground } = usePalette();
  const navigation = useNavigation();
  // Held by the page and not inside the loaded content, so the course list stays folded or open
  // when the detail is loaded again.
  const [isOpen, setOpen] = useState(true);
  const load = useLoad(planTemplateApi.getScheduleTemplateDetail, { template_id: id });
  // The order matters: the list can only show the new plan once the request has made it, and the
  // page to open is known only from the answer. If the request throws, neither the refresh nor the
  // move happens.
  const joining = useBusy(
    async () => {
      // Without a sign-in the action returns normally, so it ends without counting as a failed
      // join.
      if (!(await signedInFirst('需要登录', '请先登录后再加入我的计划。'))) return;
      const { plan_id } = await planTemplateApi.joinTemplateAsPlan({ template_id: id });
      // Names the same list function that PlansHub loads its plans by, so a list already on screen
      // beneath this page can pick up the new plan.
      reloadShown(studyPlanBoardApi.list);
      // The learner may have left while the request ran, and a late answer must not pull them away
      // from where they are now. `replace` puts the plan in this page's place, so going back
      // doesn't lead to the template again.
      if (navigation.isFocused())
        router.replace({ pathname: '/study-plan-board/[id]', params: { id: plan_id } });
    },
    { failed: '加入失败' },
  );
  // The join button appears only once there is detail data, so a template that hasn't loaded can't
  // be joined from here.
  return (
    <Screen
      title="计划详情"
      foot={load.data ? <Button title="加入学习" busy={joining.busy} onPress={joining.run} /> : null}
    >
      <Loaded whole load={load}>
        {(detail) => {
          const { steps, courses, summary } = readTemplate(detail);
          const { title, description } = detail.template;
          // Folding maps over an empty array, not the courses, so the header row stays in place
          // with its count and can be opened again. A template without courses gets no such card
          // at all.
          return (
            <ScrollView contentContainerStyle={styles.page}>
              <Card style={styles.card}>
                <ThemedText style={styles.title}>{title}</ThemedText>
                <View style={styles.row}>
                  {summary.map((fact) => (
                    <Pill key={fact} label={fact} color={accentText} fill={softBackground} />
                  ))}
                </View>
                {description?.trim() ? (
                  <FoldableText text={description.trim()} lines={4} style={styles.text} />
                ) : null}
              </Card>
              {courses.length ? (
                <Card>
                  <ListRow
                    title="涉及课程"
                    subtitle={isOpen ? '点击卡片查看课程' : `已折叠 · ${courses.length} 门`}
                    open={isOpen}
                    onPress={() => setOpen(!isOpen)}
                  />
                  {(isOpen ? courses : []).map((course) => (
                    <ListRow
                      key={course.id}
                      divided
                      icon="library-outline"
                      title={course.title}
                      subtitle="查看课程"
                      onPress={() => openPath('/course/[id]', { id: course.id })}
                    />
                  ))}
                </Card>
              ) : null}
              <View>
                <ThemedText type="heading">按步骤通读</ThemedText>
                <ThemedText type="hint">共 {steps.length} 步，按学习顺序展开</ThemedText>
              </View>
              {steps.map((step, place) => (
                <Step key={step.id} step={step} place={place} />
              ))}
              {steps.length ? null : <ThemedText type="hint">这条模板暂时没有具体任务</ThemedText>}
            </ScrollView>
          );
        }}
      </Loaded>
    </Screen>
  );
}

/**
 * The step's type is taken from what readTemplate returns, so a change there shows up here as a
 * type error.
 */
type StepProps = { step: ReturnType<typeof readTemplate>['steps'][number]; place: number };

function Step({ step: { title, subtitle, body, facts, courseId, tasks }, place }: StepProps) {
  // The colours repeat after six steps: place 6, shown as stage 7, gives 6 % 6 = 0 and the first
  // colour again. The remainder is always a valid index, so the empty string only satisfies the
  // type.
  const color = COLORS[place % COLORS.length] ?? '';
  // Facts are keyed by their own text and so need to differ within a step; tasks are keyed by id.
  // Subtitle, body and course link each drop out when empty.
  return (
    <Card style={styles.card}>
      <View style={styles.row}>
        <Pill label={`第 ${place + 1} 阶段`} color={color} fill={`${color}18`} />
        {facts.map((fact) => (
          <ThemedText key={fact} type="hint">
            {fact}
          </ThemedText>
        ))}
      </View>
      <ThemedText type="heading">{title}</ThemedText>
      {subtitle ? <ThemedText type="hint">{subtitle}</ThemedText> : null}
      {body ? <FoldableText text={body} lines={6} style={styles.text} /> : null}
      {tasks.map((task) => (
        <ThemedText key={task.id} type="hint">
          · {task.title}
        </ThemedText>
      ))}
      {courseId ? (
        <Tap onPress={() => openPath('/course/[id]', { id: courseId })}>
          <ThemedText type="link">查看关联课程（站内 ID {courseId}） ›</ThemedText>
        </Tap>
      ) : null}
    </Card>
  );
}

/**
 * `row` holds the summary pills as well as a step's facts, whose number varies, so it wraps
 * instead of running off the card.
 */
const styles = StyleSheet.create({
  page: { gap: 12, padding: 16 },
  card: { gap: 8, padding: 14 },
  title: { fontSize: 19, lineHeight: 27, fontWeight: '700' },
  row: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', gap: 8 },
  text: { fontSize: 14, lineHeight: 22 },
});
