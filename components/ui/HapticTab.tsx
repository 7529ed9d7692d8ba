import type { BottomTabBarButtonProps } from 'expo-router/js-tabs';
import { Pressable } from 'react-native';
import { tick } from '@/lib/platform/haptics';

/**
 * The tab bar's own button, with a tick under the finger and room for the whole label in our low bar. With its
 * address, a browser would load the whole app anew.
 */
export const HapticTab = ({ ref: _, href: __, onPressIn, style, ...rest }: BottomTabBarButtonProps) => (
  <Pressable
    {...rest}
    style={[style, { padding: 1 }]}
    onPressIn={(event) => {
      tick();
      onPressIn?.(event);
    }}
  />
);
