/*
 * Lays a pulsing border over its children while active. The ring is mounted only for that time, so
 * its effect starts the loop on mounting and stops it on unmounting.
 */
import { type ReactNode, useEffect, useState } from 'react';
import { Animated, StyleSheet, View } from 'react-native';
import { usePracticeLook } from '@/lib/practice/look';

/** Rings what is being read aloud. */
export const SpeechBreathingWrap = ({ active, children }: { active: boolean; children: ReactNode }) => (
  <View>
    {children}
    {active ? <Ring /> : null}
  </View>
);

function Ring() {
  const { themePrimary } = usePracticeLook();
  // The lazy initializer keeps one animated value across renders, so a new render does not restart
  // the pulse.
  const [opacity] = useState(() => new Animated.Value(0.35));
  useEffect(() => {
    const breathe = (toValue: number) =>
      Animated.timing(opacity, { toValue, duration: 850, useNativeDriver: true });
    // Each round goes from 0.35 to 1 and back in 1.7 seconds, ending where it began, so the loop
    // has no jump.
    const pulse = Animated.loop(Animated.sequence([breathe(1), breathe(0.35)]));
    pulse.start();
    return () => pulse.stop();
  }, [opacity]);
  return <Animated.View style={[styles.ring, { borderColor: themePrimary, opacity }]} />;
}

const styles = StyleSheet.create({
  ring: {
    position: 'absolute',
    top: -2,
    bottom: -2,
    left: -4,
    right: -4,
    borderWidth: 2,
    borderRadius: 12,
    pointerEvents: 'none',
  },
});
