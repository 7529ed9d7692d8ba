/*
 * Moves and scales a map by touch, wheel and outside calls, and tells taps apart from drags. A
 * single shared viewport holds the position; gestures, buttons and layout changes all modify it,
 * and the children draw from it. Touch points pass through the same conversion before they are
 * used, as the page may be scaled or turned. A tap is recognised by hand, from a candidate that is
 * set on touch down, dropped on straying and judged on release.
 */
import { type ReactNode, type Ref, useEffect, useImperativeHandle, useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { Gesture, GestureDetector, GestureHandlerRootView } from 'react-native-gesture-handler';
import { type SharedValue, useSharedValue } from 'react-native-reanimated';
import { scheduleOnRN } from 'react-native-worklets';
import { useScreenSize } from '@/components/ui';
import type { MindmapLayout } from '@/lib/mindmap/layout';
import { useTaps } from '@/lib/mindmap/use-taps';
import {
  createPinchPanSession,
  createViewport,
  follow,
  type MindmapViewport,
  onTouchEnd,
  onTouchMove,
  onTouchStart,
  resetViewToFit,
  scaleOf,
  screenToWorld,
  zoomViewportAt,
  zoomViewportAtCenter,
} from '@/lib/mindmap/viewport';
import { pointOn } from '@/lib/platform/touch';
import { useWheel } from '@/lib/platform/wheel';
import { useWindow } from '@/lib/platform/window';

/** What still counts as a tap: how far a finger strays and how long it stays, in points and milliseconds. */
const TAP = { strays: 14, lasts: 450 };
/** The least that a map can be shown on. */
const SMALLEST = 8;

type Point = { x: number; y: number };
export type Surface = { zoom: (factor: number) => void; fit: () => void };
type Props = {
  ref: Ref<Surface>;
  layout: MindmapLayout;
  /** The node that stays in its place when others come or go. */
  steady: string;
  /** The page lies on its side. */
  isTurned: boolean;
  /** Given the point of the map, and how large it is shown. */
  onTap: (point: Point, scale: number) => void;
  children: (viewport: SharedValue<MindmapViewport>) => ReactNode;
};

/** A map under the fingers. What moves it runs where phones follow them, without waiting for the rest of the app. */
export function MindmapSurface({ ref, layout, steady, isTurned, onTap, children }: Props) {
  const [size, setSize] = useState({ width: 0, height: 0 });
  const area = useRef<View>(null);
  const viewport = useSharedValue(createViewport());
  const { bounds } = layout;

  // The last layout that the viewport has followed. The effect needs it to know where the steady
  // node was before the change.
  const before = useRef(layout);
  useEffect(() => {
    // Before the first onLayout the size is 0 by 0. Returning here also leaves the earlier layout
    // in place, so the next usable size compares with the right one.
    if (Math.min(size.width, size.height) < SMALLEST) return;
    // Both points must be taken before the ref is overwritten below, or they would be equal and
    // the map would jump when nodes fold.
    const [was, is] = [middleOf(before.current, steady), middleOf(layout, steady)];
    const { bounds } = layout;
    before.current = layout;
    viewport.modify((viewport) => {
      'worklet';
      follow(viewport, size, bounds, was, is);
      return viewport;
    });
  }, [size, layout, steady, viewport]);

  // Every change from wheel, buttons and fit goes through here. It is skipped while the canvas
  // width is 0, when there is nothing yet to measure against. The viewport is changed in place, so
  // the step returns nothing.
  const change = (step: (viewport: MindmapViewport) => void) =>
    viewport.modify((viewport) => {
      'worklet';
      if (viewport.canvasW) step(viewport);
      return viewport;
    });
  const fit = () =>
    change((viewport) => {
      'worklet';
      resetViewToFit(viewport, bounds);
    });
  useImperativeHandle(ref, () => ({
    fit,
    zoom: (factor) =>
      change((viewport) => {
        'worklet';
        zoomViewportAtCenter(viewport, factor);
      }),
  }));

  // Window points per point of the app's own measure: a window 400 wide and a screen size of 300
  // give about 1.33.
  const scale = useWindow().width / useScreenSize().width;
  // Passed only when the page is turned; undefined leaves the points unturned.
  const turnedHeight = isTurned ? size.height : undefined;
  useWheel(area, (growth, x, y) =>
    change((viewport) => zoomViewportAt(viewport, growth, pointOn({ x, y }, scale, turnedHeight))),
  );

  const { tap, forget } = useTaps(onTap, fit);
  const session = useSharedValue(createPinchPanSession());
  // Where and when a lone finger came down, or null if the touch can no longer be a tap.
  const candidate = useSharedValue<(Point & { at: number }) | null>(null);
  const fingers = Gesture.Manual()
    .onTouchesDown(({ allTouches }) => {
      const touches = allTouches.map((touch) => pointOn(touch, scale, turnedHeight));
      onTouchStart(session.get(), touches, viewport.get());
      const [only] = touches;
      // A second finger clears the candidate, so the end of a pinch is not taken for a tap.
      candidate.set(only && touches.length === 1 ? { ...only, at: Date.now() } : null);
    })
    .onTouchesMove(({ allTouches }) => {
      const touches = allTouches.map((touch) => pointOn(touch, scale, turnedHeight));
      const [only] = touches;
      const began = candidate.get();
      // The distance is measured in a straight line: 10 across and 10 down make 14.1, which is
      // just too far.
      if (began && only && Math.hypot(only.x - began.x, only.y - began.y) > TAP.strays) {
        candidate.set(null);
        scheduleOnRN(forget);
      }
      viewport.modify((viewport) => {
        'worklet';
        onTouchMove(session.get(), touches, viewport);
        return viewport;
      });
    })
    .onTouchesUp(({ allTouches, changedTouches }, gesture) => {
      // The lifted fingers are taken out by their ids, so that the session goes on with only those
      // still down.
      const lifted = changedTouches.map(({ id }) => id);
      const touches = allTouches
        .filter(({ id }) => !lifted.includes(id))
        .map((touch) => pointOn(touch, scale, turnedHeight));
      onTouchEnd(session.get(), touches, viewport.get());
      // While a finger remains, the gesture stays open. A manual gesture doesn't end by itself,
      // hence the call to end.
      if (touches.length) return;
      gesture.end();
      const began = candidate.get();
      // A press longer than 450 milliseconds does nothing. The point handed on is where the finger
      // came down, turned into a point of the map.
      if (began && Date.now() - began.at <= TAP.lasts)
        scheduleOnRN(tap, screenToWorld(viewport.get(), began), scaleOf(viewport.get()));
    })
    .onTouchesCancelled(() => {
      // No fingers are left over, and no tap is reported.
      onTouchEnd(session.get(), [], viewport.get());
    });

  return (
    <GestureHandlerRootView style={styles.area}>
      <GestureDetector gesture={fingers} touchAction="none">
        <View
          ref={area}
          collapsable={false}
          onLayout={({ nativeEvent }) => setSize(nativeEvent.layout)}
          style={styles.area}
        >
          <View style={styles.canvas}>{children(viewport)}</View>
        </View>
      </GestureDetector>
    </GestureHandlerRootView>
  );
}

/**
 * The point halfway down a node at its x: y = 100 and h = 40 give 120. A node that isn't in the
 * layout, perhaps folded away, is replaced by the root.
 */
function middleOf({ flat, root }: MindmapLayout, id: string): Point {
  const { x, y, h } = flat.find((node) => node.id === id) ?? root;
  return { x, y: y + h / 2 };
}

/**
 * The canvas takes no touches, so they all reach the area around it, which the gesture is attached
 * to.
 */
const styles = StyleSheet.create({
  area: { flex: 1, overflow: 'hidden' },
  canvas: { ...StyleSheet.absoluteFill, pointerEvents: 'none' },
});
