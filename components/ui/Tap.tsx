import type { ReactNode } from 'react';
import { Pressable, type PressableProps, type StyleProp, type ViewStyle } from 'react-native';
import { TouchRoom } from './TouchRoom';

type Props = Omit<PressableProps, 'style' | 'children'> & {
  /** What it does, where no text in it says so. */
  label?: string;
  /** How much stays to be seen while the finger is down. */
  dim?: number;
  style?: StyleProp<ViewStyle>;
  children?: ReactNode;
};

/** Whatever can be pressed. */
export const Tap = ({ label, dim = 0.7, style, disabled, role = 'button', children, ...rest }: Props) => (
  <Pressable
    role={role}
    aria-label={label}
    aria-disabled={disabled ?? undefined}
    disabled={disabled}
    style={({ pressed }) => [style, pressed && { opacity: dim }]}
    {...rest}
  >
    <TouchRoom around={rest.hitSlop} />
    {children}
  </Pressable>
);
