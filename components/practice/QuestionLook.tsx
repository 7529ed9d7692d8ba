/*
 * Holds the look that parts of the practice page share: the card, the head line of a question and
 * the row of an option. Nothing here keeps state or judges an answer; the verdict and the pick
 * come in with OptionState, and a tap goes out through onPress. All three draw on the practice
 * look for colours. Several tints are made by adding two hex digits of opacity to a colour, so
 * those colours must be written as # with six digits.
 */
import type { ReactNode } from 'react';
import { Image, StyleSheet, Text, View, type ViewProps } from 'react-native';
import { Tap } from '@/components/ui';
import type { QuestionBankItem, QuestionOption } from '@/lib/api/question-banks';
import { usePracticeLook, VERDICT_COLORS } from '@/lib/practice/look';
import type { OptionState } from '@/lib/practice/option-state';
import { normalizeAnswer, typeTag } from '@/lib/practice/questions';
import type { RoundBadge } from '@/lib/practice/round';
import type { QuestionPractice } from '@/lib/practice/use-question-practice';

/** Whatever stands on the practice page in a frame of its own. */
export function PracticeCard({ style, ...rest }: ViewProps) {
  // The caller's style comes last and can override the card's, as QuestionTabs does with the
  // padding above.
  const { cardColor, borderColor } = usePracticeLook();
  return <View style={[styles.card, { backgroundColor: cardColor, borderColor }, style]} {...rest} />;
}

/**
 * Entries without a colour take the accent of the current look, which differs by theme and so
 * can't stand in this constant.
 */
const BADGES: Record<RoundBadge, { label: string; color?: string }> = {
  none: { label: '练习中' },
  current_in_progress: { label: '练习中' },
  current_submitted: { label: '本轮已提交', color: '#10b981' },
  last_submitted_summary: { label: '上期已提交', color: '#d97706' },
};

type HeadProps = {
  item: QuestionBankItem;
  index: number;
  /**
   * Only these three fields are needed, so a caller doesn't have to hold a whole practice.
   */
  practice: Pick<QuestionPractice, 'places' | 'roundBadge' | 'explainReviewMode'>;
  children?: ReactNode;
};

/** Which question it is, of what kind, and how the round stands. */
export function QuestionHead({ item, index, practice, children }: HeadProps) {
  const { iconColor, themePrimary, accentText } = usePracticeLook();
  const { places, roundBadge, explainReviewMode } = practice;
  // Looking back keeps the label of the round and adds to it, but replaces its colour. The default
  // accent applies only to a badge that has no colour.
  const { label, color = accentText } = explainReviewMode
    ? { label: `${BADGES[roundBadge].label}·回看解析`, color: '#7c3aed' }
    : BADGES[roundBadge];
  // Counts by position among the places, not by index: with places 4, 9 and 12, index 9 shows as
  // 2/3. An index that isn't among them would show as 0.
  return (
    <View style={styles.head}>
      <Text role="heading" style={[styles.place, { color: iconColor }]}>
        {places.indexOf(index) + 1}/{places.length}
      </Text>
      <Text style={[styles.tag, { color: accentText, borderColor: `${themePrimary}55` }]}>
        {typeTag(item)}
      </Text>
      <Text
        numberOfLines={1}
        style={[styles.badge, { color, borderColor: `${color}55`, backgroundColor: `${color}14` }]}
      >
        {label}
      </Text>
      {children}
    </View>
  );
}

/**
 * Spoken as part of the label of an option, since the verdict is otherwise told by the colour of
 * the edge alone.
 */
const VERDICTS = { correct: '正确选项', wrong: '选错了' };

type OptionProps = {
  option: QuestionOption;
  state: OptionState;
  /** Several can be picked. */
  many?: boolean;
  disabled?: boolean;
  /** Without it the row only shows: its text is cut, and pictures are left out. */
  onPress?: () => void;
};

