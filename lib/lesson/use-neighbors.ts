/*
 * Finds the contents around the one on screen and opens them in its place. The loaded lesson feeds
 * both sides: its steps give the neighbours, and its ids and bank links let `placeOf` choose the
 * screen. Until it has loaded, there are no neighbours.
 */
import { type Href, router, useNavigation } from 'expo-router';
import { getCourseNode, getNodeBankLinks } from '@/lib/api/courses';
import { useLoad } from '@/lib/load';
import { useBusy } from '@/lib/use-busy';
import { placeOf } from './opening';
import { findSiblings, type Step, stepsOf } from './steps';

export type Neighbors = NonNullable<ReturnType<typeof useNeighbors>>;

/** What stands before and after a content in its lesson; null where nothing does. */
export function useNeighbors(lessonId: number | null, contentId: number | null) {
  const { data: node } = useLoad(getCourseNode, lessonId && { node_id: lessonId });
  const navigation = useNavigation();
  const { busy, run: dispatchNodeItem } = useBusy(
    async (step: Step) => {
      if (!node) return;
      const { id, title, course_id: courseId } = node;
      const bankLinks = await getNodeBankLinks.quietly({ node_id: id });
      // Neighbours have a `content_id`, so `placeOf` never reaches the branch that reads
      // `courseTitle` and `source`.
      const place = await placeOf(step, { id, title, courseId, courseTitle: '', source: '', bankLinks });
      // The user may have left during the requests; replacing the route then would disturb another
      // screen.
      if (place && navigation.isFocused())
        router.replace({ pathname: place.path, params: place.params } as Href);
    },
    { failed: '打开失败' },
  );
  const { previous, next } = findSiblings(stepsOf(node ?? {}), contentId);
  return previous || next ? { previous, next, busy, onPress: dispatchNodeItem } : null;
}
