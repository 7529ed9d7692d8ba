import { StyleSheet, Text, type TextProps, View, type ViewProps } from 'react-native';
import { usePalette } from '@/lib/theme/use-theme';

/** A view on the page colour of the scheme in force. */
export function ThemedView({ style, ...rest }: ViewProps) {
  const { background } = usePalette();
  return <View style={[{ backgroundColor: background }, style]} {...rest} />;
}

/** Keeps the room of a line that is still to come. */
export const NOTHING_YET = '\u3000';

type Props = TextProps & { type?: keyof typeof styles };

/** Text in a colour of the scheme in force. Its `type` says what it is, and with that how large. */
export function ThemedText({ type, style, ...rest }: Props) {
  const { text, accentText, mutedIcon } = usePalette();
  const color = type === 'link' ? accentText : type === 'hint' ? mutedIcon : text;
  const role = type === 'title' || type === 'heading' ? 'heading' : undefined;
  return <Text role={role} style={[{ color }, type && styles[type], style]} {...rest} />;
}

const styles = StyleSheet.create({
  /** What the whole page is about. */
  title: { fontSize: 22, lineHeight: 30, fontWeight: '700' },
  /** Heads a part of a page, or a card. */
  heading: { fontSize: 16, lineHeight: 23, fontWeight: '700' },
  /** Stands over a field, or a few lines. */
  label: { fontSize: 14, fontWeight: '600' },
  link: { fontSize: 15 },
  /** The quieter one. */
  hint: { fontSize: 13, lineHeight: 19 },
});
