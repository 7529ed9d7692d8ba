import { useEffect } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { AppIcon } from '@/components/apps/AppIcon';
import { Card, Icon, Tap, ThemedErrorBanner, ThemedText } from '@/components/ui';
import { getInstalledApps, type InstalledApp } from '@/lib/api/apps';
import { ADD_TILE_VISUAL, getBuiltinAppVisual, getInstalledAppBadge } from '@/lib/apps/looks';
import { isOffered, openApp } from '@/lib/apps/open-app';
import { isAwaited, useLoad } from '@/lib/load';
import { openTools } from '@/lib/navigation';
import { usePerson } from '@/lib/person';
import { readAtOnce } from '@/lib/platform/read-at-once';
import { storage } from '@/lib/platform/storage';
import { useColorScheme, usePalette, useTint } from '@/lib/theme/use-theme';
import { SectionHead } from './SectionHead';

const MOST_APPS = 7;
/** How many there were last time, so that what stands below keeps its place while they are on their way. */
const KEPT_COUNT = 'home.apps.count';
const NEWCOMERS = 6;
const usualCount = () => Number(readAtOnce(KEPT_COUNT) ?? NEWCOMERS);
const TOP = 14;
const LINE = 87;
/** With the one that adds others. */
const linesOf = (count: number) => Math.ceil((count + 1) / 5);

/** The mini-apps that the learner uses, and the way to others. `isTold`: the page says already that loading failed. */
export function WidgetGrid({ isTold }: { isTold: boolean }) {
  const person = usePerson();
  const { data: apps, error, reload } = useLoad(getInstalledApps.orThrow, person ? undefined : false);
  const shown = apps?.filter(
    (app, place) => isOffered(app) && apps.findIndex(({ app_id }) => app_id === app.app_id) === place,
  );
  const isWaiting = person && isAwaited({ data: apps, error });
  const count = shown && Math.min(shown.length, MOST_APPS);
  useEffect(() => {
    if (count !== undefined) storage.setItem(KEPT_COUNT, String(count)).catch(() => {});
  }, [count]);
  return (
    <>
      <SectionHead title="常用功能" link="管理 ›" onPress={openTools} />
      {error && !apps && !isTold ? <ThemedErrorBanner message="常用功能加载失败" onRetry={reload} /> : null}
      {error && !apps ? null : (
        <Card style={[styles.grid, isWaiting && { minHeight: TOP + LINE * linesOf(usualCount()) }]}>
          {shown?.slice(0, MOST_APPS).map((app) => (
            <AppTile key={app.app_id} app={app} />
          ))}
          {/* It comes with the others, and doesn't move on as they arrive. */}
          {isWaiting ? null : <AddTile />}
        </Card>
      )}
    </>
  );
}

function AppTile({ app }: { app: InstalledApp }) {
  const { softBackground, border, accentText } = usePalette();
  const visual = getBuiltinAppVisual(app);
  const { fill } = useTint({
    color: visual?.iconColor ?? accentText,
    fill: visual?.backgroundColor ?? softBackground,
  });
  const isNight = useColorScheme() === 'dark';
  const badge = getInstalledAppBadge(app);
  return (
    <Tap label={app.title} onPress={() => openApp(app, 'screen')} style={styles.tile}>
      <View
        style={[
          styles.icon,
          {
            backgroundColor: fill,
            borderColor: isNight ? border : (visual?.borderColor ?? border),
          },
        ]}
      >
        <AppIcon app={app} size={28} pictureSize={visual ? 52 : 32} color={accentText} />
      </View>
      {badge ? (
        <Text style={[styles.badge, badge.tone === 'h5' ? styles.web : styles.content]}>{badge.label}</Text>
      ) : null}
      <ThemedText numberOfLines={1} adjustsFontSizeToFit style={[styles.title, visual && styles.own]}>
        {app.title}
      </ThemedText>
    </Tap>
  );
}

const BY_NIGHT = {
  backgroundColor: '#18181b',
  borderColor: '#52525b',
  iconColor: '#a1a1aa',
  textColor: '#a1a1aa',
};

function AddTile() {
  const { backgroundColor, borderColor, iconColor } =
    useColorScheme() === 'dark' ? BY_NIGHT : ADD_TILE_VISUAL;
  return (
    <Tap label="添加" onPress={openTools} style={styles.tile}>
      <View style={[styles.icon, styles.add, { backgroundColor, borderColor }]}>
        <Icon name="add" size={24} color={iconColor} />
      </View>
      <ThemedText type="hint" numberOfLines={1} style={styles.addTitle}>
        添加
      </ThemedText>
    </Tap>
  );
}

const styles = StyleSheet.create({
  grid: { flexDirection: 'row', flexWrap: 'wrap', marginHorizontal: 16, marginBottom: 18, paddingTop: TOP },
  tile: { width: '20%', alignItems: 'center', gap: 6, paddingBottom: 12 },
  icon: {
    width: '92%',
    maxWidth: 52,
    aspectRatio: 1,
    alignItems: 'center',
    justifyContent: 'center',
    overflow: 'hidden',
    borderRadius: 12,
    borderWidth: 1,
  },
  add: { maxWidth: 50, borderRadius: 11, borderStyle: 'dashed' },
  // A long name reaches into the room between the tiles.
  title: { maxWidth: '110%', fontSize: 12 },
  own: { fontWeight: '600' },
  addTitle: { fontSize: 12 },
  badge: {
    position: 'absolute',
    top: -6,
    right: 4,
    overflow: 'hidden',
    borderRadius: 7,
    paddingHorizontal: 5,
    fontSize: 9,
    lineHeight: 14,
    fontWeight: '700',
  },
  content: { color: '#2b7a3a', backgroundColor: '#e9f8e8' },
  web: { color: '#925a08', backgroundColor: '#fff3d6' },
});
