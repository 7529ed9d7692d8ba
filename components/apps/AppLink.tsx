import type { ComponentProps } from 'react';
import { StyleSheet, View } from 'react-native';
import { Pill, Tap, ThemedText } from '@/components/ui';
import type { MarketApp } from '@/lib/api/apps';
import { openApp } from '@/lib/apps/open-app';
import { usePalette } from '@/lib/theme/use-theme';
import { AppIcon } from './AppIcon';

type Props = Pick<ComponentProps<typeof AppIcon>, 'inMarket'> & {
  app: Omit<MarketApp, 'id'>;
  /** Stands in for a missing description. */
  otherwise: string;
};

/** An app with its name and what it does; a press opens it. */
export function AppLink({ app, otherwise, inMarket }: Props) {
  const { primary, accentText, softBackground } = usePalette();
  return (
    <Tap label={app.title} onPress={() => openApp(app, 'page')} style={styles.app}>
      <View style={[styles.tile, { backgroundColor: `${primary}15` }]}>
        <AppIcon app={app} inMarket={inMarket} size={22} pictureSize={40} color={accentText} />
      </View>
      <View style={styles.words}>
        <View style={styles.line}>
          <ThemedText numberOfLines={1} style={styles.title}>
            {app.title}
          </ThemedText>
          {inMarket && app.category ? (
            <Pill label={app.category} color={accentText} fill={softBackground} />
          ) : null}
        </View>
        <ThemedText type="hint">{app.description || otherwise}</ThemedText>
      </View>
    </Tap>
  );
}

const styles = StyleSheet.create({
  app: { flex: 1, flexDirection: 'row', alignItems: 'center', gap: 12 },
  tile: { width: 44, height: 44, borderRadius: 14, alignItems: 'center', justifyContent: 'center' },
  words: { flex: 1, gap: 2 },
  line: { flexDirection: 'row', alignItems: 'center', gap: 6 },
  title: { flexShrink: 1, fontSize: 14, fontWeight: '700' },
});
