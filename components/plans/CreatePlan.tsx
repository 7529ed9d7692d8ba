/*
 * Collects a title, a mastery goal and a number of weeks in a form, behind sign-in. Submitting
 * takes two requests in a row: the first creates the plan, the second starts the writing of its
 * weeks under the id that came back. The plan's page then replaces this one, even when the second
 * request failed. The form's values live in useForm, which also tells useLeaving whether there is
 * something to lose.
 */
import { router, useNavigation } from 'expo-router';
import { ScrollView, StyleSheet, Text, View } from 'react-native';
import { Button, ChipRow, Fields, Pill, Screen, SignedIn, Tap, TextField, ThemedText } from '@/components/ui';
import { studyPlanBoardApi } from '@/lib/api/study-plans';
import { reloadShown } from '@/lib/load';
import { backTo } from '@/lib/navigation';
import { alertError } from '@/lib/platform/dialog';
import { usePalette } from '@/lib/theme/use-theme';
import { useBusy } from '@/lib/use-busy';
import { useForm, useLeaving } from '@/lib/use-unsaved';

/**
 * The percent identifies an option: it is the value kept in the form, the key of the list and the
 * mastery_pct that is sent.
 */
const MASTERY_OPTIONS = [
  { percent: 60, icon: '🌱', text: '建立概念印象', hint: '推荐第一轮' },
  { percent: 70, icon: '📖', text: '理解主要知识点' },
  { percent: 80, icon: '💪', text: '能独立解答常见题' },
  { percent: 90, icon: '🎯', text: '深度掌握，应对综合题' },
];
/**
 * Marks the chip for a length of one's own. It can share the number type with real lengths because
 * weeks never becomes 0.
 */
const OWN = 0;
const PLAN_LENGTH_OPTIONS = [
  { value: 2, label: '2 周' },
  { value: 4, label: '1 个月', line: '约 4 周' },
  { value: 8, label: '2 个月', line: '约 8 周' },
  { value: 12, label: '3 个月', line: '约 12 周' },
  { value: OWN, label: '自定义', line: '自己设置' },
];
const TITLE = '制定学习计划';
const HUB = '/study-plan-board';

/**
 * The values of the form. Here weeks is always the length that will be sent, however it was
 * chosen.
 */
type Wish = {
  title: string;
  mastery: number;
  weeks: number;
  /** The number of weeks as it is typed; null where a usual length is chosen. */
  own: string | null;
};
/**
 * Both numbers occur among the options above, so a fresh form has one mastery and one length
 * marked.
 */
const USUAL = { mastery: 60, weeks: 8, own: null };

type Props = { courseId: number | null; courseTitle: string };

/** Asks what a plan is for, how well and how soon; its weeks are written meanwhile. */
export const CreatePlan = (props: Props) => (
  <SignedIn title={TITLE}>
    <Form {...props} />
  </SignedIn>
);

