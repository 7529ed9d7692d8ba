/*
 * Shows the pending items of a channel's sources in a card that folds open. The load starts as
 * soon as the card is mounted, since the closed card already shows how many there are. Opening it
 * only reveals what that same load holds, or its waiting or failed state.
 */
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { Card, ListRow, Loaded, ThemedText } from '@/components/ui';
import { type ChannelSourceItem, channelsApi } from '@/lib/api/channels';
import { useLoad } from '@/lib/load';
import { usePalette } from '@/lib/theme/use-theme';

/** What a feed has found and not brought out yet. */
export function SourcePool({ channelId }: { channelId: number }) {
  const [open, setOpen] = useState(false);
  // The number in the heading is the length of this list, and at most 50 items are asked for.
  // Until there is an answer it stays blank, which keeps 'unknown' apart from 0.
  const pool = useLoad(channelsApi.listSourceItems, { channel_id: channelId, status: 'pending', limit: 50 });
  return (
    <Card style={styles.card}>
      <ListRow
        title="抓取池（待发条目）"
        open={open}
        onPress={() => setOpen(!open)}
        right={<ThemedText type="hint">{pool.data ? `${pool.data.items.length} 条待定` : ''}</ThemedText>}
      />
      {open ? (
        <Loaded load={pool}>
          {({ items }) =>
            items.length ? (
              items.map((item) => <Item key={item.id} item={item} />)
            ) : (
              <ThemedText type="hint" style={styles.item}>
                暂无待发条目（未达成期阈值或已全部消费）
              </ThemedText>
            )
          }
        </Loaded>
      ) : null}
    </Card>
  );
}

/**
 * The heading falls back from the title to the link and then to the number. Empty strings are
 * passed over too, so an item with id 7 and neither of them reads '条目 #7'.
 */
function Item({ item }: { item: ChannelSourceItem }) {
  const { id, title, link, summary, source_kind, published_at } = item;
  const { border } = usePalette();
  return (
    <View style={[styles.item, { borderColor: border }]}>
      <ThemedText numberOfLines={2} style={styles.title}>
        {title || link || `条目 #${id}`}
      </ThemedText>
      {summary ? (
        <ThemedText type="hint" numberOfLines={2}>
          {summary}
        </ThemedText>
      ) : null}
      <ThemedText type="hint" style={styles.meta}>
        {source_kind} · {published_at || '无日期'}
      </ThemedText>
    </View>
  );
}

/**
 * The item style serves both the rows and the hint for an empty pool, so a change to its padding
 * moves both. The line's colour isn't set here, as it comes from the palette.
 */
const styles = StyleSheet.create({
  card: { marginHorizontal: 16, marginBottom: 10 },
  item: { gap: 4, paddingHorizontal: 16, paddingVertical: 10, borderTopWidth: StyleSheet.hairlineWidth },
  title: { fontSize: 14, lineHeight: 20 },
  meta: { fontSize: 11 },
});
