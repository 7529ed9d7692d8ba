import { router } from 'expo-router';
import { EmptyState, Screen } from '@/components/ui';
import { HOME } from '@/lib/navigation';

export default function NotFoundScreen() {
  return (
    <Screen title="页面不存在">
      <EmptyState
        icon="compass-outline"
        title="没有找到这个页面"
        description="它可能已被移除，或链接有误。"
        ctaLabel="回到首页"
        onCtaPress={() => router.replace(HOME)}
      />
    </Screen>
  );
}
