import { HelpCategoryPage } from '@/components/help/HelpCategoryPage';
import { useTextParam } from '@/lib/route-params';

export default function HelpCategoryArticlesScreen() {
  return <HelpCategoryPage slug={useTextParam('slug')} title={useTextParam('title')} />;
}