function Form({ courseId, courseTitle }: Props) {
  const { accentText, softBackground } = usePalette();
  const navigation = useNavigation();
  // The key carries the course id, which sets the form of one course apart from that of another.
  // Without a course title the && leaves the title '', and the button stays disabled until one is
  // typed.
  const { form, put, isChanged, letGo } = useForm<Wish>(`plan for ${courseId}`, {
    ...USUAL,
    title: courseTitle && `${courseTitle} 学习计划`,
  });
  const { title, mastery, weeks, own } = form;
  const leave = useLeaving('不制定了？', { isChanged, letGo }, HUB);
  // Keeps only digits: "1a2" becomes "12" and 12 weeks. Number('') and Number('0') are both 0, so
  // || keeps the former weeks and a length of 0 is never sent.
  const takeOwn = (text: string) => {
    const digits = text.replace(/\D/g, '');
    // A field that is still empty leaves the length as it was.
    put({ own: digits, weeks: Number(digits) || weeks });
  };

  const creating = useBusy(
    async () => {
      // With a mastery of 70 the goal reads "每节内容掌握目标：70%（理解主要知识点）".
      const text = MASTERY_OPTIONS.find(({ percent }) => percent === mastery)?.text;
      const goal = `每节内容掌握目标：${mastery}%（${text}）`;
      const plan = { title: title.trim(), goal, total_weeks: weeks, course_id: courseId };
      // If this throws, nothing below runs, so the form keeps its values for another try.
      const { id } = await studyPlanBoardApi.create(plan);
      // Let go between the two requests, since what was typed is now kept in the plan. A failing
      // aiGenerate is caught below and still leads on to the plan, so nobody has to create it
      // twice.
      letGo();
      // The plan is there: its page tells when its weeks aren't being written, and can begin again.
      await studyPlanBoardApi
        .aiGenerate({ plan_id: id, mastery_pct: mastery })
        .catch((error: unknown) => alertError('生成失败', error));
      reloadShown(studyPlanBoardApi.list);
      // Replacing takes the form out of the history, so going back from the plan doesn't land on
      // it. Whoever has moved on to another screen meanwhile isn't pulled away.
      if (navigation.isFocused()) router.replace({ pathname: '/study-plan-board/[id]', params: { id } });
    },
    { failed: '创建失败' },
  );

  // Picking the last length chip sets own to '' and opens the field, while weeks stays as it was,
  // say 8, until a number is typed. Picking a usual length sets own to null, which hides the field
  // again.
  return (
    <Screen title={TITLE} onBack={leave ?? backTo(HUB)}>
      <ScrollView keyboardShouldPersistTaps="handled">
        <Fields busy={creating.busy} style={styles.page}>
          {courseTitle ? (
            <View style={styles.row}>
              <ThemedText type="label" style={styles.label}>
                关联课程
              </ThemedText>
              <Pill icon="book-outline" label={courseTitle} color={accentText} fill={softBackground} />
            </View>
          ) : null}
          <TextField
            label="计划名称"
            placeholder="给这份计划起个名字"
            most={80}
            value={title}
            onChangeText={(title) => put({ title })}
          />
          <ThemedText type="label" style={styles.label}>
            学习目标
          </ThemedText>
          <ThemedText type="hint">
            根据学习轮次，我们会调整计划强度。如果是第一轮的话，可能只需要打基础快速过。
          </ThemedText>
          <View role="radiogroup" style={styles.options}>
            {MASTERY_OPTIONS.map((option) => (
              <Mastery
                key={option.percent}
                option={option}
                isPicked={option.percent === mastery}
                onPress={() => put({ mastery: option.percent })}
              />
            ))}
          </View>
          <ThemedText type="label" style={styles.label}>
            计划时长
          </ThemedText>
          <ChipRow
            wrap
            options={PLAN_LENGTH_OPTIONS}
            value={own === null ? weeks : OWN}
            onChange={(length) => put(length === OWN ? { own: '' } : { own: null, weeks: length })}
          />
          {own !== null ? (
            <TextField
              label="周数"
              placeholder="输入周数"
              inputMode="numeric"
              most={3}
              value={own}
              onChangeText={takeOwn}
            />
          ) : null}
          <ThemedText type="hint">
            创建后进入计划详情，AI 会按照上面的目标和周数补充具体的阶段和每周任务。
          </ThemedText>
          <Button
            icon="checkmark-circle-outline"
            title="创建计划草稿"
            busy={creating.busy}
            disabled={!title.trim()}
            onPress={creating.run}
          />
        </Fields>
      </ScrollView>
    </Screen>
  );
}

/**
 * The option's type is read off the list itself. Only the first entry has a hint, so it may be
 * undefined here.
 */
type MasteryProps = { option: (typeof MASTERY_OPTIONS)[number]; isPicked: boolean; onPress: () => void };

function Mastery({ option: { percent, icon, text, hint }, isPicked, onPress }: MasteryProps) {
  // The palette's text colour is renamed because text already means the option's words.
  const { cardBackground, border, primary, text: ink, mutedIcon } = usePalette();
  const color = isPicked ? '#ffffff' : ink;
  return (
    <Tap
      role="radio"
      label={`${percent}%，${text}`}
      aria-checked={isPicked}
      onPress={onPress}
      style={[
        styles.option,
        { backgroundColor: isPicked ? primary : cardBackground, borderColor: isPicked ? primary : border },
      ]}
    >
      <Text style={styles.icon}>{icon}</Text>
      <Text style={[styles.percent, { color }]}>{percent}%</Text>
      <Text style={[styles.text, { color: isPicked ? color : mutedIcon }]}>{text}</Text>
      {hint ? <Text style={[styles.text, { color }]}>{hint}</Text> : null}
    </Tap>
  );
}

/**
 * Two options of 46% fit in a row beside the gap of 10 and a third doesn't, so the four stand two
 * by two and grow to fill the width.
 */
const styles = StyleSheet.create({
  page: { gap: 14, padding: 16 },
  row: { flexDirection: 'row', alignItems: 'center', gap: 10 },
  label: { flexShrink: 0 },
  options: { flexDirection: 'row', flexWrap: 'wrap', gap: 10 },
  option: {
    flexGrow: 1,
    flexBasis: '46%',
    alignItems: 'center',
    gap: 2,
    borderWidth: 1,
    borderRadius: 14,
    padding: 12,
  },
  icon: { fontSize: 22, lineHeight: 30 },
  percent: { fontSize: 17, fontWeight: '700' },
  text: { fontSize: 12, textAlign: 'center' },
});
