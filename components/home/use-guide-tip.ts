import { useIsFocused } from 'expo-router';
import { useEffect, useEffectEvent, useRef, useState } from 'react';
import type { FlatList, View } from 'react-native';
import type { Course } from '@/lib/api/courses';
import { noteOpened } from '@/lib/home/seen-contents';
import { forgetGuide } from '@/lib/library/guide';
import { openPath } from '@/lib/navigation';
import { readAtOnce } from '@/lib/platform/read-at-once';
import { showOnce } from '@/lib/show-once';

const KEY = 'home.onboardingTour.v1';

/** Whether a newcomer is shown the course to begin with, which stands at that place of the list: once ever. */
export function useGuideTip(guide: Course | undefined, place: number) {
  const [isShown, show] = useState(false);
  const list = useRef<FlatList>(null);
  const row = useRef<View>(null);
  const id = guide?.id;
  const appear = useEffectEvent(() => {
    list.current?.scrollToIndex({ index: place, viewPosition: 0.3, animated: false });
    show(true);
  });
  const isFocused = useIsFocused();
  useEffect(() => {
    if (!id || !isFocused) return;
    return showOnce({ key: KEY, after: 500, appear: () => appear() });
  }, [id, isFocused]);
  return {
    isShown,
    list,
    row,
    rowKey: `study-${id}`,
    /** How many rows the list begins with, so that the one to point at is there. */
    leastRows: readAtOnce(KEY) ? 0 : place + 1,
    hide() {
      show(false);
      forgetGuide();
      list.current?.scrollToOffset({ offset: 0 });
    },
    start() {
      show(false);
      if (!guide) return;
      noteOpened(guide);
      openPath('/course/[id]', { id: guide.id, onboardingTour: '1' });
    },
  };
}
