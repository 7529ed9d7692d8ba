/*
 * Darkens the screen around one element and puts a card beside it that explains it. The anchor's
 * frame is measured by a hook, and `placesFor` turns it into the hole, the card's place and the
 * arrow's. Until there is a frame, the whole screen is dark and the card stands without an arrow.
 * Pressing the hole or the card's main button calls `onPressTarget`, while the dark, the card's
 * skip button and closing the overlay call `onDismiss`.
 */
import { useEffect, useState } from 'react';
import { Animated, StyleSheet, View, type ViewStyle } from 'react-native';
import { Overlay, Tap, useScreenSize } from '@/components/ui';
import { placesFor } from '@/lib/coachmark';
import { type Tip, TipCard } from './TipCard';
import { type ResolveAnchor, useAnchorFrame } from './use-anchor-frame';

type GuideProps = Tip & {
  /** Gives what to point at, which may be there only later. */
  resolveAnchor: ResolveAnchor;
  /** Raised when that may have moved. */
  anchorLayoutRevision?: number;
};

/** Points a newcomer at one thing, around which the screen darkens. Whatever they answer has to hide it. */
export const OnboardingCoachmark = ({ visible, ...guide }: GuideProps & { visible: boolean }) => (
  <Overlay visible={visible} onClose={guide.onDismiss} label={guide.title} veil="transparent">
    <Guide {...guide} />
  </Overlay>
);

/**
 * Kept free between the hole and the card; the arrow sticks out into it.
 */
const GAP = 14;

function Guide({ resolveAnchor, anchorLayoutRevision = 0, ...tip }: GuideProps) {
  const screen = useScreenSize();
  const frame = useAnchorFrame(resolveAnchor, anchorLayoutRevision);
  // A plain function and not a component: defined as one in here, it would be a new type at every
  // render and its views would be mounted afresh. `tabIndex` of -1 keeps the dark pieces out of
  // the keyboard's tab order.
  const dark = (place: ViewStyle) => (
    <Tap label="关闭引导" tabIndex={-1} dim={1} onPress={tip.onDismiss} style={[styles.dark, place]} />
  );
  // Also the case when an anchor has gone out of sight, so the guide can still be answered.
  if (!frame)
    return (
      <>
        {dark({ inset: 0 })}
        <View style={styles.alone}>
          <TipCard {...tip} />
        </View>
      </>
    );

  const { hole, card, arrow } = placesFor(frame, screen);
  // Four dark pieces leave the hole open. For a hole at top 200, left 20, 100 wide and 40 high,
  // one covers down to 200, two lie beside it from 200 to 240, ending at 20 and starting at 120,
  // and the last begins at 240. A hole that starts above the screen, say at -8, gives the top
  // piece height 0.
  const beside = { top: hole.top, height: hole.height };
  const bottom = hole.top + hole.height;
  return (
    <>
      {dark({ top: 0, left: 0, right: 0, height: Math.max(0, hole.top) })}
      {dark({ ...beside, left: 0, width: hole.left })}
      {dark({ ...beside, left: hole.left + hole.width, right: 0 })}
      {dark({ top: bottom, left: 0, right: 0, bottom: 0 })}
      <View style={[styles.hole, hole, styles.clipped]}>
        <View style={styles.corners} />
      </View>
      <View style={[styles.hole, hole]}>
        <Pulse />
        <Tap label={tip.title} onPress={tip.onPressTarget} style={styles.target} />
      </View>
      {card.isAbove ? (
        <View style={[styles.above, { left: card.left, width: card.width, height: hole.top - GAP }]}>
          <TipCard {...tip} arrow={{ left: arrow, isBelow: true }} />
        </View>
      ) : (
        <View style={[styles.below, { left: card.left, width: card.width }]}>
          {/* Gives way where the card would leave the window. */}
          <View style={{ flexBasis: bottom + GAP, flexShrink: 1, pointerEvents: 'none' }} />
          <TipCard {...tip} arrow={{ left: arrow, isBelow: false }} />
        </View>
      )}
    </>
  );
}

/**
 * Swings forth and back in 1.8 seconds, from 15% to 70% opacity and from full size to 6% larger.
 * Only opacity and transform are animated, as the native driver can't animate layout.
 */
function Pulse() {
  // Made once by the initialiser, so a render of the guide doesn't start the swing over.
  const [phase] = useState(() => new Animated.Value(0));
  useEffect(() => {
    const swing = (toValue: number) =>
      // What waits for the phone to be idle doesn't wait for this.
      Animated.timing(phase, { toValue, duration: 900, isInteraction: false, useNativeDriver: true });
    const pulse = Animated.loop(Animated.sequence([swing(1), swing(0)]));
    pulse.start();
    return () => pulse.stop();
  }, [phase]);
  const opacity = phase.interpolate({ inputRange: [0, 1], outputRange: [0.15, 0.7] });
  const scale = phase.interpolate({ inputRange: [0, 1], outputRange: [1, 1.06] });
  return <Animated.View style={[styles.pulse, { opacity, transform: [{ scale }] }]} />;
}

const INDIGO = '#6366f1';
const VEIL = 'rgba(15, 23, 42, 0.45)';
/**
 * The corners are masked by a thick border: its outer radius is 34 and its width 20, which leaves
 * an inner radius of 14, the same as the target's. That view is clipped to the hole, whereas the
 * pulse reaches 6 beyond it and so sits in a second, unclipped one.
 */
const ROUND = 14;
const styles = StyleSheet.create({
  dark: { position: 'absolute', backgroundColor: VEIL },
  alone: { alignSelf: 'center', width: '100%', maxWidth: 352, paddingHorizontal: 16, paddingBottom: 32 },
  hole: { position: 'absolute' },
  clipped: { overflow: 'hidden', pointerEvents: 'none' },
  // Outside the round frame it is as dark as all around.
  corners: { position: 'absolute', inset: -20, borderWidth: 20, borderRadius: ROUND + 20, borderColor: VEIL },
  target: { flex: 1, borderRadius: ROUND, borderWidth: 3, borderColor: INDIGO },
  pulse: {
    position: 'absolute',
    inset: -6,
    borderRadius: 18,
    borderWidth: 2,
    borderColor: INDIGO,
    pointerEvents: 'none',
  },
  above: { position: 'absolute', top: 0, justifyContent: 'flex-end', pointerEvents: 'box-none' },
  below: { position: 'absolute', top: 0, bottom: 16, pointerEvents: 'box-none' },
});
