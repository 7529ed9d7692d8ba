import Ionicons from '@expo/vector-icons/Ionicons';
import type { ColorValue } from 'react-native';
import type { IconName } from '@/lib/theme/icon-name';

export type { IconName };

/** A glyph of the icon font; what stands beside or around it says what it means. */
export const Icon = (props: { name: IconName; size: number; color: ColorValue }) => (
  <Ionicons aria-hidden {...props} />
);
