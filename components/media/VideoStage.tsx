/*
 * Lays out a video or an embedded page between optional content above and below, and lets a video
 * take over the whole window. The full-screen hook supplies the flag, the style and the actions,
 * and nearly everything here depends on that flag: the screen's bareness and colour, scrolling,
 * the surrounding content and which buttons lie over the video. A video goes to Player; without
 * one, the page is shown in WebPage.
 */
import type { ComponentProps, ReactNode } from 'react';
import { ScrollView, StyleSheet, Text, View } from 'react-native';
import { Icon, type IconName, later, Screen, Tap, useSafeAreaInsets, useScreenSize } from '@/components/ui';
import { type FullScreen, useFullScreen } from '@/lib/platform/full-screen';
import { usePalette } from '@/lib/theme/use-theme';
import { Player } from './Player';

const WebPage = later(() => import('@/components/media/WebPage'));

type Props = Pick<ComponentProps<typeof Screen>, 'onBack'> & {
  title: string;
  /** A video file, or one that comes with the app. */
  video?: string | number;
  /** A page that brings its own player. */
  page?: string;
  /**
   * Gives a frame twice as high as wide, at most 420 wide and so 840 high. Otherwise it is 16:9,
   * so that a width of 320 gives a height of 180.
   */
  isUpright?: boolean;
  head?: ReactNode;
  foot?: ReactNode;
};

/** A video among what is said of it, or alone in the whole window. It plays on from one to the other. */
export function VideoStage({ title, onBack, video, page = '', isUpright, head, foot }: Props) {
  const { cardBackground } = usePalette();
  const fullScreen = useFullScreen(useScreenSize());
  const { isFull, enterFullscreen, style } = fullScreen;
  // Used only outside full screen. The upright style comes after the common one, since later
  // entries win and it must replace the aspect ratio.
  const frame = [styles.frame, isUpright && styles.upright, { backgroundColor: cardBackground }];
  // In full screen, head and foot turn into null and don't vanish from the list of children. The
  // view with the video so keeps its position and type, and React keeps the same player mounted.
  // Wrapping that view, or rendering it in a separate branch for full screen, would start the
  // video over.
  return (
    <Screen title={title} onBack={onBack} bare={isFull} color={isFull ? '#000000' : undefined}>
      <ScrollView scrollEnabled={!isFull} contentContainerStyle={isFull ? styles.window : styles.page}>
        {isFull ? null : head}
        <View style={isFull ? (style ?? styles.full) : frame}>
          {video === undefined ? <WebPage url={page} isVideo /> : <Player source={video} />}
          {isFull ? <FullBar {...fullScreen} /> : null}
          {isFull || video === undefined ? null : (
            <Tap label="全屏" onPress={enterFullscreen} style={styles.expand}>
              <Icon name="expand" size={28} color="#ffffff" />
            </Tap>
          )}
        </View>
        {isFull ? null : foot}
      </ScrollView>
    </Screen>
  );
}

/**
 * Lies over the video with room for the insets on three sides, as a phone on its side may have its
 * notch left or right. The bar itself lets touches through (box-none), so that only its two
 * buttons keep them from the player.
 */
function FullBar({ exitFullscreen, toggleRotation }: FullScreen) {
  const { top, left, right } = useSafeAreaInsets();
  return (
    <View style={[styles.bar, { paddingTop: top + 12, paddingLeft: left + 16, paddingRight: right + 16 }]}>
      <BarButton icon="contract" title="退出" onPress={exitFullscreen} />
      <BarButton icon="phone-portrait-outline" title="旋转" onPress={toggleRotation} />
    </View>
  );
}

/**
 * The dark, half-transparent ground keeps the white icon and text readable on bright video.
 */
const BarButton = ({ icon, title, onPress }: { icon: IconName; title: string; onPress: () => void }) => (
  <Tap onPress={onPress} style={styles.barButton}>
    <Icon name={icon} size={24} color="#ffffff" />
    <Text style={styles.barText}>{title}</Text>
  </Tap>
);

const styles = StyleSheet.create({
  page: { padding: 14, gap: 12 },
  frame: { width: '100%', aspectRatio: 16 / 9, borderRadius: 18, overflow: 'hidden' },
  upright: { maxWidth: 420, aspectRatio: 1 / 2, alignSelf: 'center' },
  expand: {
    position: 'absolute',
    right: 12,
    // The player's own controls lie along the lower edge.
    bottom: 60,
    padding: 6,
    borderRadius: 8,
    backgroundColor: 'rgba(0, 0, 0, 0.5)',
  },
  window: { flexGrow: 1, alignItems: 'center', justifyContent: 'center' },
  full: { flex: 1, width: '100%' },
  bar: {
    position: 'absolute',
    top: 0,
    left: 0,
    right: 0,
    flexDirection: 'row',
    justifyContent: 'space-between',
    pointerEvents: 'box-none',
  },
  barButton: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 6,
    paddingHorizontal: 12,
    paddingVertical: 8,
    borderRadius: 10,
    backgroundColor: 'rgba(0, 0, 0, 0.6)',
  },
  barText: { color: '#ffffff', fontSize: 15, fontWeight: '600' },
});
