import { ArticlePage } from '@/components/articles/ArticlePage';
import { useIdParam, useTextParam } from '@/lib/route-params';

export default function SubscriptionDetailScreen() {
  const id = useIdParam('id');
  const data = useTextParam('data');
  return <ArticlePage key={id} id={id} data={data} />;
}
