import { useEffect, useState } from 'react';
import { Animated, Easing, StyleSheet, Text, View } from 'react-native';
import { useScreenSize } from '@/components/ui';

/** Copies of the words drift to the right by one copy's width, so that nobody sees where it begins anew. */
export function MarqueeRow({ items, speed }: { items: readonly string[]; speed: number }) {
  const [offset] = useState(() => new Animated.Value(0));
  const [width, setWidth] = useState(0);
  const shown = useScreenSize().width;
  // One more than the window shows.
  const count = width ? 1 + Math.ceil(shown / width) : 3;

  useEffect(() => {
    if (!width) return;
    offset.setValue(-width);
    const drift = Animated.loop(
      Animated.timing(offset, {
        toValue: 0,
        duration: speed,
        easing: Easing.linear,
        useNativeDriver: true,
      }),
    );
    drift.start();
    return () => drift.stop();
  }, [offset, width, speed]);

  return (
    <View aria-hidden style={styles.row}>
      <Animated.View style={[styles.track, { transform: [{ translateX: offset }] }]}>
        {Array.from({ length: count }, (_, copy) => (
          <View
            // biome-ignore lint/suspicious/noArrayIndexKey: they are all the same.
            key={copy}
            style={styles.track}
            onLayout={({ nativeEvent: { layout } }) => {
              if (copy === 0)
                setWidth((before) => (Math.abs(layout.width - before) < 0.5 ? before : layout.width));
            }}
          >
            {items.map((item) => (
              <Text key={item} style={styles.word}>
                {item}
              </Text>
            ))}
          </View>
        ))}
      </Animated.View>
    </View>
  );
}

const styles = StyleSheet.create({
  row: { height: 36, width: '100%', overflow: 'hidden' },
  track: { flexDirection: 'row', flexShrink: 0, alignSelf: 'flex-start' },
  word: {
    marginHorizontal: 5,
    paddingHorizontal: 14,
    paddingVertical: 7,
    color: '#9896c3',
    fontSize: 14,
    fontWeight: '500',
  },
});
