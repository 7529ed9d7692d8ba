import Ionicons from '@expo/vector-icons/Ionicons';
import { type ColorValue, View } from 'react-native';
import type { IconName } from '@/lib/theme/icon-name';

export type { IconName };

type Props = { name: IconName; size: number; color: ColorValue };

/** A glyph of the icon font; what stands beside or around it says what it means. Its place waits for the font. */
export const Icon = (props: Props) => (
  <View aria-hidden style={{ width: props.size, height: props.size }}>
    <Ionicons {...props} style={{ lineHeight: props.size }} />
  </View>
);
