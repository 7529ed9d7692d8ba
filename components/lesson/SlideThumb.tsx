/*
 * Draws one slide as a small tile with its title, a summary line and its page number. Background
 * and text colours come from the deck's theme and the title's accent from the slide and theme
 * together, while the border follows the app's palette so that the tile stands out on the card
 * around it. The whole tile is one button, and what a press does is left to the caller.
 */
import { StyleSheet, Text, View } from 'react-native';
import { Tap } from '@/components/ui';
import type { Slide } from '@/lib/api/library';
import { accentOf, slideSummaryLine } from '@/lib/slides/deck';
import { getSlidesThemeTokens } from '@/lib/slides/looks';
import { usePalette } from '@/lib/theme/use-theme';

/**
 * `index` counts from zero, and both the spoken label and the badge add one: index 0 is page 1.
 */
type Props = { slide: Slide; index: number; theme: string; onPress: () => void };

/** What a slide says, small, in the colours of its deck. */
export function SlideThumb({ slide, index, theme, onPress }: Props) {
  const { border } = usePalette();
  const { slideBg, text } = getSlidesThemeTokens(theme);
  // A quote gets a fixed word even if it has a title; another slide without a title gets an empty
  // string, so the label never reads "undefined".
  const title = slide.layout === 'quote' ? '「引用」' : (slide.title ?? '');
  return (
    <Tap
      label={`第 ${index + 1} 页 ${title}`}
      onPress={onPress}
      style={[styles.slide, { backgroundColor: slideBg, borderColor: border }]}
    >
      <Text numberOfLines={2} style={[styles.title, { color: accentOf(slide, theme) }]}>
        {title}
      </Text>
      <Text numberOfLines={2} style={[styles.summary, { color: text }]}>
        {slideSummaryLine(slide)}
      </Text>
      <View style={styles.badge}>
        <Text style={styles.number}>{index + 1}</Text>
      </View>
    </Tap>
  );
}

/**
 * Two tiles of 48.5% fill a row and leave 3% between them when the parent spreads them apart.
 */
const styles = StyleSheet.create({
  slide: {
    width: '48.5%',
    aspectRatio: 16 / 9,
    alignItems: 'center',
    justifyContent: 'center',
    gap: 4,
    overflow: 'hidden',
    borderRadius: 12,
    borderWidth: StyleSheet.hairlineWidth,
    padding: 8,
  },
  title: { fontSize: 12, lineHeight: 16, fontWeight: '700', textAlign: 'center' },
  // Ends before the badge.
  summary: { fontSize: 10, lineHeight: 14, textAlign: 'center', paddingHorizontal: 14 },
  badge: {
    position: 'absolute',
    right: 6,
    bottom: 6,
    borderRadius: 6,
    paddingHorizontal: 5,
    backgroundColor: 'rgba(15,23,42,0.75)',
  },
  number: { fontSize: 10, lineHeight: 15, color: '#ffffff' },
});