/**
 * Draws the same content in two ways: with onPress as a control that can be tapped, without it as
 * a plain view. The second form also leaves out the mark for the pick, but keeps the colours of
 * pick and verdict.
 */
export function OptionRow({ option, state: { picked, verdict }, many, disabled, onPress }: OptionProps) {
  const look = usePracticeLook();
  const { cardColor, borderColor, textColor, pictureLook, themePrimary, accentText, fontScale } = look;
  const { label, text, image_url } = option;
  // The verdict goes before the pick: a picked option that turns out wrong gets the wrong colour
  // on its edge, while its bubble still shows that it was picked.
  const edge = verdict ? VERDICT_COLORS[verdict] : picked ? themePrimary : borderColor;
  const style = [styles.option, { backgroundColor: cardColor, borderColor: edge }];
  // The text body is at least 32 high, like the bubble, so a single line stands level with the
  // letter at the normal size. The body grows with the reading size, the bubble doesn't.
  const content = (
    <>
      <View style={[styles.bubble, { borderColor: picked ? themePrimary : '#c5d1ef' }]}>
        <Text style={[styles.letter, { color: picked ? accentText : '#6a7db7', fontSize: 16 * fontScale }]}>
          {normalizeAnswer(label)}
        </Text>
      </View>
      <View style={[styles.optionBody, { minHeight: 32 * fontScale }]}>
        <Text
          numberOfLines={onPress ? undefined : 3}
          style={{ color: textColor, fontSize: 15 * fontScale, lineHeight: 20 * fontScale }}
        >
          {text}
        </Text>
        {image_url && onPress ? (
          <Image
            source={{ uri: image_url }}
            resizeMode="contain"
            aria-label={`选项 ${label} 配图`}
            style={[styles.optionPicture, pictureLook]}
          />
        ) : null}
      </View>
      {picked && onPress ? (
        <Text
          aria-label="你的选择"
          style={[
            styles.choice,
            { color: accentText, borderColor: themePrimary, backgroundColor: `${themePrimary}10` },
          ]}
        >
          选
        </Text>
      ) : null}
    </>
  );
  // No role and no label here, so it isn't announced as something to choose.
  if (!onPress) return <View style={style}>{content}</View>;
  // The role tells whether one or several can be picked. The label joins letter, text and verdict
  // and skips what is missing, as in "A 北京 正确选项" for a right option, or "A 北京" before there is a
  // verdict.
  return (
    <Tap
      role={many ? 'checkbox' : 'radio'}
      aria-checked={picked}
      label={[label, text, verdict && VERDICTS[verdict]].filter(Boolean).join(' ')}
      disabled={disabled}
      onPress={onPress}
      style={style}
    >
      {content}
    </Tap>
  );
}

const styles = StyleSheet.create({
  card: { borderWidth: 1, borderRadius: 14, padding: 14 },
  head: { flexDirection: 'row', alignItems: 'center', gap: 8 },
  place: { fontSize: 13, fontWeight: '600' },
  tag: { borderWidth: 1, borderRadius: 5, paddingHorizontal: 6, paddingVertical: 1, fontSize: 11 },
  badge: { borderWidth: 1, borderRadius: 10, paddingHorizontal: 8, paddingVertical: 1, fontSize: 11 },
  option: {
    // Once it can't be chosen any more it is still there to be read.
    opacity: 1,
    flexDirection: 'row',
    alignItems: 'flex-start',
    gap: 10,
    borderWidth: 1,
    borderRadius: 12,
    padding: 10,
  },
  bubble: {
    width: 32,
    height: 32,
    borderRadius: 16,
    borderWidth: 1,
    alignItems: 'center',
    justifyContent: 'center',
  },
  letter: { fontWeight: '600' },
  optionBody: { flex: 1, justifyContent: 'center', gap: 8 },
  optionPicture: { width: '100%', height: 160, borderRadius: 6 },
  choice: { borderWidth: 1, borderRadius: 5, paddingHorizontal: 5, paddingVertical: 1, fontSize: 11 },
});
