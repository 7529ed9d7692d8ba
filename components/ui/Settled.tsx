import type { ReactNode } from 'react';
import { type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import { useStayed } from '@/lib/use-stayed';

const DOUBLE_PRESS = 400;

type Props = {
  /** Without one it takes all the room that there is. */
  style?: StyleProp<ViewStyle>;
  children: ReactNode;
};

/** Can't be pressed just after it has come: the second of two quick presses is meant for what lay there before. */
export const Settled = ({ style = styles.fill, children }: Props) => (
  <View style={[style, !useStayed(DOUBLE_PRESS) && styles.deaf]}>{children}</View>
);

const styles = StyleSheet.create({ fill: { flex: 1 }, deaf: { pointerEvents: 'none' } });
