import { EditChannelPage } from '@/components/channels/EditChannelPage';
import { Missing, Screen } from '@/components/ui';
import { useIdParam } from '@/lib/route-params';

export default function ChannelEditScreen() {
  const id = useIdParam('id');
  if (id) return <EditChannelPage key={id} id={id} />;
  return (
    <Screen title="编辑频道">
      <Missing title="无效频道" />
    </Screen>
  );
}
