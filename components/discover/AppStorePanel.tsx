import { EmptyState } from '@/components/ui';

export const AppStorePanel = () => (
  <EmptyState icon="construct-outline" title="敬请期待" description="这里的内容正在准备中。" />
);
