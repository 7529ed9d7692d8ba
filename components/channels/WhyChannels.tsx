/*
 * Draws a fixed banner that explains what channels are good for: a tag, a headline, a paragraph
 * and a row of columns. It takes no props and keeps no state. The columns come from a small table.
 * Its colours are written out instead of taken from the theme, because the white text has to stand
 * on the same gradient in every theme.
 */
import { LinearGradient } from 'expo-linear-gradient';
import { StyleSheet, Text, View } from 'react-native';
import { Icon, type IconName } from '@/components/ui';

/**
 * Each entry has exactly two lines, joined by a line break, which keeps the columns alike in
 * height. The title is also the React key, so it must be unique. The order is that on screen, and
 * every column after the first gets a dividing line on its left.
 */
const PILLARS: { icon: IconName; title: string; lines: [string, string] }[] = [
  { icon: 'time-outline', title: '按期追更', lines: ['时间顺序清晰', '更新频率一目了然'] },
  { icon: 'albums-outline', title: '资料随期到', lines: ['每期附题库与资料', '告别网盘领取'] },
  { icon: 'flash-outline', title: '应用内即学', lines: ['直接刷题背诵', '无需切换工具'] },
];

/** What one opens a channel for. */
export const WhyChannels = () => (
  <LinearGradient
    colors={['#6676F6', '#866DFF', '#A879FF']}
    start={{ x: 0, y: 0 }}
    end={{ x: 1, y: 1 }}
    style={styles.card}
  >
    <View style={styles.circle} />
    <View style={styles.tag}>
      <Icon name="megaphone" size={12} color="#ffffff" />
      <Text style={styles.tagText}>为什么要创建频道</Text>
    </View>
    <Text style={styles.headline}>把你的资料与题库，按更新顺序持续沉淀给关注者</Text>
    <Text style={styles.text}>
      过去你在公众号、群、网盘里追更新——资料散落在网盘里去领取，没有时间顺序，也看不到更新频率。在频道里，每一次更新都能直接附上资料与题库，订阅者按期追看、应用内刷题背诵，无需再跳网盘。
    </Text>
    <View style={styles.pillars}>
      {PILLARS.map(({ icon, title, lines }, place) => (
        <View key={title} style={[styles.pillar, place > 0 && styles.divided]}>
          <View style={styles.disc}>
            <Icon name={icon} size={16} color="#ffffff" />
          </View>
          <Text style={styles.pillarTitle}>{title}</Text>
          <Text style={styles.pillarText}>{lines.join('\n')}</Text>
        </View>
      ))}
    </View>
  </LinearGradient>
);

/**
 * The circle is positioned absolutely and takes no room in the layout. It is 150 wide and high and
 * pushed out by 40 on the right and 50 at the top, so 110 by 100 of its box stays inside; the
 * card's hidden overflow cuts off the rest. It comes first among the children so that the text is
 * drawn over it. Both round shapes need a radius of half their width, 75 of 150 and 15 of 30, so
 * change these together.
 */
const styles = StyleSheet.create({
  card: { gap: 10, borderRadius: 16, overflow: 'hidden', padding: 16 },
  circle: {
    position: 'absolute',
    top: -50,
    right: -40,
    width: 150,
    height: 150,
    borderRadius: 75,
    backgroundColor: 'rgba(255, 255, 255, 0.12)',
  },
  tag: {
    alignSelf: 'flex-start',
    flexDirection: 'row',
    alignItems: 'center',
    gap: 4,
    borderRadius: 10,
    paddingHorizontal: 8,
    paddingVertical: 3,
    backgroundColor: 'rgba(255, 255, 255, 0.2)',
  },
  tagText: { color: '#ffffff', fontSize: 11, fontWeight: '600' },
  headline: { color: '#ffffff', fontSize: 17, lineHeight: 25, fontWeight: '700' },
  text: { color: '#ffffff', fontSize: 13, lineHeight: 20 },
  pillars: {
    flexDirection: 'row',
    borderRadius: 12,
    backgroundColor: 'rgba(30, 20, 90, 0.28)',
    paddingVertical: 10,
  },
  pillar: { flex: 1, alignItems: 'center', gap: 4, paddingHorizontal: 4 },
  divided: { borderLeftWidth: StyleSheet.hairlineWidth, borderColor: 'rgba(255, 255, 255, 0.4)' },
  disc: {
    width: 30,
    height: 30,
    borderRadius: 15,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: 'rgba(255, 255, 255, 0.2)',
  },
  pillarTitle: { color: '#ffffff', fontSize: 13, fontWeight: '700' },
  pillarText: { color: '#ffffff', fontSize: 11, lineHeight: 16, textAlign: 'center' },
});
