import { useIdParam, useTextParam } from '@/lib/route-params';

/** A book of words, and the lesson from which it was opened. */
export type WordPlace = { contentId: number; nodeId: number | null; courseId: number | null };

/** What the screens of a book hand on to each other. */
export function useWordPlace() {
  const contentId = useIdParam('contentId');
  const title = useTextParam('title').trim();
  const nodeId = useIdParam('nodeId');
  const courseId = useIdParam('courseId');
  return { place: contentId ? { contentId, nodeId, courseId } : null, title };
}

export const paramsOf = ({ contentId, nodeId, courseId }: WordPlace, title: string) => ({
  ...{ contentId, title, nodeId: nodeId ?? undefined, courseId: courseId ?? undefined },
});
