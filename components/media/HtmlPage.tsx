import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { HtmlFrame } from './HtmlFrame';

type Props = {
  html: string;
  /** What it shows, for those who don't see it. */
  label: string;
  /** Its own colour, until it has been drawn. */
  color: string;
};

/**
 * A page that the app has written itself, about things that others wrote. Each has a frame of its own; the one before
 * stays to be seen until the next has been drawn.
 */
export function HtmlPage({ html, label, color }: Props) {
  const [drawn, setDrawn] = useState({ html, label });
  const pages = drawn.html === html ? [{ html, label }] : [drawn, { html, label }];
  return (
    <View style={styles.page}>
      {pages.map((page) => (
        <View key={page.html} style={[StyleSheet.absoluteFill, page.html !== drawn.html && styles.coming]}>
          <HtmlFrame {...page} color={color} onLoad={() => setDrawn(page)} />
        </View>
      ))}
    </View>
  );
}

const styles = StyleSheet.create({ page: { flex: 1 }, coming: { opacity: 0 } });
