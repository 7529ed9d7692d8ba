import { EntryReader } from '@/components/channels/EntryReader';
import { Missing, Screen } from '@/components/ui';
import { useIdParam } from '@/lib/route-params';

export default function ChannelEntryScreen() {
  const channelId = useIdParam('id');
  const batchId = useIdParam('batchId');
  const itemId = useIdParam('itemId');
  if (channelId && batchId && itemId)
    return <EntryReader channelId={channelId} batchId={batchId} itemId={itemId} />;
  return (
    <Screen title="公告详情">
      <Missing title="参数缺失" />
    </Screen>
  );
}
