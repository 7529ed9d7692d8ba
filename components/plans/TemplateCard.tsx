/*
 * Shows one public plan template as a card, and a tap anywhere on it opens the template's detail
 * page by id. It loads nothing and keeps no state: all it shows is worked out from the template
 * passed in, with fallback texts for what is missing.
 */
import { StyleSheet, View } from 'react-native';
import { Card, Pill, Tap, ThemedText } from '@/components/ui';
import type { ScheduleTemplate } from '@/lib/api/plan-templates';
import { courseIdsIn } from '@/lib/calendar/templates';
import { openPath } from '@/lib/navigation';
import { formatDurationDays } from '@/lib/plans/texts';
import { usePalette } from '@/lib/theme/use-theme';
import { Facts } from './Facts';

/** A public plan, to look at and to take over. */
export function TemplateCard({ template, inDays }: { template: ScheduleTemplate; inDays?: boolean }) {
  const { id, title, description, duration_days, clone_count, is_official, target_audience } = template;
  const { accentText, softBackground, mutedIcon, pageBackground } = usePalette();
  // Used twice below: an empty duration is filtered out of the hint line, so no stray ' · ' is
  // left, and stays empty in the facts, so '约' never stands alone. With `inDays` the hint shows
  // plain days instead, where '30' gives '30 天' and null or unreadable text gives '0 天', not NaN.
  const duration = formatDurationDays(duration_days);
  // Only the number of course ids found in the description is needed; zero gives an empty text,
  // not a count of 0.
  const courses = courseIdsIn(description).length;
  return (
    <Card>
      <Tap label={title} onPress={() => openPath('/plan-market/[id]', { id })} style={styles.card}>
        <ThemedText type="heading" numberOfLines={2}>
          {title.trim() || '学习计划'}
        </ThemedText>
        <View style={styles.row}>
          {is_official ? (
            <Pill label="官方" color={accentText} fill={softBackground} />
          ) : (
            <Pill label="精选" color={mutedIcon} fill={pageBackground} />
          )}
          <ThemedText type="hint">
            {[inDays ? `${Number(duration_days) || 0} 天` : duration, `已应用 ${clone_count} 次`]
              .filter(Boolean)
              .join(' · ')}
          </ThemedText>
        </View>
        <Facts
          facts={[
            ['目标', description, '（暂无简介）'],
            ['预计学习时间', duration && `约 ${duration}`, '时长待定'],
            [
              '关联课程',
              courses ? `已识别 ${courses} 门站内课程，详情可查看` : '',
              '点击查看详情了解涉及内容',
            ],
            ['适合人群', target_audience, '暂未填写（待 AI 生成）'],
          ]}
        />
      </Tap>
    </Card>
  );
}

/**
 * The padding belongs to the Tap, not to the Card around it, so the margin around the text answers
 * to touch as well.
 */
const styles = StyleSheet.create({
  card: { gap: 8, padding: 14 },
  row: { flexDirection: 'row', alignItems: 'center', gap: 8 },
});
