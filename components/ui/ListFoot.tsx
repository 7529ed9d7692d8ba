import type { Pages } from '@/lib/load';
import { Button } from './Button';
import { Spinner } from './Spinner';

type Props = { load: Pick<Pages<unknown>, 'hasMore' | 'more' | 'moreFailed'> };

/** Stands below a list that grows as far as the learner scrolls. */
export function ListFoot({ load: { hasMore, more, moreFailed } }: Props) {
  if (moreFailed) return <Button kind="soft" title="加载失败，点此重试" onPress={more} />;
  return hasMore ? <Spinner style={{ padding: 16 }} /> : null;
}
