import { FlatList, StyleSheet } from 'react-native';
import { type EmptyProps, EmptyState, Loaded, usePullToRefresh } from '@/components/ui';
import { getPlatformRequests } from '@/lib/api/requests';
import { changeLoaded, useLoad } from '@/lib/load';
import { RequestCard } from './RequestCard';

type Props = { filter: Parameters<typeof getPlatformRequests.orThrow>[0]; empty: EmptyProps };

/** The requests that a filter asks for, in the server's order. */
export function RequestList({ filter, empty }: Props) {
  const board = useLoad(getPlatformRequests.orThrow, filter, { keep: true });
  const refreshControl = usePullToRefresh(board.reload);
  return (
    <Loaded load={board}>
      {({ items }) => (
        <FlatList
          data={items}
          keyExtractor={({ id }) => String(id)}
          refreshControl={refreshControl}
          contentContainerStyle={styles.list}
          ListEmptyComponent={<EmptyState {...empty} />}
          renderItem={({ item }) => (
            <RequestCard
              request={item}
              change={(fields) =>
                changeLoaded(getPlatformRequests.orThrow, (page) => ({
                  ...page,
                  items: page.items.map((one) => (one.id === item.id ? { ...one, ...fields } : one)),
                }))
              }
            />
          )}
        />
      )}
    </Loaded>
  );
}

const styles = StyleSheet.create({ list: { gap: 12, padding: 16, paddingBottom: 84 } });
