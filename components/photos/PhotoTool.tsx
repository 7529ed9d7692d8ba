/*
 * Takes a picture from the album or the camera and shows it beside what is made of it, on two
 * pages that are swiped sideways. The kind decides the wording and the controls: an ID photo has a
 * choice of background and a button to make it, a scan has an export instead. Picking, making,
 * saving and exporting are done by usePhotoTool; this component holds only the chosen background
 * and the page width, and passes the prompt built from that background to the hook.
 */
import { useEffect, useRef, useState } from 'react';
import { Image, ScrollView, StyleSheet, Text, View } from 'react-native';
import {
  Button,
  Card,
  Icon,
  type IconName,
  Pill,
  Screen,
  Spinner,
  Tap,
  ThemedText,
  useScreenSize,
} from '@/components/ui';
import {
  buildIdPhotoPrompt,
  ID_PHOTO_BACKGROUNDS,
  PHOTO_TOOLS,
  type PhotoToolKind,
} from '@/lib/photos/tools';
import { usePalette } from '@/lib/theme/use-theme';
import { usePhotoTool } from './use-photo-tool';

/** Makes an ID photo of a portrait, or a clean sheet of a photographed one. */
export function PhotoTool({ kind }: { kind: PhotoToolKind }) {
  // The wording for each kind comes from one table, so the layout below branches only where the
  // controls differ.
  const words = PHOTO_TOOLS[kind];
  const isScan = kind === 'scan';
  // Holds the very object from the list, not a copy, because the swatches compare by identity.
  const [background, setBackground] = useState(ID_PHOTO_BACKGROUNDS[0]);
  // The prompt is built anew on each render, so the hook is handed the background chosen last. It
  // is passed for a scan as well, where no background can be chosen.
  const tool = usePhotoTool(kind, buildIdPhotoPrompt(background));
  const { picture, result, making, saving, exporting } = tool;
  // While something is being made, picking, shooting, saving and exporting are all disabled, so
  // the picture is not swapped through these buttons halfway.
  const { busy } = making;
  const { column } = useScreenSize();
  // A first guess, so that the pages have a width before layout: a column of 400 less a padding of
  // 14 on both sides gives 372. onLayout then puts the measured width in its place.
  const [width, setWidth] = useState(column - 2 * styles.page.padding);
  const pages = useRef<ScrollView>(null);
  // A picture that has just been picked stands on the first page.
  useEffect(() => {
    // Without this, someone looking at the second page would not see the picture they just picked.
    // It runs when the picture changes, and a missing picture moves nothing.
    if (picture) pages.current?.scrollTo({ x: 0 });
  }, [picture]);
  const { mutedIcon } = usePalette();
  // Undefined for a scan and for the transparent choice, which lets the page fall back to the
  // card's own background.
  const backing = isScan || background.color === 'transparent' ? undefined : background.color;
  // Both pages share the measured width, so tapping the first scrolls by exactly one page and
  // tapping the second returns to 0. The second is backed by the colour chosen now, even if the
  // result shown was made with another. The veil needs both a picture and a running job, and a
  // scan has no button for making, so tool.make is not called from here for that kind.
  return (
    <Screen title={words.title}>
      <ScrollView contentContainerStyle={styles.page}>
        <View style={styles.row}>
          <Icon name="swap-horizontal-outline" size={16} color={mutedIcon} />
          <ThemedText type="heading" style={styles.label}>
            图片预览
          </ThemedText>
          <ThemedText type="hint">{words.hint}</ThemedText>
        </View>
        <ScrollView
          ref={pages}
          horizontal
          pagingEnabled
          showsHorizontalScrollIndicator={false}
          onLayout={({ nativeEvent }) => setWidth(nativeEvent.layout.width)}
        >
          <Page
            width={width}
            tag={words.original}
            icon="images-outline"
            onPress={() => pages.current?.scrollTo({ x: width })}
          >
            {picture ? (
              <Image source={{ uri: picture.uri }} resizeMode="contain" style={styles.picture} />
            ) : (
              <Nothing icon={words.glyph} text={words.none} />
            )}
            {picture && busy ? (
              <View style={styles.veil}>
                <Spinner size="large" color="#ffffff" />
                <Text style={styles.veilText}>{words.busy}</Text>
              </View>
            ) : null}
          </Page>
          <Page
            width={width}
            tag={words.result}
            icon="checkmark-circle"
            badge={words.badge}
            onPress={() => pages.current?.scrollTo({ x: 0 })}
            color={backing}
          >
            {result ? (
              <Image source={{ uri: result }} resizeMode="contain" style={styles.picture} />
            ) : (
              <Nothing
                icon="sparkles-outline"
                text={busy ? words.making : words.waiting}
                color={backing && background.ink}
              />
            )}
          </Page>
        </ScrollView>
        <ThemedText type="hint" style={styles.center}>
          {words.swipe}
        </ThemedText>
        <View style={styles.row}>
          <Button
            kind="soft"
            icon="images-outline"
            title={isScan ? '相册' : '从相册选'}
            disabled={busy}
            onPress={tool.pick}
            style={styles.half}
          />
          <Button
            kind="soft"
            icon="camera-outline"
            title="拍照"
            disabled={busy}
            onPress={tool.shoot}
            style={styles.half}
          />
        </View>
        {isScan ? null : (
          <>
            <Backgrounds chosen={background} onChoose={setBackground} />
            <Button
              icon="sparkles"
              title={result ? '按当前底色重新生成' : '生成证件照'}
              busy={busy}
              disabled={!picture}
              onPress={tool.make}
            />
          </>
        )}
        <View style={styles.row}>
          <Button
            icon="download-outline"
            title={isScan ? '保存相册' : '保存到相册'}
            busy={saving.busy}
            disabled={!result || busy}
            onPress={saving.run}
            style={[styles.half, styles.save]}
          />
          {isScan ? (
            <Button
              kind="soft"
              icon="share-outline"
              title="导出"
              busy={exporting.busy}
              disabled={!result || busy}
              onPress={exporting.run}
              style={styles.half}
            />
          ) : null}
        </View>
        <ThemedText type="hint">{words.tip}</ThemedText>
      </ScrollView>
    </Screen>
  );
}

