import { useNavigation } from 'expo-router';
import { useEffect, useEffectEvent, useRef, useState } from 'react';
import type { View } from 'react-native';
import { showOnce } from '@/lib/show-once';
import { useAskedOnce } from './use-asked-once';

const UNTIL_SETTLED = 48;

/** Whether a newcomer is shown the lesson to begin with: once ever, or when the screen before asks for it. */
export function useFirstLessonTip(isDue: boolean) {
  const { isAsked, takeOut } = useAskedOnce('onboardingTour');
  const navigation = useNavigation();
  const [isShown, show] = useState(false);
  const [revision, setRevision] = useState(0);
  const row = useRef<View>(null);
  const settling = useRef<ReturnType<typeof setTimeout>>(undefined);
  const hasDecided = useRef(false);

  const forget = useEffectEvent(takeOut);
  const appear = useEffectEvent(() => show(navigation.isFocused()));
  useEffect(() => {
    if (!isDue || hasDecided.current) return;
    hasDecided.current = true;
    if (isAsked) forget();
    return showOnce({ key: 'course.onboardingTour.v1', after: 400, isAsked, appear: () => appear() });
  }, [isDue, isAsked]);

  return {
    isShown,
    hide: () => show(false),
    revision,
    /** Goes to the row of the lesson. */
    anchor: {
      ref: row,
      onLayout() {
        clearTimeout(settling.current);
        settling.current = setTimeout(() => setRevision((before) => before + 1), UNTIL_SETTLED);
      },
    },
    resolveAnchor: () => row.current,
  };
}
