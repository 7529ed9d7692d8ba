/*
 * Shows a single remote picture at screen size inside a zoomable area, with a notice over it until
 * it has loaded and two translucent bars that a tap toggles. The image's load and error events
 * drive one state, which picks spinner, error sign or nothing. The viewer owns that state, the
 * visibility of the bars and the running save, and hands what they need down to the bars, which
 * offer going back, saving, sharing and, for a picture with a content id, opening its text.
 */
import { StatusBar } from 'expo-status-bar';
import { useState } from 'react';
import { Image, StyleSheet, Text, View } from 'react-native';
import { Icon, type IconName, later, Spinner, Tap, useSafeAreaInsets, useScreenSize } from '@/components/ui';
import { savePicture, sharePicture } from '@/lib/library/keep-picture';
import { goBack, openPath } from '@/lib/navigation';
import { useBusy } from '@/lib/use-busy';

/**
 * The gestures module exports ZoomArea by name, so the import is wrapped into an object with a
 * default, the shape that a lazily loaded component is expected in.
 */
const ZoomArea = later(async () => ({ default: (await import('@/components/gestures')).ZoomArea }));

type Props = {
  url: string;
  title: string;
  /** The learner's content, whose words can be read. */
  photo: number | null;
};

/** One picture on black. A tap on it hides the bars, and brings them back. */
export function PictureViewer({ url, title, photo }: Props) {
  const { width, height } = useScreenSize();
  // Starts as 'loading' and is moved on by the image's onLoad or onError. The notice covers the
  // picture in the other two states, but takes no touches, so a tap still reaches the zoom area
  // beneath and toggles the bars.
  const [state, setState] = useState<'loading' | 'shown' | 'failed'>('loading');
  const [hasBars, setBars] = useState(true);
  // Held here and not in Bars, because Bars is unmounted whenever a tap hides it. What the hook
  // knows of a running save thus outlasts the bars, and the button can show it again when they
  // return.
  const saving = useBusy(() => savePicture(url));
  return (
    <View style={styles.screen}>
      <StatusBar style="light" />
      <ZoomArea onPress={() => setBars(!hasBars)}>
        <Image
          source={{ uri: url }}
          aria-label={title}
          resizeMode="contain"
          style={{ width, height }}
          onLoad={() => setState('shown')}
          onError={() => setState('failed')}
        />
      </ZoomArea>
      {state === 'shown' ? null : (
        <View role="status" style={styles.notice}>
          {state === 'loading' ? (
            <Spinner size="large" color="#ffffff" />
          ) : (
            <Icon name="alert-circle-outline" size={48} color="#999999" />
          )}
          <Text style={styles.noticeText}>{state === 'loading' ? '加载中…' : '图片加载失败'}</Text>
        </View>
      )}
      {hasBars ? <Bars url={url} title={title} photo={photo} saving={saving} /> : null}
    </View>
  );
}

/**
 * The insets are added to the padding, so that the buttons keep clear of notch and home indicator:
 * with a top inset of 47 the header is padded by 53. The empty view after the title is as wide as
 * the back button and keeps the title centred. A photo of null, or of 0, leaves out the text tool.
 */
function Bars({ url, title, photo, saving }: Props & { saving: ReturnType<typeof useBusy> }) {
  const { top, bottom } = useSafeAreaInsets();
  return (
    <>
      <View style={[styles.bar, styles.header, { paddingTop: top + 6 }]}>
        <Tap label="返回" onPress={goBack} style={styles.back}>
          <Icon name="chevron-back" size={26} color="#ffffff" />
        </Tap>
        <Text role="heading" numberOfLines={1} style={styles.title}>
          {title}
        </Text>
        <View style={styles.back} />
      </View>
      <View style={[styles.bar, styles.tools, { paddingBottom: bottom + 12 }]}>
        <Tool
          icon="download-outline"
          title={saving.busy ? '保存中' : '保存'}
          busy={saving.busy}
          onPress={saving.run}
        />
        <Tool icon="share-outline" title="分享" onPress={() => sharePicture(url)} />
        {photo ? (
          <Tool
            icon="text-outline"
            title="文字"
            onPress={() => openPath('/text-content', { contentId: photo, title })}
          />
        ) : null}
      </View>
    </>
  );
}

type ToolProps = { icon: IconName; title: string; busy?: boolean; onPress: () => void };

/**
 * While busy, the spinner takes the icon's place and the caption stays. Tools that pass no busy
 * keep their icon.
 */
const Tool = ({ icon, title, busy, onPress }: ToolProps) => (
  <Tap onPress={onPress} busy={busy} style={styles.tool}>
    {busy ? <Spinner color="#ffffff" /> : <Icon name={icon} size={22} color="#ffffff" />}
    <Text style={styles.caption}>{title}</Text>
  </Tap>
);

const styles = StyleSheet.create({
  screen: { flex: 1, backgroundColor: '#000000' },
  notice: {
    ...StyleSheet.absoluteFill,
    alignItems: 'center',
    justifyContent: 'center',
    gap: 10,
    pointerEvents: 'none',
  },
  noticeText: { color: '#aaaaaa', fontSize: 14 },
  bar: {
    position: 'absolute',
    left: 0,
    right: 0,
    flexDirection: 'row',
    alignItems: 'center',
    backgroundColor: 'rgba(0, 0, 0, 0.45)',
  },
  header: { top: 0, justifyContent: 'space-between', paddingHorizontal: 4, paddingBottom: 6 },
  back: { width: 44, height: 44, alignItems: 'center', justifyContent: 'center' },
  title: { flexShrink: 1, maxWidth: 240, color: '#ffffff', fontSize: 16, fontWeight: '700' },
  tools: { bottom: 0, justifyContent: 'center', gap: 40, paddingTop: 12 },
  tool: { minWidth: 44, alignItems: 'center', gap: 4 },
  caption: { color: '#ffffff', fontSize: 11 },
});
