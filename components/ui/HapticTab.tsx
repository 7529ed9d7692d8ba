import type { BottomTabBarButtonProps } from 'expo-router/js-tabs';
import { Pressable } from 'react-native';
import { tick } from '@/lib/platform/haptics';

/** The tab bar's own button, with a tick under the finger. */
export const HapticTab = ({ ref: _, onPressIn, ...rest }: BottomTabBarButtonProps) => (
  <Pressable
    {...rest}
    onPressIn={(event) => {
      tick();
      onPressIn?.(event);
    }}
  />
);
