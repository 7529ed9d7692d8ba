import { useEffect, useState } from 'react';
import type { View } from 'react-native';
import { useScreenSize } from '@/components/ui';
import { type Frame, isInSight } from '@/lib/coachmark';
import { whenIdle } from '@/lib/platform/idle';

/** Screens settle while their data comes: what has moved since is found again. */
const LATER = [1400, 2600, 3800];
const RETRIES = 12;

export type ResolveAnchor = () => View | null | undefined;

const isSame = (a: Frame, b: Frame) =>
  a.x === b.x && a.y === b.y && a.width === b.width && a.height === b.height;

/** Where on the screen the anchor lies, once there is one. A change of `revision` looks for it anew. */
export function useAnchorFrame(resolveAnchor: ResolveAnchor, revision: number) {
  const screen = useScreenSize();
  const [frame, setFrame] = useState<Frame | null>(null);

  // biome-ignore lint/correctness/useExhaustiveDependencies: a new revision is why it is measured again.
  useEffect(() => {
    let isOver = false;
    let retries = 0;
    function measure(mayRetry: boolean) {
      if (isOver) return;
      const retry = () => {
        if (mayRetry && !isOver && retries++ < RETRIES) setTimeout(measure, 150, true);
      };
      const anchor = resolveAnchor();
      if (!anchor) return retry();
      anchor.measureInWindow((x, y, width, height) => {
        if (!(width > 0 && height > 0)) return retry();
        const found = { x, y, width, height };
        if (!isOver) setFrame((known) => (known && isSame(known, found) ? known : found));
      });
    }
    const timers = [setTimeout(measure, 120, true), ...LATER.map((wait) => setTimeout(measure, wait, false))];
    whenIdle(() => measure(true));
    return () => {
      isOver = true;
      timers.forEach(clearTimeout);
    };
  }, [resolveAnchor, revision]);

  const { scale } = screen;
  const inUnits = frame && {
    x: frame.x / scale,
    y: frame.y / scale,
    width: frame.width / scale,
    height: frame.height / scale,
  };
  return inUnits && isInSight(inUnits, screen) ? inUnits : null;
}
