/*
 * Shows coming exams as a row of cards that scrolls sideways, each with the days left and a star
 * to follow its series. The events come from the parent, while which series are followed is loaded
 * here and matched by series id. A tap on the star changes the loaded list at once, then sends the
 * request, and puts the old value back if that fails. On success the other exam calendar loads are
 * refreshed, as they depend on what is followed.
 */
import { ScrollView, StyleSheet, View } from 'react-native';
import { Card, IconButton, Settled, ThemedText } from '@/components/ui';
import { type ExamCalendarEvent, examCalendarApi } from '@/lib/api/exam-calendar';
import { examKindLabel } from '@/lib/calendar/exams';
import { daysToGo } from '@/lib/calendar/month';
import { reloadShown, useLoad } from '@/lib/load';
import { signedInFirst } from '@/lib/sign-in/signed-in-first';
import { usePalette } from '@/lib/theme/use-theme';
import { useBusy } from '@/lib/use-busy';
import { useNow } from '@/lib/use-now';

type Props = { title: string; events: ExamCalendarEvent[] };

/** The exams that are next, each of which can be followed. */
export function UpcomingExams({ title, events }: Props) {
  // Loaded once for the whole row instead of in each card, so that cards of the same series share
  // one answer.
  const series = useLoad(examCalendarApi.series);
  const followed = new Set(series.data?.filter(({ is_followed }) => is_followed).map(({ id }) => id));
  // Replaces the flag in the loaded list without a request. As it goes by series id, two cards of
  // one series change their stars together.
  const show = (id: number, is_followed: boolean) =>
    series.change((list) => list.map((one) => (one.id === id ? { ...one, is_followed } : one)));
  return (
    <Card style={styles.card}>
      <ThemedText type="heading">{title}</ThemedText>
      <ScrollView horizontal showsHorizontalScrollIndicator={false} contentContainerStyle={styles.row}>
        {events.map((event) => (
          <Exam
            key={`${event.milestone_id}-${event.series_id}`}
            event={event}
            isFollowed={series.data && followed.has(event.series_id)}
            show={(is) => show(event.series_id, is)}
          />
        ))}
      </ScrollView>
    </Card>
  );
}

type ExamProps = {
  event: ExamCalendarEvent /** Not known yet, it can't be changed. */;
  isFollowed?: boolean;
  /**
   * Changes what is displayed and nothing on the server; the request is up to the card.
   */
  show: (isFollowed: boolean) => unknown;
};

/**
 * The star is left out until isFollowed is known, and also for a series whose id isn't above 0.
 */
function Exam({ event, isFollowed, show }: ExamProps) {
  const { series_id, series_icon, series_name, kind, season_label, start_date, is_confirmed } = event;
  const { pageBackground, mutedIcon } = usePalette();
  const now = useNow();
  // isFollowed keeps the value from the render in which the star was tapped, even after show has
  // changed the list. That is why the lines below can still use it to choose the request and to
  // undo the change.
  const following = useBusy(
    async () => {
      // Comes before anything is changed, so a user who doesn't sign in sees no star flicker and
      // no request is sent.
      if (!(await signedInFirst('登录后即可关注', '关注的考试会出现在你的日历里。'))) return;
      // If the series was not followed, the star fills here, before the server has answered.
      show(!isFollowed);
      try {
        await (isFollowed ? examCalendarApi.unfollow : examCalendarApi.follow)({ series_id });
      } catch (error) {
        // Puts back the value from before the tap. Boolean is there for the type, which allows
        // undefined.
        show(Boolean(isFollowed));
        // Thrown on so that useBusy learns of the failure and can report it; swallowed here, the
        // star would jump back without a word. It also skips the reloads below.
        throw error;
      }
      // The dots, the list and the day all follow from what is followed.
      for (const load of [examCalendarApi.month, examCalendarApi.day, examCalendarApi.upcoming])
        reloadShown(load);
    },
    { failed: '操作失败' },
  );
  return (
    <View style={[styles.exam, { backgroundColor: pageBackground }]}>
      <View style={styles.top}>
        <ThemedText style={styles.icon}>{series_icon}</ThemedText>
        {series_id > 0 && isFollowed !== undefined ? (
          <Settled style={null} shows={isFollowed}>
            <IconButton
              icon={isFollowed ? 'star' : 'star-outline'}
              label={`${isFollowed ? '取消关注' : '关注'}，${series_name}`}
              color={isFollowed ? '#f59e0b' : mutedIcon}
              busy={following.busy}
              onPress={following.run}
            />
          </Settled>
        ) : null}
      </View>
      <ThemedText numberOfLines={2} style={styles.name}>
        {series_name}
      </ThemedText>
      <ThemedText type="hint" numberOfLines={1}>
        {examKindLabel(kind)} · {season_label}
      </ThemedText>
      <ThemedText type="link" style={styles.days}>
        {daysToGo(start_date ?? '', now)}
      </ThemedText>
      <ThemedText type="hint">
        {start_date}
        {is_confirmed === false ? '（暂定）' : ''}
      </ThemedText>
    </View>
  );
}

/**
 * The top row has a fixed height, so a card without a star is as tall there as one with it, and
 * the names stay level.
 */
const styles = StyleSheet.create({
  card: { gap: 10, padding: 14 },
  row: { gap: 10 },
  exam: { width: 160, gap: 2, borderRadius: 12, padding: 12 },
  top: { height: 34, flexDirection: 'row', justifyContent: 'space-between' },
  icon: { fontSize: 24, lineHeight: 32 },
  name: { fontSize: 14, fontWeight: '600' },
  days: { fontSize: 15, fontWeight: '700' },
});
