import type { ReactNode } from 'react';
import { ActivityIndicator, StyleSheet, View } from 'react-native';
import type { Load } from '@/lib/load';
import { usePalette } from '@/lib/theme/use-theme';
import { type EmptyProps, EmptyState, ThemedErrorBanner } from './states';

type Props<T> = {
  load: Load<T>;
  /** What to say of an empty list. */
  empty?: string | EmptyProps;
  /** Drawn while the first answer is on its way. */
  waiting?: ReactNode;
  children: (data: T) => ReactNode;
};

/** Shows what a load brought, or that it is on its way, failed or brought nothing. */
export function Loaded<T>({ load: { data, error, reload }, empty, waiting, children }: Props<T>) {
  const { primary } = usePalette();
  if (data !== undefined) {
    if (empty && Array.isArray(data) && data.length === 0)
      return <EmptyState {...(typeof empty === 'string' ? { title: empty } : empty)} />;
    return children(data);
  }
  if (error)
    return (
      <View style={styles.error}>
        <ThemedErrorBanner message={error.message || '加载失败'} onRetry={reload} />
      </View>
    );
  return waiting ?? <ActivityIndicator size="large" color={primary} style={styles.waiting} />;
}

const styles = StyleSheet.create({
  error: { paddingTop: 16 },
  waiting: { flex: 1, minHeight: 160 },
});
