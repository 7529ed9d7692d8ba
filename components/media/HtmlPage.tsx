import { WebView } from 'react-native-webview';

export type HtmlPageProps = {
  html: string;
  /** What it shows, for those who don't see it. */
  label: string;
  /** Its own colour, until it has been drawn. */
  color: string;
};

/**
 * A page that the app has written itself, about things that others wrote: nothing in it runs, and its links open in
 * here, not in other apps.
 */
export const HtmlPage = ({ html, label, color }: HtmlPageProps) => (
  <WebView
    key={html}
    source={{ html }}
    accessibilityLabel={label}
    javaScriptEnabled={false}
    originWhitelist={['*']}
    scrollEnabled={false}
    showsVerticalScrollIndicator={false}
    style={{ flex: 1, backgroundColor: color }}
  />
);
