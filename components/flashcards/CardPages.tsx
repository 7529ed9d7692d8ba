import { ScrollView, StyleSheet, Text, View } from 'react-native';
import { SwipeContainer } from '@/components/study/SwipeContainer';
import { Icon, Tap } from '@/components/ui';
import type { Flashcard } from '@/lib/api/study-items';
import type { FlashcardStudy } from '@/lib/flashcards/use-flashcard-study';
import { useStudyLook } from '@/lib/study/look';
import { AnswerButtons } from './AnswerButtons';
import { ElapsedTime } from './ElapsedTime';
import { BothSides, FlipCard } from './FlipCard';

const FACES = { memorize: '背卡 · 正反同屏', listen: '听卡 · 朗读', normal: '正面 · 问题' };

/** The card that is studied, between its neighbours. */
export function CardPages({ study }: { study: FlashcardStudy }) {
  const { cards, currentIndex, goTo, isFlipped } = study;
  const pageAt = (place: number, flipped: boolean) => {
    const card = cards[place];
    return card && <CardPage key={card.id} study={study} card={card} place={place} isFlipped={flipped} />;
  };
  return (
    <SwipeContainer
      places={[...cards.keys()]}
      currentIndex={currentIndex}
      goTo={goTo}
      renderAside={(place) => pageAt(place, false)}
    >
      {pageAt(currentIndex, isFlipped)}
    </SwipeContainer>
  );
}

type PageProps = { study: FlashcardStudy; card: Flashcard; place: number; isFlipped: boolean };

function CardPage({ study, card, place, isFlipped }: PageProps) {
  const { textColor, iconColor, softColor, accentText, themePrimary } = useStudyLook();
  const { cards, studyMode, settings } = study;
  const isListening = studyMode === 'listen';
  const showsBack = isFlipped || studyMode === 'memorize';
  const face = studyMode === 'normal' && isFlipped ? '背面 · 答案' : FACES[studyMode];
  const [tag] = card.tags ?? [];
  return (
    <ScrollView contentContainerStyle={styles.page}>
      <View style={[styles.status, { backgroundColor: softColor }]}>
        <Text style={[styles.place, { color: textColor }]}>
          {place + 1}/{cards.length}
        </Text>
        <ElapsedTime clock={study.clock} />
        <Text style={[styles.face, { color: accentText }]}>{face}</Text>
      </View>
      {isListening ? (
        <Tap onPress={study.replay} style={[styles.replay, { backgroundColor: softColor }]}>
          <Icon name="volume-high-outline" size={18} color={accentText} />
          <Text style={[styles.replayTitle, { color: accentText }]}>重播朗读</Text>
        </Tap>
      ) : null}
      {tag?.trim() ? (
        <Text
          numberOfLines={1}
          style={[styles.tag, { color: accentText, backgroundColor: `${themePrimary}1a` }]}
        >
          {tag}
        </Text>
      ) : null}
      {studyMode === 'memorize' ? (
        <BothSides card={card} settings={settings} />
      ) : (
        <FlipCard
          card={card}
          settings={settings}
          isFlipped={isFlipped}
          hint={isListening ? '听卡 · 点击翻面' : '点击翻转'}
          onFlip={study.flip}
        />
      )}
      {showsBack ? (
        <AnswerButtons answer={study.answer} />
      ) : (
        <View style={styles.tip}>
          <Icon name="albums-outline" size={18} color={iconColor} />
          <Text style={[styles.tipText, { color: iconColor }]}>
            {isListening
              ? '听卡会朗读正反面，可点击卡片查看答案并评估掌握程度'
              : '点击卡片查看答案，然后评估掌握程度'}
          </Text>
        </View>
      )}
    </ScrollView>
  );
}

const styles = StyleSheet.create({
  page: { gap: 12, padding: 16, paddingTop: 12, paddingBottom: 24 },
  status: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
    gap: 8,
    borderRadius: 10,
    paddingHorizontal: 12,
    paddingVertical: 8,
  },
  place: { fontSize: 13, fontWeight: '700' },
  face: { fontSize: 12, fontWeight: '600' },
  replay: {
    height: 44,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: 6,
    borderRadius: 10,
  },
  replayTitle: { fontSize: 14, fontWeight: '600' },
  tag: {
    alignSelf: 'flex-start',
    overflow: 'hidden',
    borderRadius: 10,
    paddingHorizontal: 10,
    paddingVertical: 3,
    fontSize: 12,
  },
  tip: { flexDirection: 'row', alignItems: 'center', gap: 8, paddingHorizontal: 4 },
  tipText: { flex: 1, fontSize: 13, lineHeight: 19 },
});
