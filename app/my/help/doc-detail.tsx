import { HelpArticlePage } from '@/components/help/HelpArticlePage';
import { useTextParam } from '@/lib/route-params';

export default function DocDetailScreen() {
  return <HelpArticlePage slug={useTextParam('slug')} />;
}
