import { FeedbackPage } from '@/components/feedback/FeedbackPage';
import { WishPage } from '@/components/feedback/WishPage';
import { sceneOf } from '@/lib/help/scenes';
import { useTextParam } from '@/lib/route-params';

export default function FeedbackScreen() {
  const source = useTextParam('source');
  const text = useTextParam('draft').trim();
  if (source === 'discover_course' || source === 'discover_bank')
    return <WishPage key={source} source={source} />;
  const scene = sceneOf(source);
  // What is brought along comes from a scene.
  return <FeedbackPage source={scene ?? undefined} text={scene ? text : ''} />;
}
