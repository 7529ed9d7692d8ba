import type { PressableProps } from 'react-native';

export type TouchRoomProps = { around: PressableProps['hitSlop'] };

/** A phone itself sees a finger that comes down beside a small button. */
export const TouchRoom = (_: TouchRoomProps) => null;
