import { lockAsync, OrientationLock } from 'expo-screen-orientation';

const turn = (lock: OrientationLock) => () => {
  lockAsync(lock).catch(() => {});
};

/** A refused turn is no failure: the screen stays as it is. */
export const orientation = {
  portrait: turn(OrientationLock.PORTRAIT_UP),
  landscape: turn(OrientationLock.LANDSCAPE),
};
