import { useEffect, useRef, useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import type { WebPageHandle } from '@/components/media/WebPage';
import {
  getSafeTopPadding,
  IconButton,
  later,
  Spinner,
  ThemedView,
  useSafeAreaInsets,
} from '@/components/ui';
import { goBack } from '@/lib/navigation';
import { WayBack } from '@/lib/platform/way-back';
import { useTextParam } from '@/lib/route-params';
import { useColorScheme, usePalette } from '@/lib/theme/use-theme';
import { webAddress } from '@/lib/web-address';

const WebPage = later(() => import('@/components/media/WebPage'));

export default function SupportWebViewScreen() {
  const url = webAddress(useTextParam('url'));
  const name = useTextParam('name') || '网页';
  const { text, icon, tint } = usePalette();
  const borderColor = useColorScheme() === 'dark' ? '#2a2a2a' : '#e5e7eb';
  const { top } = useSafeAreaInsets();
  const page = useRef<WebPageHandle>(null);
  const [loading, setLoading] = useState(url !== null);
  const [title, setTitle] = useState('');
  const [canGoBack, setCanGoBack] = useState(false);
  const [isClosed, setClosed] = useState(false);
  const stepBack = () => page.current?.goBack();
  // By then nothing holds the page's own way back any more.
  useEffect(() => {
    if (isClosed) goBack();
  }, [isClosed]);

  return (
    <ThemedView style={styles.screen}>
      <View style={[styles.header, { paddingTop: getSafeTopPadding(top), borderColor }]}>
        <IconButton icon="chevron-back" label="返回" size={26} onPress={canGoBack ? stepBack : goBack} />
        <View style={styles.middle}>
          <Text role="heading" numberOfLines={1} style={[styles.title, { color: text }]}>
            {title || name}
          </Text>
          {loading ? <Spinner /> : null}
        </View>
        <IconButton icon="close" label="关闭" onPress={() => setClosed(true)} />
      </View>
      {canGoBack && !isClosed ? <WayBack onBack={stepBack} /> : null}
      {url ? (
        <WebPage
          ref={page}
          url={url}
          color={tint}
          onLoading={setLoading}
          onNavigation={(now) => {
            setCanGoBack(now.canGoBack);
            if (now.title) setTitle(now.title);
          }}
        />
      ) : (
        <View style={styles.invalid}>
          <Text style={{ color: icon }}>无效的链接</Text>
        </View>
      )}
    </ThemedView>
  );
}

const styles = StyleSheet.create({
  screen: { flex: 1 },
  header: {
    flexDirection: 'row',
    alignItems: 'center',
    paddingHorizontal: 4,
    borderBottomWidth: StyleSheet.hairlineWidth,
  },
  middle: { flex: 1, flexDirection: 'row', alignItems: 'center', justifyContent: 'center', gap: 8 },
  title: { flexShrink: 1, fontSize: 17, fontWeight: '600' },
  invalid: { flex: 1, alignItems: 'center', justifyContent: 'center' },
});
