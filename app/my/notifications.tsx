import { NotificationsPage } from '@/components/notifications/NotificationsPage';
import { useTextParam } from '@/lib/route-params';

export default function NotificationsScreen() {
  return <NotificationsPage asked={useTextParam('tab')} />;
}
