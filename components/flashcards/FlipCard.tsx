import { type ReactNode, useLayoutEffect, useRef, useState } from 'react';
import { Animated, StyleSheet, Text, View } from 'react-native';
import { Icon, Tap, useScreenSize } from '@/components/ui';
import type { Flashcard } from '@/lib/api/study-items';
import { type FlashcardSettings, notesOf } from '@/lib/flashcards/settings';
import { useStudyLook } from '@/lib/study/look';
import { useTint } from '@/lib/theme/use-theme';

type Props = { card: Flashcard; settings: FlashcardSettings };
type FlipProps = Props & {
  isFlipped: boolean;
  /** Names the side that shows, where nothing above the card does. */
  face?: string;
  hint: string;
  onFlip: () => void;
};

/** A card of which one side shows. */
export function FlipCard({ card, settings, isFlipped, face, hint, onFlip }: FlipProps) {
  const { cardColor, borderColor, iconColor } = useStudyLook();
  const notes = notesOf(card, settings);
  const minHeight = 0.36 * useScreenSize().height;
  return (
    <Turning side={isFlipped}>
      <Tap
        dim={0.9}
        onPress={onFlip}
        style={[styles.card, styles.flips, { minHeight, backgroundColor: cardColor, borderColor }]}
      >
        {face ? <FaceBadge text={face} isBack={isFlipped} /> : null}
        <View style={styles.hint}>
          <Icon name="refresh-outline" size={14} color={iconColor} />
          <Text style={[styles.hintText, { color: iconColor }]}>{hint}</Text>
        </View>
        <Side text={isFlipped ? card.back : card.front} />
        {isFlipped ? <BackNotes notes={notes.back} /> : <Notes notes={notes.front} />}
      </Tap>
    </Turning>
  );
}

/** A card whose sides stand one above the other. */
export function BothSides({ card, settings }: Props) {
  const { cardColor, borderColor } = useStudyLook();
  const notes = notesOf(card, settings);
  return (
    <View style={[styles.card, { backgroundColor: cardColor, borderColor }]}>
      <Label text="问题" />
      <Side text={card.front} />
      <Notes notes={notes.front} />
      <View style={[styles.line, { backgroundColor: borderColor }]} />
      <Label text="答案" />
      <Side text={card.back} />
      <BackNotes notes={notes.back} />
    </View>
  );
}

function FaceBadge({ text, isBack }: { text: string; isBack: boolean }) {
  const { accentText, softColor } = useStudyLook();
  const back = useTint({ color: '#15803d', fill: '#dcfce7' });
  const { color, fill: backgroundColor } = isBack ? back : { color: accentText, fill: softColor };
  return <Text style={[styles.face, { color, backgroundColor }]}>{text}</Text>;
}

const TURN = { inputRange: [0, 1], outputRange: ['0deg', '-70deg'] };

/** Shows the other side at once, while it comes round. */
function Turning({ side, children }: { side: boolean; children: ReactNode }) {
  const [turn] = useState(() => new Animated.Value(0));
  const before = useRef(side);
  useLayoutEffect(() => {
    if (before.current === side) return;
    before.current = side;
    turn.setValue(1);
    Animated.timing(turn, { toValue: 0, duration: 180, useNativeDriver: true }).start();
  }, [turn, side]);
  return (
    <Animated.View style={{ transform: [{ perspective: 1200 }, { rotateY: turn.interpolate(TURN) }] }}>
      {children}
    </Animated.View>
  );
}

function Label({ text }: { text: string }) {
  const { iconColor } = useStudyLook();
  return <Text style={[styles.label, { color: iconColor }]}>{text}</Text>;
}

function Side({ text }: { text: string }) {
  const { textColor, fontScale } = useStudyLook();
  return (
    <Text style={[styles.side, { color: textColor, fontSize: 22 * fontScale, lineHeight: 34 * fontScale }]}>
      {text}
    </Text>
  );
}

function Notes({ notes }: { notes: string[] }) {
  const { iconColor, fontScale } = useStudyLook();
  return notes.map((note) => (
    <Text
      key={note}
      style={[styles.note, { color: iconColor, fontSize: 13 * fontScale, lineHeight: 20 * fontScale }]}
    >
      {note}
    </Text>
  ));
}

function BackNotes({ notes }: { notes: string[] }) {
  const { softColor } = useStudyLook();
  if (!notes.length) return null;
  return (
    <View style={[styles.notes, { backgroundColor: softColor }]}>
      <Notes notes={notes} />
    </View>
  );
}

const styles = StyleSheet.create({
  card: { alignItems: 'center', gap: 14, borderWidth: 1, borderRadius: 18, padding: 20 },
  flips: { justifyContent: 'center', paddingTop: 44 },
  hint: { position: 'absolute', top: 14, right: 14, flexDirection: 'row', alignItems: 'center', gap: 4 },
  face: {
    position: 'absolute',
    top: 10,
    left: 14,
    overflow: 'hidden',
    borderRadius: 11,
    paddingHorizontal: 10,
    fontSize: 12,
    lineHeight: 22,
    fontWeight: '600',
  },
  hintText: { fontSize: 12 },
  label: { fontSize: 12, fontWeight: '600' },
  side: { alignSelf: 'stretch', fontWeight: '700', textAlign: 'center' },
  note: { alignSelf: 'stretch' },
  line: { alignSelf: 'stretch', height: StyleSheet.hairlineWidth },
  notes: { alignSelf: 'stretch', gap: 6, borderRadius: 12, padding: 12 },
});
