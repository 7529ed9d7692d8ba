import { EpisodePage } from '@/components/channels/EpisodePage';
import { Missing, Screen } from '@/components/ui';
import { useIdParam } from '@/lib/route-params';

export default function ChannelEpisodeDetailScreen() {
  const channelId = useIdParam('id');
  const batchId = useIdParam('batchId');
  if (channelId && batchId) return <EpisodePage key={batchId} channelId={channelId} batchId={batchId} />;
  return (
    <Screen title="期次详情">
      <Missing title="期次不存在" />
    </Screen>
  );
}
