import { useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { Icon, Tap } from '@/components/ui';
import { type ChatCard, textIn } from '@/lib/chat/cards';

const PURPLE = '#7b1fa2';
const GENDERS: Record<string, string> = { male: '男', female: '女' };

/** What an assistant reads out of the hour of a birth, in colours of its own. */
export function FortuneCard({ card }: { card: ChatCard }) {
  const [isWhole, setWhole] = useState(false);
  const said = (name: string) => textIn(card, name);
  const [pillar, hour, health, advice] = ['year_pillar', 'shichen', 'health', 'advice'].map(said);
  const details = [
    ['💼', '事业', said('career')],
    ['💰', '财运', said('wealth')],
    ['💝', '感情', said('love')],
    ['🏥', '健康', isWhole ? health : ''],
  ];
  const lucky = [
    ['幸运色', said('lucky_color')],
    ['幸运数字', said('lucky_number')],
  ];
  return (
    <View style={styles.card}>
      <View style={styles.head}>
        <Text style={styles.ball}>🔮</Text>
        <View style={styles.words}>
          <Text style={styles.title}>八字命盘分析</Text>
          <Text style={styles.text}>
            {said('birth_date')} · {said('birth_time')} · {GENDERS[said('gender')] ?? said('gender')}
          </Text>
        </View>
        <Text style={styles.stars}>{said('overall') || '★★★★☆'}</Text>
      </View>
      <View style={styles.body}>
        {pillar ? (
          <View style={styles.row}>
            <Text style={styles.tag}>年柱 {pillar}</Text>
            {hour ? <Text style={styles.tag}>时辰 {hour}</Text> : null}
          </View>
        ) : null}
        {details.map(([icon, label, text]) =>
          text ? (
            <View key={label} style={styles.row}>
              <Text>{icon}</Text>
              <Text style={styles.label}>{label}</Text>
              <Text style={[styles.words, styles.text]}>{text}</Text>
            </View>
          ) : null,
        )}
        {health && !isWhole ? (
          <Tap onPress={() => setWhole(true)} style={styles.more}>
            <Text style={styles.label}>展开更多</Text>
            <Icon name="chevron-down" size={14} color={PURPLE} />
          </Tap>
        ) : null}
        <View style={styles.row}>
          {lucky.map(([label, text]) =>
            text ? (
              <Text key={label} style={styles.text}>
                {label} {text}
              </Text>
            ) : null,
          )}
        </View>
        {advice ? <Text style={styles.advice}>💡 {advice}</Text> : null}
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  card: { overflow: 'hidden', borderRadius: 14, backgroundColor: '#ffffff' },
  head: { flexDirection: 'row', alignItems: 'center', gap: 10, padding: 14, backgroundColor: '#f3e5f5' },
  ball: { fontSize: 24 },
  words: { flex: 1 },
  title: { fontSize: 16, fontWeight: '700', color: PURPLE },
  text: { fontSize: 13, lineHeight: 19, color: '#4a3b52' },
  stars: { fontSize: 13, color: PURPLE },
  body: { gap: 10, padding: 14 },
  row: { flexDirection: 'row', gap: 8 },
  tag: {
    overflow: 'hidden',
    borderRadius: 8,
    paddingHorizontal: 8,
    fontSize: 13,
    lineHeight: 22,
    color: PURPLE,
    backgroundColor: '#f3e5f5',
  },
  label: { fontSize: 13, lineHeight: 19, fontWeight: '600', color: PURPLE },
  more: { flexDirection: 'row', alignItems: 'center', gap: 4, alignSelf: 'flex-start' },
  advice: {
    overflow: 'hidden',
    borderRadius: 10,
    padding: 10,
    fontSize: 13,
    lineHeight: 19,
    color: '#5d4037',
    backgroundColor: '#fff8e1',
  },
});
