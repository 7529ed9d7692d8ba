import { ChannelsPage } from '@/components/channels/ChannelsPage';

export default function ChannelsScreen() {
  return <ChannelsPage />;
}
