import { AiCreatePage } from '@/components/ai-create/AiCreatePage';
import { TabErrorBoundary } from '@/components/ui';

export default function AICreateScreen() {
  return (
    <TabErrorBoundary tabName="ai-create">
      <AiCreatePage />
    </TabErrorBoundary>
  );
}
