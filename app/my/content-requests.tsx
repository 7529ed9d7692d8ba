import { ContentRequestsPanel } from '@/components/requests/ContentRequestsPanel';
import { Screen } from '@/components/ui';
import { useTextParam } from '@/lib/route-params';

export default function ContentRequestsScreen() {
  const preset = useTextParam('preset');
  return (
    <Screen title="需求广场">
      <ContentRequestsPanel preset={preset} />
    </Screen>
  );
}
