import { Image, StyleSheet, Text, View } from 'react-native';
import { Icon } from '@/components/ui';
import type { MarketApp } from '@/lib/api/apps';
import { type BuiltinAppVisual, getBuiltinAppVisual, getInstalledAppIcon } from '@/lib/apps/looks';
import { isRemoteImage } from '@/lib/library/formats';
import { useTint } from '@/lib/theme/use-theme';

type Props = {
  app: Pick<MarketApp, 'slug' | 'miniprogram_path' | 'icon' | 'title'>;
  /** Of the glyph, or of the emoji in its place. */
  size: number;
  pictureSize: number;
  /** Of an app without colours of its own. */
  color: string;
  /** Among the apps that can be added it shows what its makers gave it. */
  inMarket?: boolean;
};

/** What stands for a mini-app on its tile: its picture, its own glyph, an emoji, or a glyph that its title suggests. */
export function AppIcon({ app, size, pictureSize, color, inMarket }: Props) {
  const own = app.icon?.trim() ?? '';
  const visual = inMarket ? null : getBuiltinAppVisual(app);
  if (isRemoteImage(own))
    return (
      <Image source={{ uri: own }} resizeMode="contain" style={{ width: pictureSize, height: pictureSize }} />
    );
  if (visual) return <OwnIcon visual={visual} size={size} />;
  if (own && own.length <= 2) return <Text style={{ fontSize: size }}>{own}</Text>;
  return <Icon name={inMarket ? 'cube-outline' : getInstalledAppIcon(app.title)} size={size} color={color} />;
}

function OwnIcon({ visual, size }: { visual: BuiltinAppVisual; size: number }) {
  const { color } = useTint({ color: visual.iconColor, fill: visual.backgroundColor });
  return (
    <View>
      <Icon name={visual.icon} size={size} color={color} />
      {visual.variant === 'calendar' && size >= 28 ? <CalendarLines color={color} /> : null}
    </View>
  );
}

const CalendarLines = ({ color }: { color: string }) => (
  <View style={styles.lines}>
    <View style={[styles.line, { backgroundColor: color }]} />
    <View style={[styles.line, { backgroundColor: color }]} />
    <View style={[styles.line, styles.short, { backgroundColor: color }]} />
  </View>
);

const styles = StyleSheet.create({
  lines: { position: 'absolute', top: 12, left: 0, right: 0, alignItems: 'center', gap: 2 },
  line: { width: 10, height: 1.6, borderRadius: 1, opacity: 0.9 },
  short: { width: 6, opacity: 0.75 },
});
