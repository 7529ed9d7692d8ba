import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { useStayed } from '@/lib/use-stayed';

const DOUBLE_PRESS = 400;

/** Can't be pressed just after it has come: the second of two quick presses is meant for what lay there before. */
export const Settled = ({ children }: { children: ReactNode }) => (
  <View style={[styles.fill, !useStayed(DOUBLE_PRESS) && styles.deaf]}>{children}</View>
);

const styles = StyleSheet.create({ fill: { flex: 1 }, deaf: { pointerEvents: 'none' } });
