import { HomePage } from '@/components/home/HomePage';
import { TabErrorBoundary } from '@/components/ui';

export default function PreviewTabScreen() {
  return (
    <TabErrorBoundary tabName="preview">
      <HomePage />
    </TabErrorBoundary>
  );
}
