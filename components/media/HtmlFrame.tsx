import { WebView } from 'react-native-webview';

export type HtmlFrameProps = { html: string; label: string; color: string; onLoad: () => void };

/** Nothing in it runs, and its links open in here, not in other apps. */
export const HtmlFrame = ({ html, label, color, onLoad }: HtmlFrameProps) => (
  <WebView
    source={{ html }}
    accessibilityLabel={label}
    javaScriptEnabled={false}
    originWhitelist={['*']}
    scrollEnabled={false}
    showsVerticalScrollIndicator={false}
    onLoadEnd={onLoad}
    style={{ flex: 1, backgroundColor: color }}
  />
);
