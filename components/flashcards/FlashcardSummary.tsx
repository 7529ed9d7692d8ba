import { ScrollView, StyleSheet, Text, View } from 'react-native';
import { Column, Figure, Icon, type IconName, Tap } from '@/components/ui';
import type { FlashcardStudy } from '@/lib/flashcards/use-flashcard-study';
import { openPath } from '@/lib/navigation';
import { percent } from '@/lib/percent';
import { useStudyLook } from '@/lib/study/look';
import { DOUBLE_PRESS, useStayed } from '@/lib/use-stayed';

/** How a round went, and what can follow it. */
export function FlashcardSummary({ study }: { study: FlashcardStudy }) {
  const { cardColor, softColor, borderColor, textColor, iconColor, accentText, themePrimary } =
    useStudyLook();
  const { cards, knownCount, unknownCount, source, title } = study;
  const openChapters = () => {
    const { contentId, nodeId, courseId } = source;
    openPath('/anki', { contentId, title, nodeId: nodeId ?? '', courseId: courseId ?? '' });
  };
  return (
    <ScrollView>
      <Column style={styles.page}>
        <View style={[styles.card, { backgroundColor: cardColor, borderColor }]}>
          <View style={[styles.badge, { backgroundColor: `${themePrimary}1f` }]}>
            <Icon name="albums-outline" size={32} color={themePrimary} />
          </View>
          <Text role="heading" style={[styles.title, { color: textColor }]}>
            闪卡学习完成
          </Text>
          <Text style={[styles.score, { color: accentText }]}>{percent(knownCount, cards.length)} 分</Text>
          <View style={styles.figures}>
            <Figure label="已掌握" value={knownCount} color={accentText} labelColor={iconColor} />
            <Figure label="待复习" value={unknownCount} color="#ef4444" labelColor={iconColor} />
            <Figure label="总计" value={cards.length} color={textColor} labelColor={iconColor} />
          </View>
        </View>
        {unknownCount ? (
          <Action
            icon="refresh-outline"
            title={`只复习未掌握 (${unknownCount}张)`}
            color={accentText}
            fill={softColor}
            onPress={study.retryUnknown}
          />
        ) : null}
        <Action
          icon="albums-outline"
          title="全部重新学习"
          color="#ffffff"
          fill={themePrimary}
          onPress={study.retryAll}
        />
        {study.hasGroups ? (
          <Action
            icon="list-outline"
            title="章节列表"
            color={textColor}
            fill={cardColor}
            onPress={openChapters}
          />
        ) : null}
        <Action
          icon="star-outline"
          iconColor="#f59e0b"
          title="查看收藏闪卡"
          color={textColor}
          fill={cardColor}
          onPress={() => openPath('/anki/favorites')}
        />
      </Column>
    </ScrollView>
  );
}

type ActionProps = {
  icon: IconName;
  iconColor?: string;
  title: string;
  color: string;
  fill: string;
  onPress: () => void;
};

function Action({ icon, iconColor, title, color, fill, onPress }: ActionProps) {
  const { borderColor } = useStudyLook();
  const hasSettled = useStayed(DOUBLE_PRESS);
  return (
    <Tap
      disabled={!hasSettled}
      onPress={onPress}
      style={[styles.action, { backgroundColor: fill, borderColor }]}
    >
      <Icon name={icon} size={18} color={iconColor ?? color} />
      <Text style={[styles.actionTitle, { color }]}>{title}</Text>
    </Tap>
  );
}

const styles = StyleSheet.create({
  page: { gap: 12, padding: 16 },
  card: { alignItems: 'center', gap: 10, borderWidth: 1, borderRadius: 18, padding: 24, marginBottom: 4 },
  badge: { width: 64, height: 64, borderRadius: 32, alignItems: 'center', justifyContent: 'center' },
  title: { fontSize: 20, fontWeight: '700' },
  score: { fontSize: 34, fontWeight: '800' },
  figures: { alignSelf: 'stretch', flexDirection: 'row', marginTop: 8 },
  action: {
    // It waits for a moment only, which nobody needs to see.
    opacity: 1,
    minHeight: 50,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: 8,
    borderWidth: 1,
    borderRadius: 14,
  },
  actionTitle: { fontSize: 15, fontWeight: '600' },
});
