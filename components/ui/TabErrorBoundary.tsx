import { Component, type ErrorInfo, type ReactNode } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { logger } from '@/lib/logger';
import { Icon } from './Icon';
import { Tap } from './Tap';

type Failure = { error: Error; reset: () => void };
type Props = { tabName: string; children: ReactNode; fallback?: (failure: Failure) => ReactNode };

/** A tab that fails while it is drawn says so, and leaves the others working. React knows only classes here. */
export class TabErrorBoundary extends Component<Props, { error: Error | null }> {
  state = { error: null };

  static getDerivedStateFromError(error: Error) {
    return { error };
  }

  componentDidCatch(error: Error, { componentStack }: ErrorInfo) {
    logger.error(`[TabErrorBoundary] ${this.props.tabName} 崩溃:`, error, componentStack);
  }

  reset = () => this.setState({ error: null });

  render() {
    const { error } = this.state;
    const { fallback, children } = this.props;
    if (!error) return children;
    const failure = { error, reset: this.reset };
    return fallback ? fallback(failure) : <CrashPanel {...failure} />;
  }
}

const CrashPanel = ({ error, reset }: Failure) => (
  <View style={styles.panel}>
    <Icon name="warning-outline" size={48} color="#f59e0b" />
    <Text style={styles.title}>页面出错了</Text>
    <Text numberOfLines={3} style={styles.message}>
      {error.message || '未知错误'}
    </Text>
    <Tap onPress={reset} dim={0.85} style={styles.retry}>
      <Text style={styles.retryText}>重试</Text>
    </Tap>
  </View>
);

const styles = StyleSheet.create({
  panel: { flex: 1, alignItems: 'center', justifyContent: 'center', padding: 24 },
  title: { marginTop: 12, fontSize: 17, fontWeight: '700', color: '#111827' },
  message: {
    marginTop: 8,
    maxWidth: 280,
    fontSize: 13,
    lineHeight: 20,
    color: '#6b7280',
    textAlign: 'center',
  },
  retry: {
    marginTop: 20,
    borderRadius: 10,
    paddingHorizontal: 22,
    paddingVertical: 10,
    backgroundColor: '#2563eb',
    elevation: 1,
  },
  retryText: { color: '#ffffff', fontSize: 14, fontWeight: '700' },
});
