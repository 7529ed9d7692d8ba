import { StyleSheet, View } from 'react-native';
import { Button, Spinner, ThemedText } from '@/components/ui';
import { useStayed } from '@/lib/use-stayed';

type Props = { isConnecting: boolean; hasGivenUp: boolean; onRetry: () => void };

/** Short enough that nobody wonders what goes on. */
const UNNOTICED = 600;

/** Stands above a chat while nobody can be reached. */
export function Connecting({ isConnecting, hasGivenUp, onRetry }: Props) {
  const takesLong = useStayed(UNNOTICED, String(isConnecting));
  if (!isConnecting || !takesLong) return null;
  return (
    <View role="status" style={styles.bar}>
      {hasGivenUp ? null : <Spinner />}
      <ThemedText type="hint">{hasGivenUp ? '连接不上' : '正在连接...'}</ThemedText>
      {hasGivenUp ? <Button small kind="soft" title="重试" onPress={onRetry} /> : null}
    </View>
  );
}

const styles = StyleSheet.create({
  bar: {
    minHeight: 36,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: 8,
    paddingVertical: 4,
  },
});
