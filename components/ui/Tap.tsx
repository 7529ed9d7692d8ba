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
  /** Whether it is the one that is chosen, where a press doesn't turn it off again. */
  chosen?: boolean;
  /** Deaf until what it began is done. A keyboard's focus stays on it. */
  busy?: boolean;
  /** How much stays to be seen while the finger is down. */
  dim?: number;
  style?: StyleProp<ViewStyle>;
  children?: ReactNode;
};

/**
 * Whatever can be pressed. However small it looks, a finger has room to find it. Without anything to do it only shows
 * what it holds; what can't be pressed for now stands back, unless it has a look of its own for that.
 */
export function Tap({
  label,
  busy,
  chosen,
  dim = 0.7,
  style,
  disabled,
  role = 'button',
  onPress,
  children,
  ...rest
}: Props) {
  const isSending = useIsSending();
  const leadsNowhere = !onPress && !rest.onLongPress;
  return (
    <Pressable
      role={leadsNowhere && role === 'button' ? 'group' : role}
      aria-label={label}
      aria-busy={busy}
      // A browser calls a button pressed, a phone calls it selected.
      aria-pressed={chosen}
      accessibilityState={{ selected: chosen }}
      aria-disabled={disabled ?? undefined}
      disabled={disabled || leadsNowhere}
      onPress={busy || isSending ? undefined : onPress}
      style={({ pressed }) => [disabled && !busy && styles.off, style, pressed && { opacity: dim }]}
      {...rest}
    >
      <View collapsable={false} style={styles.room} />
      {children}
    </Pressable>
  );
}

const FINGER = 44;
const styles = StyleSheet.create({
  off: { opacity: 0.45 },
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
