import { EditEpisodePage } from '@/components/channels/EpisodeForm';
import { Missing, Screen } from '@/components/ui';
import { useIdParam } from '@/lib/route-params';

export default function EditChannelEpisodeScreen() {
  const channelId = useIdParam('id');
  const batchId = useIdParam('batchId');
  if (channelId && batchId) return <EditEpisodePage key={batchId} channelId={channelId} batchId={batchId} />;
  return (
    <Screen title="修改本期">
      <Missing title="期次不存在" />
    </Screen>
  );
}
