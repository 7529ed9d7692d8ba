import { type Ref, useImperativeHandle, useRef } from 'react';
import { StyleSheet, View } from 'react-native';
import { WebView } from 'react-native-webview';
import { EmptyState, Spinner } from '@/components/ui';
import { usePalette } from '@/lib/theme/use-theme';

export type WebPageHandle = { goBack: () => void };
export type WebPageProps = {
  url: string;
  ref?: Ref<WebPageHandle>;
  onLoading?: (loading: boolean) => void;
  onNavigation?: (state: { canGoBack: boolean; title?: string; url?: string }) => void;
  /** Answers whether an address may be opened; a refused one stays unvisited. */
  mayOpen?: (url: string) => boolean;
  /** A page that the server itself names: it may keep its cookies, and say in a browser where it is. */
  isTrusted?: boolean;
  /** A page with a video, which may begin by itself and fill the display. */
  isVideo?: boolean;
  color?: string;
};

/** A page of the web inside the app. */
export default function WebPage({
  url,
  ref,
  onLoading,
  onNavigation,
  mayOpen,
  isTrusted,
  isVideo,
  color,
}: WebPageProps) {
  const view = useRef<WebView>(null);
  useImperativeHandle(ref, () => ({ goBack: () => view.current?.goBack() }), []);
  return (
    <WebView
      ref={view}
      source={{ uri: url }}
      domStorageEnabled
      sharedCookiesEnabled={isTrusted}
      thirdPartyCookiesEnabled={isTrusted}
      allowsInlineMediaPlayback={isVideo}
      allowsFullscreenVideo={isVideo}
      mediaPlaybackRequiresUserAction={!isVideo}
      startInLoadingState
      renderLoading={() => (
        <View style={styles.waiting}>
          <Spinner size="large" color={color} />
        </View>
      )}
      renderError={() => <Failed onRetry={() => view.current?.reload()} />}
      onLoadStart={() => onLoading?.(true)}
      onLoadEnd={() => onLoading?.(false)}
      onNavigationStateChange={onNavigation}
      onShouldStartLoadWithRequest={mayOpen && ((request) => mayOpen(request.url))}
      style={styles.page}
    />
  );
}

function Failed({ onRetry }: { onRetry: () => void }) {
  const { pageBackground } = usePalette();
  return (
    <View style={[styles.failed, { backgroundColor: pageBackground }]}>
      <EmptyState
        icon="cloud-offline-outline"
        title="网页打不开，请检查网络后重试"
        ctaLabel="重试"
        onCtaPress={onRetry}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  page: { flex: 1 },
  waiting: {
    ...StyleSheet.absoluteFill,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: 'rgba(255,255,255,0.8)',
  },
  failed: { ...StyleSheet.absoluteFill, alignItems: 'center', justifyContent: 'center' },
});
