import type { ReactNode } from 'react';
import { type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import { DOUBLE_PRESS, useStayed } from '@/lib/use-stayed';

type Props = {
  /** Without one it takes all the room that there is. */
  style?: StyleProp<ViewStyle>;
  /** Counted anew when this changes: how many rows there are, where one that goes lets the next come to lie under the finger. */
  shows?: string | number | boolean;
  children: ReactNode;
};

/** Can't be pressed just after it has come: the second of two quick presses is meant for what lay there before. */
export const Settled = ({ style = styles.fill, shows, children }: Props) => (
  <View style={[style, !useStayed(DOUBLE_PRESS, shows) && styles.deaf]}>{children}</View>
);

const styles = StyleSheet.create({ fill: { flex: 1 }, deaf: { pointerEvents: 'none' } });
