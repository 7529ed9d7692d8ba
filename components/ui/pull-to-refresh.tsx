import { useState } from 'react';
import { RefreshControl } from 'react-native';
import { usePalette } from '@/lib/theme/use-theme';

/** For a list's `refreshControl`. A browser has no such pull: there the return to a screen reloads it. */
export function usePullToRefresh(reload: () => Promise<unknown>) {
  const { primary } = usePalette();
  const [refreshing, setRefreshing] = useState(false);
  const refresh = () => {
    setRefreshing(true);
    reload().finally(() => setRefreshing(false));
  };
  return (
    <RefreshControl refreshing={refreshing} onRefresh={refresh} tintColor={primary} colors={[primary]} />
  );
}
