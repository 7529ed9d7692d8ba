import { NewsPage } from '@/components/news/NewsPage';
import { Missing, Screen } from '@/components/ui';
import { useIdParam, useTextParam } from '@/lib/route-params';

export default function NewsDetailScreen() {
  const id = useIdParam('id');
  const title = useTextParam('title');
  if (id) return <NewsPage key={id} id={id} title={title} />;
  return (
    <Screen title="资讯详情">
      <Missing icon="alert-circle-outline" title="无效资讯 ID" />
    </Screen>
  );
}
