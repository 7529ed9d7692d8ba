import { useEffect, useState } from 'react';
import { ActivityIndicator, type StyleProp, StyleSheet, type ViewStyle } from 'react-native';
import { usePalette } from '@/lib/theme/use-theme';

type Props = { size?: 'small' | 'large'; color?: string; style?: StyleProp<ViewStyle> };

const PATIENCE = 200;

/** Turns while something takes its time. What is there at once never shows it, and its place is kept. */
export function Spinner({ size = 'small', color, style }: Props) {
  const { primary } = usePalette();
  const [isLate, setLate] = useState(false);
  useEffect(() => {
    const timer = setTimeout(() => setLate(true), PATIENCE);
    return () => clearTimeout(timer);
  }, []);
  return (
    <ActivityIndicator
      aria-label="加载中"
      size={size}
      color={color ?? primary}
      style={[style, isLate ? null : styles.unseen]}
    />
  );
}

const styles = StyleSheet.create({ unseen: { opacity: 0 } });
