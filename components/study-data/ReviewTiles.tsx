/*
 * Offers five ways into review as a row of tiles, four of them with a count taken from the study
 * overview. Most tiles open their page directly. Notes belong to a single bank, so that tile first
 * opens a sheet in which a bank is picked, and the bank's id goes along to the notes page. Whether
 * the sheet is open is the only state held here; the counts are worked out from `overview` on each
 * render.
 */
import { useState } from 'react';
import { ScrollView, StyleSheet, Text, View } from 'react-native';
import { BottomSheet, Card, Icon, type IconName, ListRow, Tap, ThemedText } from '@/components/ui';
import type { StudyOverview } from '@/lib/api/study-records';
import { openPath, openTools } from '@/lib/navigation';
import { useColorScheme } from '@/lib/theme/use-theme';
import { useCloseOnBlur } from '@/lib/use-close-on-blur';

/**
 * Each pair holds the background first and the border second; `Tile` takes them apart by position,
 * so the order matters. `tint` is the same in both schemes and colours the icon and the badge. The
 * keys `light` and `dark` have to match what `useColorScheme` returns.
 */
const ACCENTS = {
  red: {
    tint: '#dc2626',
    light: ['#fef2f2', 'rgba(220, 38, 38, 0.26)'],
    dark: ['rgba(220, 38, 38, 0.2)', 'rgba(248, 113, 113, 0.4)'],
  },
  yellow: {
    tint: '#ca8a04',
    light: ['#fefce8', 'rgba(202, 138, 4, 0.28)'],
    dark: ['rgba(234, 179, 8, 0.2)', 'rgba(234, 179, 8, 0.42)'],
  },
  blue: {
    tint: '#5B8DEE',
    light: ['#EEF3FE', 'rgba(91, 141, 238, 0.22)'],
    dark: ['rgba(91, 141, 238, 0.18)', 'rgba(91, 141, 238, 0.38)'],
  },
  teal: {
    tint: '#0d9488',
    light: ['#f0fdfa', 'rgba(13, 148, 136, 0.22)'],
    dark: ['rgba(13, 148, 136, 0.18)', 'rgba(13, 148, 136, 0.38)'],
  },
};

/** The ways into review, each with how much waits there. */
export function ReviewTiles({ overview }: { overview: StudyOverview }) {
  // `unknown_cards` and `favorites` arrive as finished totals, while wrong answers and notes are
  // stored per bank and have to be added up.
  const { banks, unknown_cards, favorites } = overview;
  // Set by the notes tile only when there is at least one bank. Without banks the sheet would be
  // empty, so the tile opens the tools page instead.
  const [isPicking, setPicking] = useState(false);
  // Adds one field over all banks: banks with 3 and 4 wrong answers give 7. Without banks the
  // starting value 0 is the result, and the tile then shows no badge.
  const countOf = (what: 'wrong' | 'notes') => banks.reduce((sum, bank) => sum + bank[what], 0);
  // The sheet is state of this component and not a page, so it needs its own way to close when the
  // learner goes elsewhere.
  useCloseOnBlur(() => setPicking(false));
  return (
    <Card style={styles.card}>
      <View style={styles.head}>
        <Icon name="albums-outline" size={16} color="#d97706" />
        <ThemedText type="heading">快捷复习入口</ThemedText>
      </View>
      <View style={styles.tiles}>
        <Tile
          label="错题本"
          icon="close-circle-outline"
          accent="red"
          count={countOf('wrong')}
          onPress={() => openPath('/question-bank/wrong')}
        />
        <Tile
          label="不懂闪卡"
          icon="alert-circle-outline"
          accent="red"
          count={unknown_cards}
          onPress={() => openPath('/anki/unknown')}
        />
        <Tile
          label="收藏夹"
          icon="star-outline"
          accent="yellow"
          count={favorites}
          onPress={() => openPath('/study-favorites-hub')}
        />
        <Tile
          label="笔记本"
          icon="journal-outline"
          accent="blue"
          count={countOf('notes')}
          onPress={() => (banks.length ? setPicking(true) : openTools())}
        />
        <Tile
          label="最近学习"
          icon="time-outline"
          accent="teal"
          onPress={() => openPath('/study-sessions')}
        />
      </View>
      <BottomSheet visible={isPicking} onClose={() => setPicking(false)} title="选择题库 · 题目笔记">
        <ScrollView>
          {banks.map(({ id, title, notes }) => (
            <ListRow
              key={id}
              icon="reader-outline"
              title={title}
              right={<ThemedText type="hint">{notes} 道</ThemedText>}
              onPress={() => {
                // Closed before the page opens, so that the sheet is not left over the new page or
                // found open on the way back.
                setPicking(false);
                openPath('/question-bank/notes', { id });
              }}
            />
          ))}
        </ScrollView>
      </BottomSheet>
    </Card>
  );
}

/**
 * `accent` is limited to the keys of `ACCENTS`, so a new colour has to be added there first.
 */
type TileProps = {
  label: string;
  icon: IconName;
  accent: keyof typeof ACCENTS;
  /**
   * Left out where there is nothing to count, as for recent study. Zero is treated the same way:
   * no badge, and no number in the spoken label.
   */
  count?: number;
  onPress: () => void;
};

/**
 * Builds the spoken label from the same count as the badge, so a tile with 7 wrong answers is read
 * as “错题本，7” and not as a name followed by a loose number.
 */
function Tile({ label, icon, accent, count, onPress }: TileProps) {
  // Taking `tint` out leaves just the two schemes in `schemes`, which the next line can then index
  // by the current one.
  const { tint, ...schemes } = ACCENTS[accent];
  const [backgroundColor, borderColor] = schemes[useColorScheme()];
  return (
    <Tap label={count ? `${label}，${count}` : label} onPress={onPress} style={styles.tile}>
      <View style={[styles.icon, { backgroundColor, borderColor }]}>
        <Icon name={icon} size={28} color={tint} />
        {count ? <Text style={[styles.badge, { backgroundColor: tint }]}>{count}</Text> : null}
      </View>
      <ThemedText numberOfLines={1} style={styles.label}>
        {label}
      </ThemedText>
    </Tap>
  );
}

/**
 * The badge is 18 high with a radius of 9, so one digit sits in a circle and more digits stretch
 * it to a pill. `overflow: 'hidden'` is needed for iOS to round the background of a Text. The
 * negative offsets let it overlap the corner of the icon.
 */
const styles = StyleSheet.create({
  card: { padding: 14, gap: 12 },
  head: { flexDirection: 'row', alignItems: 'center', gap: 6 },
  tiles: { flexDirection: 'row' },
  tile: { flex: 1, alignItems: 'center', gap: 6 },
  icon: {
    width: 52,
    height: 52,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 12,
    borderWidth: 1,
  },
  badge: {
    position: 'absolute',
    top: -7,
    right: -7,
    minWidth: 18,
    overflow: 'hidden',
    borderRadius: 9,
    paddingHorizontal: 4,
    fontSize: 11,
    lineHeight: 18,
    fontWeight: '700',
    textAlign: 'center',
    color: '#ffffff',
  },
  label: { fontSize: 12 },
});
