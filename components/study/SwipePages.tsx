import { type ReactNode, useLayoutEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { Gesture, GestureDetector, GestureHandlerRootView, PointerType } from 'react-native-gesture-handler';
import Animated, {
  type SharedValue,
  useAnimatedStyle,
  useSharedValue,
  withTiming,
} from 'react-native-reanimated';
import { scheduleOnRN } from 'react-native-worklets';
import { marksText, pressNothing } from '@/lib/platform/drag';
import { pageOffset, swipeDirection } from '@/lib/practice/swipe';

type Props = {
  /** The places that can be shown, in their order. */
  places: number[];
  currentIndex: number;
  goTo: (place: number) => void;
  /** What lies beside the current page, as light as can be: it only shows while a finger uncovers it. */
  renderAside: (place: number) => ReactNode;
  children: ReactNode;
};

/**
 * What is being studied between its neighbours. The pages lie on an endless strip: a swipe goes one place on, any
 * other move puts the new page where the old one was. So nothing has to jump back when a swipe is over.
 */
export function SwipePages({ places, currentIndex, goTo, renderAside, children }: Props) {
  const at = places.indexOf(currentIndex);
  const [width, setWidth] = useState(0);
  const [place, setPlace] = useState(0);
  // The neighbours are drawn once a finger uncovers them.
  const [isMoving, setMoving] = useState(false);
  const shown = useSharedValue(place);
  const ways = { prev: at > 0, next: at < places.length - 1 };

  // Also stops a page that is still sliding when the learner moves on by a button.
  // biome-ignore lint/correctness/useExhaustiveDependencies: every move puts the pages to rest.
  useLayoutEffect(() => {
    shown.set(place);
    setMoving(false);
  }, [shown, place, currentIndex]);

  const asideAt = (place?: number) => (place === undefined ? null : renderAside(place));
  const arrive = (step: number) => {
    setPlace(place + step);
    goTo(places[at + step] ?? currentIndex);
  };
  const pan = Gesture.Pan()
    .activeOffsetX([-16, 16])
    .failOffsetY([-14, 14])
    .onTouchesDown(({ pointerType, allTouches: [touch] }, gesture) => {
      if (pointerType === PointerType.MOUSE && touch && marksText(touch.absoluteX, touch.absoluteY))
        gesture.fail();
    })
    .onStart(() => {
      pressNothing();
      scheduleOnRN(setMoving, true);
    })
    .onUpdate(({ translationX }) => {
      shown.set(place - pageOffset(translationX, ways) / (width || 1));
    })
    .onEnd(({ translationX, velocityX }, completed) => {
      const direction = completed ? swipeDirection(translationX, velocityX, width, ways) : null;
      if (!direction) {
        shown.set(
          withTiming(place, { duration: 220 }, (finished) => {
            if (finished) scheduleOnRN(setMoving, false);
          }),
        );
        return;
      }
      const step = direction === 'next' ? 1 : -1;
      shown.set(
        withTiming(place + step, { duration: 180 }, (finished) => {
          if (finished) scheduleOnRN(arrive, step);
        }),
      );
    });

  return (
    <GestureHandlerRootView style={styles.window}>
      <GestureDetector gesture={pan} touchAction="pan-y">
        <View style={styles.window} onLayout={({ nativeEvent: { layout } }) => setWidth(layout.width)}>
          {(isMoving ? [-1, 0, 1] : [0]).map((step) => (
            <Page key={place + step} at={place + step} shown={shown} width={width} aside={step !== 0}>
              {step ? asideAt(places[at + step]) : children}
            </Page>
          ))}
        </View>
      </GestureDetector>
    </GestureHandlerRootView>
  );
}

type PageProps = {
  at: number;
  shown: SharedValue<number>;
  width: number;
  aside: boolean;
  children: ReactNode;
};

function Page({ at, shown, width, aside, children }: PageProps) {
  const place = useAnimatedStyle(() => ({ transform: [{ translateX: (at - shown.get()) * width }] }));
  return (
    <Animated.View aria-hidden={aside} style={[styles.page, aside && styles.aside, place]}>
      {children}
    </Animated.View>
  );
}

const styles = StyleSheet.create({
  window: { flex: 1, overflow: 'hidden' },
  page: StyleSheet.absoluteFill,
  aside: { pointerEvents: 'none' },
});
