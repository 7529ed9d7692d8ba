import { CalendarPage } from '@/components/calendar/CalendarPage';
import { useTextParam } from '@/lib/route-params';

export default function CalendarScreen() {
  return <CalendarPage asked={useTextParam('mode')} date={useTextParam('date')} />;
}
