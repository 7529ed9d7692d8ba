import type { Href } from 'expo-router';
import { useIdParam, useTextParam } from '@/lib/route-params';

/** A book of words under its title, where that is known, and the lesson from which it was opened. */
export type WordPlace = {
  contentId: number;
  title: string;
  nodeId: number | null;
  courseId: number | null;
};

/** What the screens of a book hand on to each other. */
export function useWordPlace(): WordPlace | null {
  const contentId = useIdParam('contentId');
  const title = useTextParam('title').trim();
  const nodeId = useIdParam('nodeId');
  const courseId = useIdParam('courseId');
  return contentId ? { contentId, title, nodeId, courseId } : null;
}

export const paramsOf = ({ contentId, title, nodeId, courseId }: WordPlace) => ({
  contentId,
  title,
  nodeId: nodeId ?? undefined,
  courseId: courseId ?? undefined,
});

export const bookAt = (place: WordPlace) =>
  ({ pathname: '/tools/word-memo/book/[contentId]', params: paramsOf(place) }) as Href;
