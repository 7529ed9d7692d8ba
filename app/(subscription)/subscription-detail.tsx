import { Redirect } from 'expo-router';
import { ArticlePage } from '@/components/articles/ArticlePage';
import { IS_ANDROID_TEMP } from '@/lib/build';
import { HOME } from '@/lib/navigation';
import { useIdParam, useTextParam } from '@/lib/route-params';

export default function SubscriptionDetailScreen() {
  const id = useIdParam('id');
  const data = useTextParam('data');
  return IS_ANDROID_TEMP ? <Redirect href={HOME} /> : <ArticlePage key={id} id={id} data={data} />;
}
