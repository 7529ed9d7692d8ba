import { StyleSheet, Text, View } from 'react-native';
import { ThemedText } from '@/components/ui';
import type { KnowledgePointCount } from '@/lib/api/question-banks';

/** The tags take them in turn. */
const COLORS = ['#6F8DFF', '#8b5cf6', '#ec4899', '#f59e0b', '#10b981', '#ef4444', '#06b6d4', '#6366f1'];

type Props = {
  points: KnowledgePointCount[];
  /** How many are shown; the rest are counted. */
  most?: number;
};

/** Knowledge points, each with the number of questions about it. */
export const PointTags = ({ points, most = 20 }: Props) => (
  <View style={styles.tags}>
    {points.slice(0, most).map(({ id, title, question_count }, place) => {
      const color = COLORS[place % COLORS.length];
      return (
        <View
          key={id}
          aria-label={`${title}，${question_count} 题`}
          style={[styles.tag, { borderColor: `${color}40`, backgroundColor: `${color}10` }]}
        >
          <Text numberOfLines={1} style={[styles.title, { color }]}>
            {title}
          </Text>
          <Text style={[styles.count, { color, backgroundColor: `${color}20` }]}>{question_count}</Text>
        </View>
      );
    })}
    {points.length > most ? <ThemedText type="hint">+{points.length - most} 个考点</ThemedText> : null}
  </View>
);

const styles = StyleSheet.create({
  tags: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', gap: 6 },
  tag: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 4,
    borderWidth: 1,
    borderRadius: 8,
    paddingVertical: 3,
    paddingHorizontal: 7,
  },
  title: { maxWidth: 120, fontSize: 12, fontWeight: '500' },
  count: {
    overflow: 'hidden',
    borderRadius: 7,
    paddingHorizontal: 5,
    paddingVertical: 1,
    fontSize: 11,
    fontWeight: '600',
  },
});
