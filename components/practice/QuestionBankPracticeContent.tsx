/*
 * Builds the whole practice page around one practice object, which useQuestionPractice makes from
 * the input and the user. The outer component sets scheme and look from that object and remounts
 * the page when the summary comes or goes. The page holds which sheet is open and handles
 * submitting and help, while Content chooses between skeleton, summary, empty state, failure and
 * question. Everything below reads and changes the round through the same practice object, so no
 * part keeps a copy of it.
 */
import { type Href, useFocusEffect } from 'expo-router';
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { ReportSheet } from '@/components/report/ReportSheet';
import {
  CardSkeleton,
  Column,
  EmptyState,
  GuestLoginBanner,
  getSafeTopPadding,
  Scheme,
  SmartKeyboardAvoidingView,
  ThemedErrorBanner,
  useSafeAreaInsets,
} from '@/components/ui';
import { ApiError } from '@/lib/api/error';
import { isLoggedIn } from '@/lib/api/session';
import { FEEDBACK_SOURCE_QUESTION_PRACTICE, openStudyHelpFeedback } from '@/lib/launchers/study-help';
import { leaveFor, openSignIn } from '@/lib/navigation';
import { useIsGuest } from '@/lib/person';
import { alert, choose } from '@/lib/platform/dialog';
import type { Question } from '@/lib/platform/questions';
import { feedbackDraft } from '@/lib/practice/feedback-draft';
import { filterOf, type PracticeInput, titleOf } from '@/lib/practice/filters';
import { PracticeLookProvider, usePracticeLook } from '@/lib/practice/look';
import { type QuestionPractice, useQuestionPractice } from '@/lib/practice/use-question-practice';
import { recordQuestionBankOpened } from '@/lib/question-bank/last-opened';
import { signedInFirst } from '@/lib/sign-in/signed-in-first';
import { PracticeAnswerSheet } from './PracticeAnswerSheet';
import { PracticeBottomBar } from './PracticeBottomBar';
import { PracticeListenSpeechSheet } from './PracticeListenSpeechSheet';
import { PracticeNotice } from './PracticeNotice';
import { PracticeQuestionContent } from './PracticeQuestionContent';
import { PracticeSettingsSheet } from './PracticeSettingsSheet';
import { PracticeSummaryView } from './PracticeSummaryView';
import { PracticeSwipeContainer } from './PracticeSwipeContainer';
import { PracticeTopBar } from './PracticeTopBar';
import { SubmitDialog } from './SubmitDialog';

type Props = {
  input: PracticeInput;
  userId?: number;
  /** Where the questions come from, which doesn't lie beneath after a reload. */
  origin: Href;
  /** Is told once the round is handed in. */
  onCompleted: () => void;
};

/** Answering questions, one at a time, from wherever they come. */
export function QuestionBankPracticeContent({ input, userId, origin, onCompleted }: Props) {
  // Held above the keyed PracticePage: the remount there forgets which sheet was open, but not the
  // round.
  const practice = useQuestionPractice(input, userId);
  // Tied to focus and not to mounting, so coming back to this page from another one records the
  // bank again.
  useFocusEffect(() => {
    recordQuestionBankOpened(String(input.bankId));
  });
  const { themeMode, fontSizeLevel } = practice;
  return (
    <Scheme dark={themeMode === 'night'}>
      <PracticeLookProvider themeMode={themeMode} fontSizeLevel={fontSizeLevel}>
        <PracticePage
          // With a new key, open sheets close when the summary comes or goes.
          key={practice.pendingSettlementElapsedSec === null ? 'questions' : 'summary'}
          practice={practice}
          input={input}
          origin={origin}
          onCompleted={onCompleted}
        />
      </PracticeLookProvider>
    </Scheme>
  );
}

/**
 * The user matters only to the hook above; the page gets the finished practice instead.
 */
type PageProps = Omit<Props, 'userId'> & { practice: QuestionPractice };
type Panel = 'settings' | 'listening' | 'answers' | 'submit' | 'report';

const HELP: Question<'feedback' | 'report' | null> = {
  title: '帮助与反馈',
  choices: [
    { label: '使用帮助与反馈', value: 'feedback' },
    { label: '举报此题', value: 'report', destructive: true },
    { label: '取消', value: null, cancel: true },
  ],
};

/**
 * Holds the single piece of state of the page, the open panel, and hands out openers and props for
 * the sheets.
 */
