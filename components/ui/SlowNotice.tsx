import { useStayed } from '@/lib/use-stayed';
import { ThemedText } from './Themed';

const LONG = 6000;

/** Breaks the silence, where a line hangs. */
export const SlowNotice = () =>
  useStayed(LONG) ? (
    <ThemedText type="hint" style={{ textAlign: 'center' }}>
      网络有点慢，还在加载…
    </ThemedText>
  ) : null;
