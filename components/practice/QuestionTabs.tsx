/*
 * Shows the reading and writing around a question as tabs in one card: explanation, topics, notes
 * of others and one's own note. Which tabs are offered follows from the practice state and the
 * question, worked out anew on each render. The only state kept is the last tab picked, together
 * with the set it was picked from. The panels are drawn below the tabs, and the explanation also
 * leads on to the AI page with the question as payload.
 */
import { useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { Icon, Tap } from '@/components/ui';
import type { PublicQuestionNote, QuestionBankItem } from '@/lib/api/question-banks';
import { openPath } from '@/lib/navigation';
import { usePracticeLook, VERDICT_COLORS } from '@/lib/practice/look';
import { isEssayQuestionItem } from '@/lib/practice/questions';
import type { QuestionPractice } from '@/lib/practice/use-question-practice';
import { encodeBankQuestionQaPayload } from '@/lib/question-bank/qa-payload';
import { shortTime } from '@/lib/time';
import { MyNote } from './MyNote';
import { QuestionHtml } from './QuestionHtml';
import { PracticeCard } from './QuestionLook';

type Tab = 'analysis' | 'points' | 'peer-note' | 'my-note';
/**
 * A Record over Tab, so a new tab without a title fails the type check.
 */
const TITLES: Record<Tab, string> = {
  analysis: '答案解析',
  points: '相关考点',
  'peer-note': '刷友笔记',
  'my-note': '我的笔记',
};

type Props = { item: QuestionBankItem; practice: QuestionPractice };

/** What there is to read and write about a question. The first tab opens by itself, also when more arrives. */
export function QuestionTabs({ item, practice }: Props) {
  const { borderColor, textColor, themePrimary, accentText } = usePracticeLook();
  const { showAnswer, hidesAnswer, publicNotes } = practice;
  const points = pointsOf(item);
  // The order here is the order on screen, and the first one opens by itself. The explanation and
  // one's own note wait for the answer to be shown. Notes of others could give the answer away and
  // so stay out while it is hidden; the topics need only exist.
  const offered: Tab[] = [
    ...(showAnswer ? (['analysis'] as const) : []),
    ...(points.length ? (['points'] as const) : []),
    ...(publicNotes.length && !hidesAnswer ? (['peer-note'] as const) : []),
    ...(showAnswer ? (['my-note'] as const) : []),
  ];
  // Remembers the pick with the set of tabs that was on offer, so a change of that set sets it
  // aside without an effect.
  const [picked, pick] = useState<{ tab: Tab; among: string }>();
  const among = offered.join();
  // If 'points' was picked while it stood alone and the answer is then shown, the set becomes
  // "analysis,points,my-note". It no longer matches, so the explanation opens. Should the old set
  // come back, the old pick counts again.
  const open = picked?.among === among ? picked.tab : offered[0];
  // Nothing on offer leaves no card at all; the hooks above have run by then, as they must on each
  // render.
  if (!open) return null;
  return (
    <PracticeCard style={styles.card}>
      <View role="tablist" style={[styles.tabs, { borderColor }]}>
        {offered.map((tab) => (
          <Tap
            key={tab}
            role="tab"
            aria-selected={tab === open}
            onPress={() => pick({ tab, among })}
            style={styles.tab}
          >
            <Text style={[styles.tabTitle, { color: tab === open ? accentText : textColor }]}>
              {TITLES[tab]}
            </Text>
            {tab === open ? <View style={[styles.bar, { backgroundColor: themePrimary }]} /> : null}
          </Tap>
        ))}
      </View>
      {open === 'analysis' ? <Analysis item={item} practice={practice} /> : null}
      {open === 'points' ? <Points points={points} /> : null}
      {open === 'peer-note' ? publicNotes.map((note) => <PeerNote key={note.id} note={note} />) : null}
      {open === 'my-note' ? <MyNote notes={practice} /> : null}
    </PracticeCard>
  );
}

/**
 * The category goes first, then the tags, trimmed, without blanks or repeats. A category " 函数 "
 * with the tags "函数" and "" gives just "函数". Points uses the texts as keys, so they have to be
 * unique.
 */
function pointsOf({ category_label, tags }: QuestionBankItem) {
  const points = [category_label, ...(tags ?? [])].map((point) => point?.trim() ?? '');
  return [...new Set(points.filter(Boolean))];
}

/**
 * Shows the right options where there are any, then the explanation or a note that there is none,
 * and last the way to the AI.
 */
function Analysis({ item, practice }: Props) {
  const { iconColor, rightColor, themePrimary, accentText, fontScale } = usePracticeLook();
  const { selectedLabel, correctAnswer, showAnswer, isCorrect } = practice;
  // Capital letters are picked out and joined: "ACD" and "A,C,D" both give "A、C、D". An answer
  // without capitals is taken as it stands. The g flag is needed, since match would otherwise
  // return the first letter only.
  const right = correctAnswer.match(/[A-Z]/g)?.join('、') ?? correctAnswer;
  const askAI = () => {
    // Built at the tap, so it carries the pick and the verdict of that moment. showAnswer goes
    // along, so the payload tells whether the answer was already in view.
    const question = { item, selectedLabel, correctAnswer, showAnswer, isCorrect };
    openPath('/qa/bank-question', { p: encodeURIComponent(encodeBankQuestionQaPayload(question)) });
  };
  // The line with the right options needs an answer, options to refer to, and a question that
  // isn't an essay. An explanation of nothing but blanks counts as missing.
  return (
    <>
      {right && item.options?.length && !isEssayQuestionItem(item) ? (
        <View style={styles.right}>
          <Icon name="checkmark-circle" size={18} color={VERDICT_COLORS.correct} />
          <Text style={[styles.rightText, { color: rightColor, fontSize: 13 * fontScale }]}>
            本题正确选项：<Text style={styles.rightLabels}>{right}</Text>
          </Text>
        </View>
      ) : null}
      {item.explanation?.trim() ? (
        <QuestionHtml html={item.explanation} color={iconColor} fontSize={13} lineHeight={20} />
      ) : (
        <Text
          style={[
            styles.missing,
            { color: `${iconColor}aa`, fontSize: 13 * fontScale, lineHeight: 20 * fontScale },
          ]}
        >
          暂无解析，可点击下方按钮向 AI 提问。
        </Text>
      )}
      <Tap
        onPress={askAI}
        style={[styles.ask, { borderColor: `${themePrimary}44`, backgroundColor: `${themePrimary}10` }]}
      >
        <Icon name="chatbubble-ellipses-outline" size={16} color={accentText} />
        <Text style={[styles.askTitle, { color: accentText }]}>还是不懂，问问 AI</Text>
      </Tap>
    </>
  );
}

function Points({ points }: { points: string[] }) {
  const { iconColor, themePrimary, accentText } = usePracticeLook();
  // The same accent at two strengths; the appended digits are opacity, so themePrimary must be a
  // six-digit hex colour.
  const chip = {
    color: accentText,
    borderColor: `${themePrimary}30`,
    backgroundColor: `${themePrimary}12`,
  };
  return (
    <>
      <View style={styles.points}>
        {points.map((point) => (
          <Text key={point} style={[styles.point, chip]}>
            {point}
          </Text>
        ))}
      </View>
      <Text style={[styles.small, { color: iconColor }]}>这些标签可作为复习该题时的知识线索。</Text>
    </>
  );
}

/**
 * The body is shown as plain text, unlike the explanation: tags in it would appear as written.
 */
function PeerNote({ note: { author, body, updated_at } }: { note: PublicQuestionNote }) {
  const { textColor, iconColor, borderColor, fontScale } = usePracticeLook();
  // Tests for emptiness and not just for null, so a nickname of blanks falls through to the
  // display id, and an empty one of those to the numbered name, for example 用户 7.
  const name = author.nickname?.trim() || author.user_displayid || `用户 ${author.id}`;
  return (
    <View style={[styles.note, { borderColor }]}>
      <View style={styles.noteHead}>
        <Text numberOfLines={1} style={[styles.author, { color: textColor }]}>
          {name}
        </Text>
        <Text style={[styles.small, { color: iconColor }]}>{shortTime(updated_at)}</Text>
      </View>
      <Text selectable style={{ color: iconColor, fontSize: 13 * fontScale, lineHeight: 20 * fontScale }}>
        {body}
      </Text>
    </View>
  );
}

/**
 * The card drops its padding above because the tabs are 44 high themselves. The bar under the open
 * tab is placed absolutely, so switching tabs moves no text.
 */
const styles = StyleSheet.create({
  card: { gap: 12, paddingTop: 0 },
  tabs: { flexDirection: 'row', gap: 18, borderBottomWidth: StyleSheet.hairlineWidth },
  tab: { minHeight: 44, justifyContent: 'center' },
  tabTitle: { fontSize: 14, fontWeight: '600' },
  bar: { position: 'absolute', left: 0, right: 0, bottom: 0, height: 2.5, borderRadius: 2 },
  right: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 6,
    borderWidth: StyleSheet.hairlineWidth,
    borderRadius: 10,
    padding: 10,
    borderColor: `${VERDICT_COLORS.correct}44`,
    backgroundColor: `${VERDICT_COLORS.correct}12`,
  },
  rightText: { flexShrink: 1 },
  rightLabels: { fontSize: 15, fontWeight: '700' },
  missing: { fontStyle: 'italic' },
  ask: {
    minHeight: 42,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: 6,
    borderWidth: 1,
    borderRadius: 12,
  },
  askTitle: { fontSize: 14, fontWeight: '600' },
  points: { flexDirection: 'row', flexWrap: 'wrap', gap: 8 },
  point: {
    borderWidth: 1,
    borderRadius: 14,
    paddingHorizontal: 12,
    paddingVertical: 3,
    fontSize: 13,
    lineHeight: 20,
  },
  small: { fontSize: 12 },
  note: { gap: 6, borderWidth: 1, borderRadius: 10, padding: 10 },
  noteHead: { flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between', gap: 8 },
  author: { flexShrink: 1, fontSize: 13, fontWeight: '600' },
});
