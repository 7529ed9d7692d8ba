import type { ReactNode } from 'react';
import {
  Pressable,
  type PressableProps,
  type StyleProp,
  StyleSheet,
  View,
  type ViewStyle,
} from 'react-native';
import { useIsSending } from './Fields';

type Props = Omit<PressableProps, 'style' | 'children' | 'hitSlop'> & {
  /** What it does, where no text in it says so. */
  label?: string;
  /** Deaf until what it began is done. A keyboard's focus stays on it. */
  busy?: boolean;
  /** How much stays to be seen while the finger is down. */
  dim?: number;
  style?: StyleProp<ViewStyle>;
  children?: ReactNode;
};

/** Whatever can be pressed. However small it looks, a finger has room to find it. */
export function Tap({
  label,
  busy,
  dim = 0.7,
  style,
  disabled,
  role = 'button',
  onPress,
  children,
  ...rest
}: Props) {
  const isSending = useIsSending();
  return (
    <Pressable
      role={role}
      aria-label={label}
      aria-busy={busy}
      aria-disabled={disabled ?? undefined}
      disabled={disabled}
      onPress={busy || isSending ? undefined : onPress}
      style={({ pressed }) => [style, pressed && { opacity: dim }]}
      {...rest}
    >
      <View collapsable={false} style={styles.room} />
      {children}
    </Pressable>
  );
}

const FINGER = 44;
const styles = StyleSheet.create({
  room: {
    position: 'absolute',
    top: '50%',
    left: '50%',
    width: '100%',
    height: '100%',
    minWidth: FINGER,
    minHeight: FINGER,
    transform: [{ translateX: '-50%' }, { translateY: '-50%' }],
  },
});
