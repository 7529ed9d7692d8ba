import { Pill } from '@/components/ui';
import { openFeedItem } from '@/lib/home/open-row';
import type { LearningFeedRow } from '@/lib/home/rows';
import { useHasNew } from '@/lib/home/seen-contents';
import { useTint } from '@/lib/theme/use-theme';
import { LearningRow } from './LearningRow';

const PICTURE = { color: '#8b5cf6', fill: '#ede9fe' };

type Props = { row: LearningFeedRow; isFirst: boolean };

/** Something of the learner's own. A picture that was made for them stands by its name, without a mark at the top. */
export function FeedRow({ row, isFirst }: Props) {
  const { kind, title, badge, meta, hasStudied, item } = row;
  const { color } = useTint(PICTURE);
  const isPicture = kind === 'created';
  const isNew = useHasNew(item.kind === 'course' ? item.data : undefined);
  return (
    <LearningRow
      mark={isPicture && isFirst ? undefined : row}
      title={title}
      beside={isNew ? <Pill label="新" color="#b45309" fill="#fffbeb" /> : null}
      badge={hasStudied ? undefined : badge}
      badgeColor={isPicture ? color : undefined}
      meta={meta}
      label={[title, isNew && '有新内容', badge, meta].filter(Boolean).join('，')}
      onPress={() => openFeedItem(item)}
    />
  );
}
