import { StyleSheet } from 'react-native';
import { Pill } from '@/components/ui';
import type { PlatformRequest } from '@/lib/api/requests';
import { statusOf } from '@/lib/requests/board';

/** Where a request stands. */
export function StatusBadge({ request }: { request: PlatformRequest }) {
  const { label, color } = statusOf(request);
  return (
    <Pill
      label={label}
      color={color}
      fill={`${color}15`}
      style={[styles.badge, { borderColor: `${color}50` }]}
    />
  );
}

const styles = StyleSheet.create({ badge: { flexShrink: 0, borderWidth: 1 } });
