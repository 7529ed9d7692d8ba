import { type StyleProp, StyleSheet, type TextStyle, View } from 'react-native';
import { ThemedText } from './Themed';

type Props = {
  title: string;
  /** How it ends, where that tells it from others: it stays when the title is too long for its line. */
  end: string;
  style?: StyleProp<TextStyle>;
};

/** A blank between the two would be lost. */
const kept = (text: string) => text.replace(/^ | $/g, '\u00a0');

/** A title on one line, which is cut before its end. */
export const CutTitle = ({ title, end, style }: Props) => (
  <View style={styles.line}>
    <ThemedText numberOfLines={1} style={[style, styles.beginning]}>
      {kept(title.slice(0, title.length - end.length))}
    </ThemedText>
    {end ? (
      <ThemedText numberOfLines={1} style={[style, styles.end]}>
        {kept(end)}
      </ThemedText>
    ) : null}
  </View>
);

const styles = StyleSheet.create({
  line: { flexShrink: 1, flexDirection: 'row' },
  beginning: { flexShrink: 1 },
  end: { flexShrink: 0, maxWidth: '70%' },
});
