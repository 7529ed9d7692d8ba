import Ionicons from '@expo/vector-icons/Ionicons';
import type { ComponentProps } from 'react';
import type { ColorValue } from 'react-native';

export type IconName = ComponentProps<typeof Ionicons>['name'];

/** A glyph of the icon font; what stands beside or around it says what it means. */
export const Icon = (props: { name: IconName; size: number; color: ColorValue }) => (
  <Ionicons aria-hidden {...props} />
);
