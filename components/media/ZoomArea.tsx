/*
 * Lets its children be pinched, dragged, double-tapped and scrolled by wheel, and reports a single
 * tap to the caller. Every gesture writes to one shared zoom value of scale and offset, and an
 * animated style turns that into a transform without rendering React again. Touches come in window
 * points while the content is laid out in screen-size points, so positions and distances are
 * converted before use.
 */
import { type ReactNode, useRef } from 'react';
import { StyleSheet, useWindowDimensions, View } from 'react-native';
import { Gesture, GestureDetector, GestureHandlerRootView } from 'react-native-gesture-handler';
import Animated, { useAnimatedStyle, useSharedValue, withTiming } from 'react-native-reanimated';
import { scheduleOnRN } from 'react-native-worklets';
import { useScreenSize } from '@/components/ui';
import { useWheel } from '@/lib/platform/wheel';
import { moved, scaled, WHOLE } from '@/lib/zoom';

const CLOSE_UP = 2.5;
/** A picture that is hardly larger than the window counts as whole. */
const ALMOST_WHOLE = 1.1;

/** A quick push or pinch is no tap. */
const tapOf = (times: number) =>
  Gesture.Tap()
    .numberOfTaps(times)
    .maxDistance(12)
    .onTouchesDown(({ numberOfTouches }, gesture) => {
      // A second finger means a pinch, which would otherwise also toggle or enlarge something when
      // it ends.
      if (numberOfTouches > 1) gesture.fail();
    });

type Props = { onPress: () => void; children: ReactNode };

/** Fills the window with something that is enlarged and moved by fingers, mouse and wheel. */
export function ZoomArea({ onPress, children }: Props) {
  const { width, height } = useScreenSize();
  const size = { width, height };
  const window = useWindowDimensions();
  const area = useRef<View>(null);
  const zoom = useSharedValue(WHOLE);
  // The scale at the start of a pinch. The gesture reports its scale relative to that start, so
  // multiplying the current scale on each update would compound it.
  const scaleBefore = useSharedValue(1);
  // With large font the window holds fewer points than a finger passes.
  const unit = size.width / window.width;

  // Takes a window point and measures it from the middle. With a window 400 wide and a size of
  // 300, unit is 0.75, and x = 300 becomes (300 - 200) * 0.75 = 75.
  function scaleTo(scale: number, x: number, y: number) {
    'worklet';
    const atX = (x - window.width / 2) * unit;
    const atY = (y - window.height / 2) * unit;
    zoom.set(scaled(zoom.get(), scale, atX, atY, size));
  }
  useWheel(area, (growth, x, y) => scaleTo(zoom.get().scale * growth, x, y));

  const pinch = Gesture.Pinch()
    .onStart(() => scaleBefore.set(zoom.get().scale))
    .onUpdate(({ scale, focalX, focalY }) => scaleTo(scaleBefore.get() * scale, focalX, focalY));
  const pan = Gesture.Pan().onChange(({ changeX, changeY }) => {
    zoom.set(moved(zoom.get(), changeX * unit, changeY * unit, size));
  });
  // Above a scale of 1.1 it returns to the whole picture; otherwise it goes to 2.5 and keeps the
  // present offset.
  const doubleTap = tapOf(2).onEnd(() => {
    'worklet';
    const now = zoom.get();
    zoom.set(
      now.scale > ALMOST_WHOLE
        ? withTiming(WHOLE, { duration: 250 })
        : withTiming({ ...now, scale: CLOSE_UP }, { duration: 300 }),
    );
  });
  const tap = tapOf(1).onEnd(() => {
    'worklet';
    scheduleOnRN(onPress);
  });
  // Pinch and pan may run together. The single tap waits until the double tap has failed, so
  // onPress comes slightly late but never for the first half of a double tap.
  const gestures = Gesture.Simultaneous(pinch, pan, Gesture.Exclusive(doubleTap, tap));

  const place = useAnimatedStyle(() => {
    const { scale, x, y } = zoom.get();
    // The offset stands before the scale, so x and y are not multiplied by it.
    return { transform: [{ translateX: x }, { translateY: y }, { scale }] };
  });
  return (
    <GestureHandlerRootView style={styles.window}>
      <GestureDetector gesture={gestures} touchAction="none">
        <View ref={area} style={styles.window}>
          <Animated.View style={[size, place]}>{children}</Animated.View>
        </View>
      </GestureDetector>
    </GestureHandlerRootView>
  );
}

const styles = StyleSheet.create({ window: { flex: 1, overflow: 'hidden' } });
