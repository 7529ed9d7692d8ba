import { EmptyState, Screen } from '@/components/ui';
import { goBack } from '@/lib/navigation';

export default function WordMemoImportScreen() {
  return (
    <Screen title="导入词书">
      <EmptyState
        icon="cloud-upload-outline"
        title="敬请期待"
        description="第一阶段仅支持内置词书（如 CET-4）。自定义粘贴 / 文件导入将在后续版本开放。"
        ctaLabel="返回"
        onCtaPress={goBack}
      />
    </Screen>
  );
}
