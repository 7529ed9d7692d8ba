import { EmptyState } from '@/components/ui';
import { exploreBanks } from '@/lib/question-bank/open-bank';

export const NoBanks = () => (
  <EmptyState
    icon="albums-outline"
    title="暂无题库"
    description="先去市场添加吧"
    ctaLabel="去市场探索"
    onCtaPress={exploreBanks}
  />
);
