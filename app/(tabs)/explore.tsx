import { DiscoverPage } from '@/components/discover/DiscoverPage';
import { TabErrorBoundary } from '@/components/ui';

export default function StoreScreen() {
  return (
    <TabErrorBoundary tabName="explore">
      <DiscoverPage />
    </TabErrorBoundary>
  );
}
