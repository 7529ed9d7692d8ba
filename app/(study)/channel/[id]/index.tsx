import { ChannelPage } from '@/components/channels/ChannelPage';
import { Missing, Screen } from '@/components/ui';
import { useIdParam } from '@/lib/route-params';

export default function ChannelDetailScreen() {
  const id = useIdParam('id');
  if (id) return <ChannelPage key={id} id={id} />;
  return (
    <Screen title="频道">
      <Missing title="无效 ID" />
    </Screen>
  );
}
