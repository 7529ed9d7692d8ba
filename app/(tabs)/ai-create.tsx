import { Redirect } from 'expo-router';
import { AiCreatePage } from '@/components/ai-create/AiCreatePage';
import { TabErrorBoundary } from '@/components/ui';
import { IS_ANDROID_TEMP } from '@/lib/build';
import { HOME } from '@/lib/navigation';

export default function AICreateScreen() {
  if (IS_ANDROID_TEMP) return <Redirect href={HOME} />;
  return (
    <TabErrorBoundary tabName="ai-create">
      <AiCreatePage />
    </TabErrorBoundary>
  );
}
