import { FlatList, StyleSheet } from 'react-native';
import { Card, ListRow, Loaded, Screen, usePullToRefresh } from '@/components/ui';
import { planTemplateApi } from '@/lib/api/plan-templates';
import { openStudyPlanBoard } from '@/lib/launchers/chats';
import { useLoad } from '@/lib/load';
import { TemplateCard } from './TemplateCard';

/** All public plans. */
export function PlanMarket() {
  const load = useLoad(planTemplateApi.listScheduleTemplatesMarket, { limit: 50 });
  const refreshControl = usePullToRefresh(load.reload);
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
              <Card>
                <ListRow
                  icon="calendar-outline"
                  title="返回我的学习计划"
                  subtitle="按课程制定、查看草稿请从这里进入"
                  onPress={openStudyPlanBoard}
                />
              </Card>
            }
          />
        )}
      </Loaded>
    </Screen>
  );
}

const styles = StyleSheet.create({ page: { gap: 12, padding: 16 } });
