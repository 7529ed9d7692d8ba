/*
 * Loads the study overview for a signed-in person and lays it out as a dashboard; a guest gets a
 * banner that leads to the landing page. One `now` goes into the query and into all calculations,
 * so both agree on which day is today. The page does the loading and refreshing, while `Dashboard`
 * holds the chosen range and derives figures, charts and hints from the loaded data without asking
 * the server again.
 */
import { useState } from 'react';
import { ScrollView, StyleSheet } from 'react-native';
import {
  Card,
  EmptyState,
  GuestLoginBanner,
  ListRow,
  Loaded,
  TabScreen,
  ThemedText,
  usePullToRefresh,
  WaitingCards,
} from '@/components/ui';
import { readAccount } from '@/lib/account';
import { type StudyOverview, studyRecordApi } from '@/lib/api/study-records';
import { formatDateKeyLocal } from '@/lib/days';
import { useLoad } from '@/lib/load';
import { openLanding, openPath, openTools } from '@/lib/navigation';
import { useIsGuest, usePerson } from '@/lib/person';
import { figuresOf, firstCountedDay, type RangeKind, twoWeeksOf } from '@/lib/study/statistics';
import { useNow } from '@/lib/use-now';
import { DailyMinutes } from './DailyMinutes';
import { HourDistribution } from './HourDistribution';
import { OverviewCard } from './OverviewCard';
import { ReviewTiles } from './ReviewTiles';
import { TopStudied } from './TopStudied';

/** How much was studied, and what waits to be reviewed. */
export function StudyDataPage() {
  // All hooks run before the split between guest and learner, because React needs them in the same
  // order on each render. Whether something is loaded is therefore decided by their arguments.
  const person = usePerson();
  const isGuest = useIsGuest();
  const now = useNow();
  // Days are counted on the learner's own calendar. JavaScript gives the offset as UTC minus local
  // time in minutes, so the sign is turned: in UTC+8 it is -480, and `ahead` becomes 480.
  const asked = {
    since: firstCountedDay(now),
    today: formatDateKeyLocal(now),
    ahead: -now.getTimezoneOffset(),
  };
  // `false` stands in for the query as long as there is no person.
  const overview = useLoad(studyRecordApi.getOverview, person ? asked : false, { keep: true });
  // The goal may have been set on another device.
  useLoad(readAccount, person ? undefined : false);
  // Pulling down reloads the overview only, not the account.
  const refreshControl = usePullToRefresh(overview.reload);
  return (
    <TabScreen title="数据与复习">
      {isGuest ? (
        <GuestLoginBanner
          description="登录后可查看学习数据、复习计划与个性化建议"
          onPress={openLanding}
          style={styles.guest}
        />
      ) : (
        <Loaded load={overview} waiting={<WaitingCards heights={[132, 196, 210]} />}>
          {(shown) => (
            <ScrollView refreshControl={refreshControl} contentContainerStyle={styles.page}>
              <Dashboard overview={shown} now={now} />
            </ScrollView>
          )}
        </Loaded>
      )}
    </TabScreen>
  );
}

/**
 * Mounted only once the overview is there, so the code below can rely on its fields.
 */
function Dashboard({ overview, now }: { overview: StudyOverview; now: Date }) {
  const { studied, schedule, banks, has_studied, has_courses } = overview;
  const [kind, setKind] = useState<RangeKind>('week');
  // Follows the chosen range and feeds the overview card, the hours and the top list. The goal's
  // minutes and the two-week chart are worked out separately from `studied`, so switching the
  // range leaves them alone.
  const figures = figuresOf(studied, kind, now);
  // The bank with the most wrong answers, and the smaller id on a tie: of id 9 with 5, id 7 with 5
  // and id 4 with 2, it is 7. `toSorted` returns a copy, so `banks` keeps its order for the next
  // line and for the picker in `ReviewTiles`.
  const weakest = banks.toSorted((one, other) => other.wrong - one.wrong || one.id - other.id)[0];
  const [first] = banks;
  // If even the weakest bank has no wrong answers, the first in the given order is used. Without
  // banks this is undefined and the card at the end is left out.
  const preview = weakest?.wrong ? weakest : first;
  // At most one of the two empty states appears, as they ask for opposite values of `has_courses`.
  // A learner without courses but with something scheduled sees neither.
  return (
    <>
      <ReviewTiles overview={overview} />
      <ThemedText type="hint">学习数据</ThemedText>
      <OverviewCard
        figures={figures}
        today={figuresOf(studied, 'day', now).minutes}
        schedule={schedule}
        kind={kind}
        onKind={setKind}
      />
      <DailyMinutes days={twoWeeksOf(studied, now)} />
      {!has_courses && !schedule.total ? (
        <EmptyState
          icon="library-outline"
          title="开始你的学习之旅"
          description="从首页创建课程，或在市场中探索公共内容"
          ctaLabel="去市场看看"
          onCtaPress={openTools}
        />
      ) : null}
      {has_courses && !has_studied ? (
        <EmptyState
          icon="bar-chart-outline"
          title="还没有学习记录"
          description="开始一节闪卡、题库或课程，数据将出现在这里"
          ctaLabel="去发现页逛逛"
          onCtaPress={openTools}
        />
      ) : null}
      <HourDistribution hours={figures.hours} />
      <TopStudied top={figures.top} />
      {preview ? (
        <Card>
          <ListRow
            icon="pie-chart-outline"
            title="考点掌握预览"
            subtitle="查看题库考点分布与薄弱项（优先错题较多的题库）"
            onPress={() => openPath('/question-bank/knowledge-distribution', { id: preview.id })}
          />
        </Card>
      ) : null}
    </>
  );
}

const styles = StyleSheet.create({
  page: { gap: 12, padding: 16, paddingBottom: 28 },
  guest: { margin: 16 },
});
