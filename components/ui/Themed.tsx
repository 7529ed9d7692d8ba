import { StyleSheet, Text, type TextProps, View, type ViewProps } from 'react-native';
import { usePalette } from '@/lib/theme/use-theme';

/** A view on the page colour of the scheme in force. */
export function ThemedView({ style, ...rest }: ViewProps) {
  const { background } = usePalette();
  return <View style={[{ backgroundColor: background }, style]} {...rest} />;
}

/** Keeps the room of a line that is still to come. */
export const NOTHING_YET = '\u3000';

type Props = TextProps & { type?: 'title' | 'link' | 'hint' };

/** Text in a colour of the scheme in force; `hint` is the quieter one. */
export function ThemedText({ type, style, ...rest }: Props) {
  const { text, accentText, mutedIcon } = usePalette();
  const color = type === 'link' ? accentText : type === 'hint' ? mutedIcon : text;
  return <Text style={[{ color }, type && styles[type], style]} {...rest} />;
}

const styles = StyleSheet.create({
  title: { fontSize: 22, fontWeight: '700' },
  link: { fontSize: 15 },
  hint: { fontSize: 13, lineHeight: 19 },
});