type PageProps = {
  /**
   * Has to match the scroll view around it: paging stops at multiples of that width, and a
   * narrower page would come to rest off its edge.
   */
  width: number;
  tag: string;
  icon: IconName;
  /**
   * Does more than add a pill: it also turns the icon and the border green, and makes the frame
   * solid instead of dashed.
   */
  badge?: string;
  /**
   * Fills the frame behind the picture, and shows wherever a contained picture leaves room.
   */
  color?: string;
  /** Goes on to the next page, for whoever has a mouse. */
  onPress?: () => void;
  /**
   * The frame clips what it holds, so a picture or a veil keeps to the rounded corners.
   */
  children: React.ReactNode;
};

/**
 * One page of the preview: a line with icon and tag above a framed area that can be tapped.
 */
function Page({ width, tag, icon, badge, color, onPress, children }: PageProps) {
  const { cardBackground, border, mutedIcon } = usePalette();
  // Undefined without a badge, so each ?? below falls back to the palette's colour.
  const green = badge ? '#16a34a' : undefined;
  return (
    <View style={{ width }}>
      <View style={styles.tag}>
        <Icon name={icon} size={14} color={green ?? mutedIcon} />
        <ThemedText type="hint">{tag}</ThemedText>
        {badge ? <Pill label={badge} color="#15803d" fill="#dcfce7" /> : null}
      </View>
      <Tap
        role="group"
        dim={1}
        onPress={onPress}
        style={[
          styles.frame,
          { backgroundColor: color ?? cardBackground, borderColor: green ?? border },
          !badge && styles.dashed,
        ]}
      >
        {children}
      </Tap>
    </View>
  );
}

/**
 * Fills an empty frame with an icon and a line of text. A colour tints both, for a backing on
 * which the usual muted tone may not be legible; without one, the theme's tones apply.
 */
