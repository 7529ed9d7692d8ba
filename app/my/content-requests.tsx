import { Redirect } from 'expo-router';
import { ContentRequestsPanel } from '@/components/requests/ContentRequestsPanel';
import { Screen } from '@/components/ui';
import { IS_ANDROID_TEMP } from '@/lib/build';
import { HOME } from '@/lib/navigation';
import { useTextParam } from '@/lib/route-params';

export default function ContentRequestsScreen() {
  const preset = useTextParam('preset');
  if (IS_ANDROID_TEMP) return <Redirect href={HOME} />;
  return (
    <Screen title="需求广场">
      <ContentRequestsPanel preset={preset} />
    </Screen>
  );
}
