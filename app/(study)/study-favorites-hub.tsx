import { FavoritesHub } from '@/components/study-data/FavoritesHub';
import { useTextParam } from '@/lib/route-params';

export default function StudyFavoritesHubScreen() {
  return <FavoritesHub asked={useTextParam('tab')} />;
}