function Nothing({ icon, text, color }: { icon: IconName; text: string; color?: string }) {
  const { mutedIcon } = usePalette();
  return (
    <View style={styles.nothing}>
      <Icon name={icon} size={48} color={color ?? mutedIcon} />
      <ThemedText type="hint" style={[styles.center, color && { color }]}>
        {text}
      </ThemedText>
    </View>
  );
}

/**
 * The type of one entry, taken from the list itself, so it follows any change to the entries.
 */
type Background = (typeof ID_PHOTO_BACKGROUNDS)[0];

/**
 * A row of swatches that act as radio buttons. The choice is held by the parent, and choosing one
 * does not start the making; it only changes the prompt and the backing of the second page.
 */
function Backgrounds({ chosen, onChoose }: { chosen: Background; onChoose: (one: Background) => void }) {
  const { primary, border } = usePalette();
  return (
    <Card style={styles.card}>
      <ThemedText type="heading" style={styles.label}>
        证件照底色
      </ThemedText>
      <ThemedText type="hint">所选颜色写入提示词；横向预览区第二张为成片衬色。</ThemedText>
      <View role="radiogroup" style={styles.colors}>
        {ID_PHOTO_BACKGROUNDS.map((one) => {
          // Compares objects, not keys: this works because chosen comes out of this same list, and
          // a copy with equal fields would leave no swatch marked.
          const isChosen = one === chosen;
          // A transparent swatch would be invisible, so it is drawn in grey with a word on it.
          const isClear = one.color === 'transparent';
          // The chosen border is 2 wide instead of 1, but the swatch has a fixed size of 40 and
          // borders are drawn inside it, so the row does not shift.
          return (
            <Tap
              key={one.key}
              role="radio"
              aria-checked={isChosen}
              label={one.label}
              onPress={() => onChoose(one)}
              style={styles.color}
            >
              <View
                style={[
                  styles.swatch,
                  {
                    backgroundColor: isClear ? '#f0f0f0' : one.color,
                    borderColor: isChosen ? primary : border,
                    borderWidth: isChosen ? 2 : 1,
                  },
                ]}
              >
                {isClear ? <Text style={styles.clear}>透明</Text> : null}
              </View>
              <ThemedText type="hint">{one.label}</ThemedText>
            </Tap>
          );
        })}
      </View>
    </Card>
  );
}

/** Limited in width, and so in height: in a wide window the buttons below stay in sight. */
const PREVIEW = { width: '100%', maxWidth: 420, alignSelf: 'center' } as const;

/**
 * PREVIEW is spread into both the tag and the frame, which keeps the tag aligned with the frame's
 * edges. The frame takes its height from its width: at the limit of 420, a ratio of 10 to 11 makes
 * it 462 high. The veil fills the frame and is laid over the picture, so it has to be rendered
 * after it.
 */
const styles = StyleSheet.create({
  page: { gap: 12, padding: 14 },
  row: { flexDirection: 'row', alignItems: 'center', gap: 8 },
  label: { flex: 1 },
  tag: { ...PREVIEW, height: 28, flexDirection: 'row', alignItems: 'center', gap: 6 },
  frame: {
    ...PREVIEW,
    aspectRatio: 10 / 11,
    borderWidth: 1.5,
    borderRadius: 16,
    overflow: 'hidden',
    marginRight: 1,
  },
  dashed: { borderStyle: 'dashed' },
  picture: { width: '100%', height: '100%' },
  veil: {
    ...StyleSheet.absoluteFill,
    alignItems: 'center',
    justifyContent: 'center',
    gap: 12,
    backgroundColor: 'rgba(0, 0, 0, 0.45)',
  },
  veilText: { color: '#ffffff', fontSize: 14 },
  nothing: { flex: 1, alignItems: 'center', justifyContent: 'center', gap: 12, padding: 24 },
  center: { textAlign: 'center' },
  half: { flex: 1 },
  save: { backgroundColor: '#15803d' },
  card: { gap: 8, padding: 14 },
  colors: { flexDirection: 'row', justifyContent: 'space-between' },
  color: { alignItems: 'center', gap: 4, minWidth: 48 },
  swatch: { width: 40, height: 40, borderRadius: 10, alignItems: 'center', justifyContent: 'center' },
  clear: { color: '#6b7280', fontSize: 11 },
});
