import { Pill } from '@/components/ui';
import { openFeedItem } from '@/lib/home/open-row';
import type { LearningFeedRow } from '@/lib/home/rows';
import { useHasNew } from '@/lib/home/seen-contents';
import { LearningRow } from './LearningRow';

/** Something of the learner's own. */
export function FeedRow({ row }: { row: LearningFeedRow }) {
  const { title, badge, meta, hasStudied, item } = row;
  const isNew = useHasNew(item.kind === 'course' ? item.data : undefined);
  return (
    <LearningRow
      mark={row}
      title={title}
      beside={isNew ? <Pill label="新" color="#b45309" fill="#fffbeb" /> : null}
      badge={hasStudied ? undefined : badge}
      meta={meta}
      label={[title, isNew && '有新内容', badge, meta].filter(Boolean).join('，')}
      onPress={() => openFeedItem(item)}
    />
  );
}
