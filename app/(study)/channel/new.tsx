import { NewChannelPage } from '@/components/channels/NewChannelPage';
import { useTextParam } from '@/lib/route-params';

export default function NewChannelScreen() {
  return <NewChannelPage kind={useTextParam('kind') === 'feed' ? 'feed' : 'column'} />;
}
