import { ScheduleEditor } from '@/components/calendar/ScheduleEditor';
import { useIdParam, useTextParam } from '@/lib/route-params';

export default function ScheduleEditorPage() {
  return <ScheduleEditor date={useTextParam('date')} id={useIdParam('scheduleId')} />;
}
