/*
 * Shows an empty state whose single button goes back, with default wording that a caller can
 * replace piece by piece.
 */
import { EmptyState } from '@/components/ui';
import { goBack } from '@/lib/navigation';

type Props = { title?: string; description?: string };

export const MissingLesson = ({ title = '节点不存在', description = '可能已被删除或暂不可访问' }: Props) => (
  <EmptyState
    icon="folder-open-outline"
    title={title}
    description={description}
    ctaLabel="返回"
    onCtaPress={goBack}
  />
);
