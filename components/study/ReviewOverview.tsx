import { StyleSheet, View } from 'react-native';
import { Button, Card, Figure, Icon, type IconName, ThemedText } from '@/components/ui';
import { usePalette } from '@/lib/theme/use-theme';

type Props = {
  /** Stand under the three figures: how many there are, in how many banks or decks, and one that isn't counted yet. */
  captions: readonly [all: string, parted: string, uncounted: string];
  total: number;
  parts: number;
  color: string;
  icon?: IconName;
  advice: string;
  /** Opens the thing with the most of them. */
  openFullest: { title: string; onPress: () => void };
  /** Stands over the things to choose from. */
  choose: string;
};

/** How much there is to review over all, and where to begin. */
export function ReviewOverview({
  captions: [all, parted, uncounted],
  total,
  parts,
  color,
  icon = 'bulb-outline',
  advice,
  openFullest,
  choose,
}: Props) {
  const { accentText, text, mutedIcon, softBackground } = usePalette();
  return (
    <View style={styles.head}>
      <Card style={styles.overview}>
        <ThemedText type="heading">总览</ThemedText>
        <View style={styles.figures}>
          <Figure label={all} value={total} color={color} />
          <Figure label={parted} value={parts} color={text} />
          <Figure label={uncounted} value="—" color={mutedIcon} />
        </View>
      </Card>
      <View style={[styles.advice, { backgroundColor: softBackground }]}>
        <Icon name={icon} size={18} color={accentText} />
        <ThemedText style={styles.words}>{advice}</ThemedText>
      </View>
      <Button {...openFullest} />
      <ThemedText type="heading" style={styles.choose}>
        {choose}
      </ThemedText>
    </View>
  );
}

const styles = StyleSheet.create({
  head: { gap: 12 },
  overview: { gap: 14, padding: 16 },
  figures: { flexDirection: 'row' },
  advice: { flexDirection: 'row', alignItems: 'center', gap: 8, borderRadius: 12, padding: 12 },
  words: { flex: 1, fontSize: 14, lineHeight: 21 },
  choose: { marginTop: 8 },
});
