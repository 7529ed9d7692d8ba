import { useState } from 'react';
import { StyleSheet, Text, type TextProps, View } from 'react-native';
import { usePalette } from '@/lib/theme/use-theme';
import { Tap } from './Tap';

type Props = {
  text: string;
  lines?: number;
  /** What the press on the rest is called. */
  more?: string;
  style?: TextProps['style'];
};

/** A long text of which the first lines stand until the rest is asked for. */
export function FoldableText({ text, lines = 3, more = '展开全部', style }: Props) {
  const { text: color, accentText } = usePalette();
  const [open, setOpen] = useState(false);
  const [high, setHigh] = useState({ folded: 0, whole: 0 });
  const folds = high.whole > high.folded + 1;
  return (
    <View>
      <Text
        numberOfLines={open ? undefined : lines}
        onLayout={({ nativeEvent: { layout } }) => {
          if (!open) setHigh((before) => ({ ...before, folded: layout.height }));
        }}
        style={[{ color }, style]}
      >
        {text}
      </Text>
      {/* The same text unseen, to learn how high it would be. */}
      <Text
        aria-hidden
        onLayout={({ nativeEvent: { layout } }) => setHigh((before) => ({ ...before, whole: layout.height }))}
        style={[style, styles.unseen]}
      >
        {text}
      </Text>
      {folds ? (
        <Tap onPress={() => setOpen(!open)} style={styles.toggle}>
          <Text style={{ color: accentText }}>{open ? '收起' : more}</Text>
        </Tap>
      ) : null}
    </View>
  );
}

const styles = StyleSheet.create({
  unseen: { position: 'absolute', left: 0, right: 0, opacity: 0, pointerEvents: 'none', zIndex: -1 },
  toggle: { alignSelf: 'flex-start', marginTop: 4 },
});
