import { useNavigationContainerRef, usePathname } from 'expo-router';
import { useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useIsLeaving } from '@/lib/turns';
import { useHasTime } from '@/lib/use-has-time';
import { DOUBLE_PRESS, useStayed } from '@/lib/use-stayed';

/**
 * Takes the second of two quick presses. What opened a screen, or went back, would have it hit whatever lies there
 * now; what is just leaving would let it through to what lies beneath.
 */
export function PressGuard() {
  const hasTime = useHasTime();
  // The first screen has been opened by no press.
  const isNew = !useStayed(DOUBLE_PRESS, `${usePathname()} ${useVisit()}`) && hasTime;
  const isLeaving = useIsLeaving();
  return isNew || isLeaving ? (
    <View onStartShouldSetResponder={() => true} style={StyleSheet.absoluteFill} />
  ) : null;
}

/** Tells a step within a page from the one before, which has the same path. */
function useVisit() {
  const navigation = useNavigationContainerRef();
  const [visit, show] = useState<string>();
  useEffect(
    () =>
      navigation.addListener('state', () => {
        const route = navigation.getCurrentRoute() as { key: string } | undefined;
        show(route?.key);
      }),
    [navigation],
  );
  return visit;
}
