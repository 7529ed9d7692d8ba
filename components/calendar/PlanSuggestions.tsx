/*
 * Suggests a few plan templates from the market, each row leading to the page of its plan. Nothing
 * is drawn until the list has arrived, nor if it is empty or fails without data, so the place
 * simply stays blank.
 */
import { Card, ListRow } from '@/components/ui';
import { planTemplateApi } from '@/lib/api/plan-templates';
import { useLoad } from '@/lib/load';
import { openPath } from '@/lib/navigation';

const MOST = 5;

/** Plans that others have made, for a day on which there is nothing to do. */
export function PlanSuggestions() {
  // The subtitle built from this has two lines at most: the facts, with no more than two tags, and
  // the first line of the description. Empty parts are dropped, and so is a duration of 0.
  const { data } = useLoad(planTemplateApi.listScheduleTemplatesMarket, { limit: MOST });
  if (!data?.length) return null;
  return (
    <Card>
      <ListRow title="看看这些学习计划" icon="sparkles-outline" />
      {data.map(({ id, title, description, duration_days, is_official, category, tags }) => (
        <ListRow
          key={id}
          divided
          title={title}
          subtitle={[
            [
              duration_days && `${duration_days} 天`,
              is_official && '官方',
              category,
              ...(tags?.slice(0, 2) ?? []),
            ]
              .filter(Boolean)
              .join(' · '),
            description?.trim().split('\n')[0],
          ]
            .filter(Boolean)
            .join('\n')}
          subtitleLines={3}
          onPress={() => openPath('/plan-market/[id]', { id })}
        />
      ))}
    </Card>
  );
}
