import { View } from 'react-native';
import type { TouchRoomProps } from './TouchRoom';

/** Takes the finger that comes down beside a small button. */
export function TouchRoom({ around }: TouchRoomProps) {
  if (!around) return null;
  const {
    top = 0,
    bottom = 0,
    left = 0,
    right = 0,
  } = typeof around === 'number' ? { top: around, bottom: around, left: around, right: around } : around;
  return <View style={{ position: 'absolute', top: -top, bottom: -bottom, left: -left, right: -right }} />;
}
