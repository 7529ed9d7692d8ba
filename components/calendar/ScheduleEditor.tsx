/*
 * Edits one schedule entry, or creates one if no id is given. The outer component asks for a
 * signed-in user, Editor loads the courses and the entry and owns the form state, and Form draws
 * the fields and saves or deletes. Fields are kept as typed text, checked by objectionTo on
 * saving, and turned into what the API takes just before sending. After a successful save or
 * removal the month and list schedules are reloaded, and the editor is left for the calendar.
 */
import { useNavigation } from 'expo-router';
import { ScrollView, StyleSheet, View } from 'react-native';
import {
  Button,
  Card,
  ChipRow,
  Fields,
  ListRow,
  Loaded,
  Screen,
  SignedIn,
  TextField,
  ThemedText,
} from '@/components/ui';
import { type Course, courseApi } from '@/lib/api/courses';
import { type ScheduleEntry, scheduleApi } from '@/lib/api/schedules';
import { formatCnDate, formatTimePeriodLabel } from '@/lib/calendar/month';
import { alsoChanged, parseMinute, USUAL_MINUTES } from '@/lib/calendar/times';
import { parseIsoLocal } from '@/lib/days';
import { mayReplaceText } from '@/lib/library/use-changed-elsewhere';
import { reloadShown, useLoad } from '@/lib/load';
import { backTo, leaveFor } from '@/lib/navigation';
import { alert } from '@/lib/platform/dialog';
import { HomePreviewTheme } from '@/lib/theme/colors';
import { useBusy } from '@/lib/use-busy';
import { useRemoving } from '@/lib/use-removing';
import { onlyOf, useForm, useLeaving } from '@/lib/use-unsaved';

type Props = {
  /**
   * The day a new entry starts with. An existing entry shows its own date, and falls back to this
   * one if it has none.
   */
  date: string;
  /** Of the entry that is changed; none for a new one. */
  id: number | null;
};
/**
 * The state of the form, not of the API: times are text that may be half typed, and an empty
 * string stands for a time that isn't set.
 */
type Entered = {
  title: string;
  /** Until one is chosen, a new entry belongs to the first. */
  course_id?: number | null;
  scheduled_date: string;
  start_time: string;
  end_time: string;
  /** Until it is told, an entry takes the usual time, or what lies between its start and its end. */
  estimated_duration?: string | number;
  description: string;
};

/** Takes down what is to be done on a day, or changes it. */
export function ScheduleEditor({ date, id }: Props) {
  const title = id ? '编辑任务' : '新增任务';
  return (
    <SignedIn title={title}>
      <Editor date={date} id={id} title={title} />
    </SignedIn>
  );
}

/**
 * Holds the form state here and not in Form, because the back button of the screen needs it too,
 * to ask before unsaved input is dropped.
 */
function Editor({ date, id, title }: Props & { title: string }) {
  const courses = useLoad(courseApi.listCourses, { limit: 50, include_public: false });
  // With no id the parameters are null and the entry isn't waited for: the branch below then shows
  // an empty Form as soon as the courses are there.
  const entry = useLoad(scheduleApi.getSchedule.orThrow, id && { schedule_id: id }, { fresh: true });
  // The key carries the id, so the input for one entry is kept apart from that for another. All
  // new entries share the key "schedule new", whatever their date.
  const editing = useForm(`schedule ${id ?? 'new'}`, fieldsOf(entry.data, date));
  const leave = useLeaving('不保存这项任务？', editing, CALENDAR);
  return (
    <Screen title={title} onBack={leave ?? backTo(CALENDAR)}>
      <Loaded load={courses}>
        {(list) =>
          id ? (
            <Loaded whole load={entry}>
              {(shown) => shown && <Form entry={shown} courses={list} editing={editing} />}
            </Loaded>
          ) : (
            <Form courses={list} editing={editing} />
          )
        }
      </Loaded>
    </Screen>
  );
}

const CALENDAR = '/calendar';
/**
 * Cuts a time to hours and minutes: "08:30:00" becomes "08:30". A missing time becomes an empty
 * string, as the text fields need one.
 */
const clock = (time: string | null | undefined) => time?.slice(0, '08:30'.length) ?? '';
/**
 * course_id keeps two cases apart: undefined if there is no entry yet, which lets Form pick the
 * first course, and null for an entry without a course, which must stay without one. A duration of
 * 0 or null becomes undefined, so that the usual one is shown.
 */
