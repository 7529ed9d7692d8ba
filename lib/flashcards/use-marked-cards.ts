import { useVisible } from '@/lib/hidden-content';
import { useLoad } from '@/lib/load';
import type { CardMark } from './card-marks';

/** The cards with this mark, in one deck or in all. */
export function useMarkedCards({ load: read }: CardMark, contentId?: number) {
  const visible = useVisible();
  const load = useLoad(read, { content_id: contentId });
  return { ...load, data: load.data && visible(load.data, 'flashcard') };
}
