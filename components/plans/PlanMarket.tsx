/*
 * Lists the public plan templates as cards under a header that leads back to the learner's own
 * plans. One load feeds both the list and the pull to refresh, and each card gets its whole
 * template, so nothing more is fetched here per card.
 */
import { FlatList, StyleSheet, View } from 'react-native';
import { Card, ListRow, Loaded, Screen, ThemedText, usePullToRefresh } from '@/components/ui';
import { planTemplateApi } from '@/lib/api/plan-templates';
import { openStudyPlanBoard } from '@/lib/launchers/chats';
import { useLoad } from '@/lib/load';
import { TemplateCard } from './TemplateCard';

/** All public plans. */
export function PlanMarket() {
  // A single request with a limit of 50; the list asks for no further page when scrolled to its
  // end.
  const load = useLoad(planTemplateApi.listScheduleTemplatesMarket, { limit: 50 });
  const refreshControl = usePullToRefresh(load.reload);
  // The introduction is the list's header and not a sibling above it, so it scrolls away with the
  // cards. Ids are turned into strings because FlatList wants string keys.
  return (
    <Screen title="计划市场">
      <Loaded load={load} empty="暂无公开模板，请稍后再试。">
        {(templates) => (
          <FlatList
            data={templates}
            keyExtractor={({ id }) => String(id)}
            refreshControl={refreshControl}
            contentContainerStyle={styles.page}
            renderItem={({ item }) => <TemplateCard inDays template={item} />}
            ListHeaderComponent={
              <View style={styles.head}>
                <Card>
                  <ListRow
                    icon="calendar-outline"
                    title="返回我的学习计划"
                    subtitle="按课程或 AI 制定、查看草稿请从 Hub 进入"
                    subtitleLines={2}
                    onPress={openStudyPlanBoard}
                  />
                </Card>
                <ThemedText type="heading">公开模板</ThemedText>
                <ThemedText type="hint">
                  下方为可套用的学习计划模板；点卡片预览并按起始日应用到日历草稿。想自己用 AI
                  或与在学课程制定，请点上方返回 Hub。
                </ThemedText>
                <ThemedText type="heading">模板列表</ThemedText>
              </View>
            }
          />
        )}
      </Loaded>
    </Screen>
  );
}

const styles = StyleSheet.create({
  page: { gap: 12, padding: 16 },
  head: { gap: 8 },
});