const fieldsOf = (entry: ScheduleEntry | null | undefined, date: string): Entered => ({
  title: entry?.title ?? '',
  course_id: entry && (entry.course_id ?? null),
  scheduled_date: entry?.scheduled_date || date,
  start_time: clock(entry?.start_time),
  end_time: clock(entry?.end_time),
  estimated_duration: entry?.estimated_duration || undefined,
  description: entry?.description ?? '',
});
/**
 * Both views of the calendar data have to be refreshed, as an entry counts in the month as well as
 * in the list of its day.
 */
const reloadSchedules = () => {
  reloadShown(scheduleApi.getMonthSchedules.orThrow);
  reloadShown(scheduleApi.getSchedules.orThrow);
};

type FormProps = {
  entry?: ScheduleEntry;
  courses: Course[];
  editing: ReturnType<typeof useForm<Entered>>;
};

/**
 * Serves new and existing entries alike. The presence of entry decides between create and update,
 * and whether the delete button is shown.
 */
function Form({ entry, courses, editing: { form: fields, changed, put: change, letGo } }: FormProps) {
  const navigation = useNavigation();
  // These defaults replace undefined alone, so the null course of an existing entry survives. They
  // aren't written into the form state, which is why saving has to pass both values on explicitly.
  const { course_id = courses[0]?.id ?? null, estimated_duration = USUAL_MINUTES } = fields;
  const put = (name: keyof Entered) => (value: string) => change({ [name]: value });
  // Used for the times and the duration, since a change to one can move another. The zero is added
  // once the text is complete: "6:5" stays as it is, "6:50" becomes "06:50", and a duration such
  // as "45" has no colon and passes unchanged.
  const putTime = (name: 'start_time' | 'end_time' | 'estimated_duration') => (value: string) => {
    // A Chinese keyboard writes "23：30", and people "6:50".
    const typed = { [name]: value.replace('：', ':').replace(/^\d:\d\d$/, '0$&') };
    // alsoChanged gets the fields as they were before this keystroke, along with the new text. Its
    // result is spread last, so it wins if both name the same field.
    change({ ...typed, ...alsoChanged(fields, typed) });
  };
  // Shared by saving and deleting, and run after either has succeeded. The form is let go before
  // leaving, since what it held no longer counts as unsaved.
  const finish = () => {
    letGo();
    reloadSchedules();
    // By then the learner may have opened another page, which stays open.
    if (navigation.isFocused()) leaveFor(CALENDAR);
  };

  const saving = useBusy(
    async () => {
      // Entries that come from a plan may have no course.
      const isFree = Boolean(entry && !entry.course_id);
      // Checks the values with their defaults filled in. A new entry on which no course was tapped
      // thus passes with the first course, provided there is one.
      const reason = objectionTo({ ...fields, course_id, estimated_duration }, courses.length > 0, isFree);
      if (reason) return alert(...reason);
      // Cleared optional texts are sent as null, not as empty strings, and the duration becomes a
      // number, which the check above has made sure is greater than 0.
      const sent = {
        ...fields,
        course_id,
        title: fields.title.trim(),
        scheduled_date: fields.scheduled_date.trim(),
        start_time: fields.start_time.trim() || null,
        end_time: fields.end_time.trim() || null,
        estimated_duration: Number(estimated_duration),
        description: fields.description.trim() || null,
      };
      // The description is long text that may have been edited elsewhere in the meantime. If it
      // was changed here, the current one is fetched and compared with the one the form began
      // with. A refusal returns early, leaving the form open with its input.
      if (entry && 'description' in changed) {
        const now = await scheduleApi.getSchedule.orThrow({ schedule_id: entry.id });
        if (!(await mayReplaceText(entry.description ?? '', now?.description ?? ''))) return;
      }
      // An update is narrowed to the changed fields, so that values changed elsewhere aren't
      // overwritten by old ones from this form. A new entry needs all of them, and gets a colour
      // as well.
      if (entry)
        await scheduleApi.updateSchedule.orThrow({ schedule_id: entry.id, ...onlyOf(changed, sent) });
      else await scheduleApi.createSchedule.orThrow({ ...sent, color: HomePreviewTheme.primary });
      // Reached after the request has gone through. If it throws, the editor stays open with its
      // input and the failure message is shown.
      finish();
    },
    { failed: '保存失败' },
  );
  // The wording of the question and of the failure, together with the request itself, handed to
  // useRemoving as one. While it runs, saving is disabled, and the other way round.
  const removal = {
    title: '删除任务',
    message: '删除后不可恢复，确定继续吗？',
    remove: async () => entry && scheduleApi.deleteSchedule.orThrow({ schedule_id: entry.id }),
    otherwise: '未能删除该任务',
  };
  const deleting = useRemoving(removal, finish);

  // The first of the two that can be read as a time names the period of the day. If the start is
  // empty and the end is "21:30", the label comes from "21:30"; if neither can be read, the hint
  // says 未设置.
  const time = [fields.start_time, fields.end_time].find((one) => parseMinute(one) !== null);
  return (
    <ScrollView keyboardShouldPersistTaps="handled">
      <Fields busy={saving.busy} style={styles.page}>
        <TextField
          label="任务名称"
          placeholder="任务名称"
          most={100}
          value={fields.title}
          onChangeText={put('title')}
        />
        <View style={styles.field}>
          <ThemedText type="label">关联课程</ThemedText>
          {courses.length ? (
            <ChipRow
              filled
              inset={16}
              options={courses.map(({ id, title }) => ({ value: id, label: title }))}
              value={course_id}
              onChange={(course_id) => change({ course_id })}
            />
          ) : (
            <ThemedText type="hint">暂无课程，请先创建课程</ThemedText>
          )}
        </View>
        <Card>
          <ListRow title="重复" right={<ThemedText type="hint">不重复</ThemedText>} />
        </Card>
        <Card style={styles.card}>
          <TextField
            label="日期"
            hint={parseIsoLocal(fields.scheduled_date) ? formatCnDate(fields.scheduled_date) : undefined}
            placeholder="YYYY-MM-DD"
            most={10}
            value={fields.scheduled_date}
            onChangeText={put('scheduled_date')}
          />
          <View style={styles.row}>
            <View style={styles.half}>
              <TextField
                label="时间"
                placeholder="HH:MM 开始"
                most={5}
                value={fields.start_time}
                onChangeText={putTime('start_time')}
              />
            </View>
            <View style={styles.half}>
              <TextField
                label="结束时间"
                placeholder="选填 HH:MM"
                most={5}
                value={fields.end_time}
                onChangeText={putTime('end_time')}
              />
            </View>
          </View>
          <ThemedText type="hint">{time ? formatTimePeriodLabel(time) : '未设置'}</ThemedText>
          <TextField
            label="时长（分钟）"
            placeholder="分钟"
            inputMode="numeric"
            most={4}
            value={String(estimated_duration)}
            onChangeText={putTime('estimated_duration')}
          />
        </Card>
        <TextField
          multiline
          label="备注"
          placeholder="可选说明"
          most={1000}
          value={fields.description}
          onChangeText={put('description')}
        />
        <Button
          title="保存"
          busy={saving.busy}
          disabled={deleting.busy || !fields.title.trim()}
          onPress={saving.run}
        />
        {entry ? (
          <Button
            kind="danger"
            title="删除任务"
            busy={deleting.busy}
            disabled={saving.busy}
            onPress={deleting.run}
          />
        ) : null}
      </Fields>
    </ScrollView>
  );
}

