import { NewEpisodePage } from '@/components/channels/EpisodeForm';
import { Missing, Screen } from '@/components/ui';
import { useIdParam } from '@/lib/route-params';

export default function NewChannelEpisodeScreen() {
  const id = useIdParam('id');
  if (id) return <NewEpisodePage key={id} channelId={id} />;
  return (
    <Screen title="发布资料合集">
      <Missing title="无效频道" />
    </Screen>
  );
}