function PracticePage({ practice, input, origin, onCompleted }: PageProps) {
  const { currentItem, practiceMode } = practice;
  const { pageBgColor } = usePracticeLook();
  // Where the top bar ends: the same safe padding with 8 as in PracticeTopBar, then 40 for its row
  // and 4 below it. The settings and listening sheets get it as their top.
  const underBar = getSafeTopPadding(useSafeAreaInsets().top, 8) + 44;
  // One value for all five panels, so opening one closes another and two can't lie over each
  // other.
  const [opened, setOpened] = useState<Panel | null>(null);
  // Returns a handler and doesn't open anything itself: open('settings') can be given to onPress
  // as it is.
  const open = (panel: Panel) => () => setOpened(panel);
  // The two props that the sheets share; closing any of them sets the one state back to null.
  const panel = (name: Panel) => ({ visible: opened === name, onClose: () => setOpened(null) });

  // There are three ways out. Success tells the parent, a submission that waits only closes the
  // dialog, and a failure is explained. If the user is signed in when it fails, the dialog stays
  // open and submitting can be tried again from there.
  async function handleSubmitPractice() {
    const { success, waits } = await practice.submitPractice();
    if (success) onCompleted();
    else if (waits) setOpened(null);
    else {
      // The sign-in can't open while something lies over this page.
      if (!(await isLoggedIn())) setOpened(null);
      // The message about the network comes only if signedInFirst resolves to true; otherwise the
      // missing sign-in was the matter, and a second message would mislead.
      if (await signedInFirst('提交失败', '登录后才能提交，答题记录已存在本机。'))
        alert('提交失败', '网络异常或服务暂不可用，请稍后重试。');
    }
  }
  // Without a current question there is nothing to report, so the choice is skipped and feedback
  // opens directly. Cancelling gives null, which matches neither branch.
  async function openHelp() {
    const wanted = currentItem ? await choose(HELP) : 'feedback';
    if (wanted === 'report') setOpened('report');
    if (wanted === 'feedback')
      openStudyHelpFeedback({
        feedbackSource: FEEDBACK_SOURCE_QUESTION_PRACTICE,
        draftBody: feedbackDraft(input, practiceMode, currentItem),
      });
  }
  // While explanations are looked through again, the result is the summary, with nothing to
  // submit; otherwise the submit dialog comes first. The bottom bar and the answer sheet share
  // this handler.
  const showResult = practice.explainReviewMode ? practice.showSummary : open('submit');

  return (
    <SmartKeyboardAvoidingView style={[styles.page, { backgroundColor: pageBgColor }]}>
      <PracticeTopBar
        title={titleOf(input)}
        practiceMode={practiceMode}
        changePracticeMode={practice.changePracticeMode}
        onBack={() => leaveFor(origin)}
        onHelp={openHelp}
        onOpenSettings={open('settings')}
      />
      <PracticeNotice practice={practice} />
      <Content
        practice={practice}
        input={input}
        onSubmit={showResult}
        onOpenAnswerSheet={open('answers')}
        onOpenListening={open('listening')}
      />
      <PracticeSettingsSheet {...panel('settings')} top={underBar} practice={practice} />
      <PracticeListenSpeechSheet {...panel('listening')} top={underBar} practice={practice} />
      <PracticeAnswerSheet {...panel('answers')} practice={practice} onViewPracticeResult={showResult} />
      <SubmitDialog {...panel('submit')} practice={practice} onSubmit={handleSubmitPractice} />
      {currentItem ? (
        <ReportSheet {...panel('report')} targetType="quiz_question" targetId={currentItem.id} />
      ) : null}
    </SmartKeyboardAvoidingView>
  );
}

/**
 * onSubmit and onOpenAnswerSheet aren't read by Content: they land in its rest props and are
 * spread onto PracticeBottomBar, so their names must match the props there.
 */
type ContentProps = {
  practice: QuestionPractice;
  input: PracticeInput;
  onSubmit: () => void;
  onOpenAnswerSheet: () => void;
  onOpenListening: () => void;
};

/**
 * The order of the checks counts: loading hides everything else, the summary goes before errors
 * and empty lists, and only then does the number of places matter.
 */
function Content({ practice, input, onOpenListening, ...bar }: ContentProps) {
  if (practice.loading)
    return (
      // The gestures are loaded together with the questions: added later, they would swallow a tap.
      <Column style={styles.page}>
        <PracticeSwipeContainer practice={practice}>
          <Waiting />
        </PracticeSwipeContainer>
      </Column>
    );
  // Made once for two spots below: in place of the empty state, and in place of a question that
  // isn't there. An error while a question is at hand isn't shown here.
  const failed = practice.error ? <Failed error={practice.error} onRetry={practice.retry} /> : null;
  // Compared with null, because a round settled after 0 seconds must show its summary too.
  if (practice.pendingSettlementElapsedSec !== null) return <PracticeSummaryView practice={practice} />;
  // With no places an error goes first; otherwise a failed load would read as a filter that found
  // nothing.
  if (!practice.places.length) {
    const { emptyIcon, emptyTitle } = filterOf(input.filterMode);
    return failed ?? <EmptyState icon={emptyIcon} title={emptyTitle} />;
  }
  // The places are known here, but the current question may still be missing. Only the inside of
  // the swipe container changes then, so swiping and the bottom bar stay available while it loads
  // or after it failed.
  return (
    <>
      <Column style={styles.page}>
        <PracticeSwipeContainer practice={practice}>
          {practice.currentItem ? (
            <PracticeQuestionContent practice={practice} onOpenListenSpeechSettings={onOpenListening} />
          ) : (
            (failed ?? <Waiting />)
          )}
        </PracticeSwipeContainer>
      </Column>
      <PracticeBottomBar practice={practice} {...bar} />
    </>
  );
}

const Waiting = () => (
  <View aria-label="加载中" style={styles.waiting}>
    <CardSkeleton height={140} />
    <CardSkeleton height={200} />
    <CardSkeleton height={120} />
  </View>
);

/**
 * Offers a guest the sign-in on a 404, where a retry would bring the same answer; any other error
 * gets its message and a retry. An error without a message falls back to a general text.
 */
function Failed({ error, onRetry }: { error: Error; onRetry: () => void }) {
  const isGuest = useIsGuest();
  // To a guest, a private bank looks like one that doesn't exist.
  const isClosed = isGuest && error instanceof ApiError && error.status === 404;
  return (
    <View style={styles.notice}>
      {isClosed ? (
        <GuestLoginBanner onPress={openSignIn} style={styles.guest} />
      ) : (
        <ThemedErrorBanner message={error.message || '加载失败'} onRetry={onRetry} />
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  page: { flex: 1 },
  notice: { paddingTop: 16 },
  guest: { marginHorizontal: 16 },
  waiting: { gap: 12, padding: 14 },
});