/** Why an entry can't be saved like this, as a title and what to do. */
function objectionTo(fields: Entered, hasCourses: boolean, isFree: boolean): [string, string] | null {
  // The checks run in the order date, times, duration, course, and the first that fails is the one
  // reported.
  if (!parseIsoLocal(fields.scheduled_date.trim())) return ['日期格式错误', '请使用 YYYY-MM-DD'];
  // An empty time is allowed, as both are optional, but a half-typed one isn't.
  const isTime = (text: string) => !text.trim() || parseMinute(text) !== null;
  if (!isTime(fields.start_time) || !isTime(fields.end_time)) return ['时间格式错误', '请使用 HH:MM，或留空'];
  // Written as a negation to catch NaN too: "45" passes, while "0", an empty string and "abc" are
  // all turned down.
  if (!(Number(fields.estimated_duration) > 0)) return ['时长格式错误', '请输入大于 0 的分钟数'];
  // isFree lets an existing entry without a course be saved as it is. Otherwise the advice depends
  // on whether there is a course to choose at all.
  if (fields.course_id || isFree) return null;
  return hasCourses
    ? ['请选择课程', '任务必须关联一门课程']
    : ['暂时无法新增', '当前没有可关联的课程，请先创建一门课程'];
}

const styles = StyleSheet.create({
  page: { gap: 16, padding: 16 },
  field: { gap: 8 },
  card: { gap: 14, padding: 14 },
  row: { flexDirection: 'row', gap: 12 },
  half: { flex: 1 },
});
