import { useNavigation } from 'expo-router';
import { useEffect, useEffectEvent } from 'react';
import { DayTimelinePage } from '@/components/calendar/DayTimelinePage';
import { openScheduleEditor } from '@/lib/calendar/targets';
import { formatDateKeyLocal } from '@/lib/days';
import { useTextParam } from '@/lib/route-params';

export default function CalendarTimelineScreen() {
  const date = useTextParam('date');
  const opensEditor = useTextParam('openScheduleEditor') === '1';
  const navigation = useNavigation<{ setParams: (params: Record<string, undefined>) => void }>();
  const open = useEffectEvent(() => {
    // Coming back doesn't open it again.
    navigation.setParams({ openScheduleEditor: undefined });
    openScheduleEditor(date || formatDateKeyLocal(new Date()));
  });
  useEffect(() => {
    if (opensEditor) open();
  }, [opensEditor]);
  return <DayTimelinePage asked={date} />;
}
