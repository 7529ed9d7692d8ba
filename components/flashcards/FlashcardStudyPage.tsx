import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { ReportSheet } from '@/components/report/ReportSheet';
import { SwipeContainer } from '@/components/study/SwipeContainer';
import {
  CardSkeleton,
  Column,
  DetailScreenHeader,
  EmptyState,
  IconButton,
  Loaded,
  Scheme,
  useSafeAreaInsets,
} from '@/components/ui';
import { feedbackDraft } from '@/lib/flashcards/feedback-draft';
import { flashcardLook } from '@/lib/flashcards/look';
import type { StudySource } from '@/lib/flashcards/study';
import { useExportDeck } from '@/lib/flashcards/use-export-deck';
import { type FlashcardStudy, useFlashcardStudy } from '@/lib/flashcards/use-flashcard-study';
import { FEEDBACK_SOURCE_FLASHCARD_STUDY, openStudyHelpFeedback } from '@/lib/launchers/study-help';
import { backTo, lessonAt } from '@/lib/navigation';
import { choose } from '@/lib/platform/dialog';
import type { Question } from '@/lib/platform/questions';
import { STUDY_META } from '@/lib/study/kinds';
import { StudyLookContext, useStudyLook } from '@/lib/study/look';
import { useColorScheme } from '@/lib/theme/use-theme';
import { CardPages } from './CardPages';
import { FlashcardAnswerSheet } from './FlashcardAnswerSheet';
import { FlashcardBottomBar } from './FlashcardBottomBar';
import { FlashcardSettingsSheet } from './FlashcardSettingsSheet';
import { FlashcardSummary } from './FlashcardSummary';
import { StudyModeBar } from './StudyModeBar';

type Props = { source: StudySource; title: string };

/** Working through a deck, or one of its chapters, card by card. */
export function FlashcardStudyPage({ source, title }: Props) {
  const study = useFlashcardStudy(source, title);
  const { look, isDark } = flashcardLook(study.settings, useColorScheme());
  return (
    <Scheme dark={isDark}>
      <StudyLookContext value={look}>
        <StudyPage study={study} />
      </StudyLookContext>
    </Scheme>
  );
}

type Panel = 'settings' | 'answers' | 'report';

const HELP: Question<'feedback' | 'report' | null> = {
  title: '帮助与反馈',
  choices: [
    { label: '使用帮助与反馈', value: 'feedback' },
    { label: '举报此闪卡', value: 'report', destructive: true },
    { label: '取消', value: null, cancel: true },
  ],
};

function StudyPage({ study }: { study: FlashcardStudy }) {
  const { source, cards, completed, currentCard, knownCount, unknownCount } = study;
  const { pageBgColor, cardColor, borderColor, textColor, iconColor } = useStudyLook();
  const { top } = useSafeAreaInsets();
  const [opened, setOpened] = useState<Panel | null>(null);
  const panel = (name: Panel) => ({ visible: opened === name, onClose: () => setOpened(null) });
  const { contentId, nodeId, courseId } = source;
  const chapters = {
    pathname: '/anki' as const,
    params: { contentId, nodeId: nodeId ?? '', courseId: courseId ?? '' },
  };
  const { busy, run: exportDeck } = useExportDeck(contentId);

  async function openHelp() {
    const wanted = currentCard ? await choose(HELP) : 'feedback';
    if (wanted === 'report') setOpened('report');
    if (wanted === 'feedback')
      openStudyHelpFeedback({
        feedbackSource: FEEDBACK_SOURCE_FLASHCARD_STUDY,
        draftBody: feedbackDraft(source, study.studyMode, currentCard),
      });
  }
  const counts =
    knownCount + unknownCount ? `✓${knownCount} ✗${unknownCount}` : STUDY_META.flashcard.subtitle;

  return (
    <View style={[styles.page, { backgroundColor: pageBgColor }]}>
      <DetailScreenHeader
        // Without chapters to choose from, their page would lead back here.
        onBack={backTo(study.hasGroups ? chapters : lessonAt(nodeId))}
        title={study.title}
        subtitle={completed ? undefined : counts}
        backgroundColor={pageBgColor}
        borderColor={borderColor}
        textColor={textColor}
        subtitleColor={iconColor}
        right={
          <>
            <IconButton
              icon="cloud-download-outline"
              label="导出卡盒"
              color={textColor}
              disabled={!cards.length}
              busy={busy}
              onPress={exportDeck}
            />
            <IconButton icon="help-circle-outline" label="帮助与反馈" color={textColor} onPress={openHelp} />
            <IconButton
              icon="settings-outline"
              label="闪卡设置"
              size={20}
              color={textColor}
              onPress={() => setOpened('settings')}
            />
          </>
        }
      />
      {currentCard ? (
        <>
          <StudyModeBar study={study} />
          <Column style={styles.page}>
            <CardPages study={study} />
          </Column>
          <FlashcardBottomBar study={study} onOpenAnswerSheet={() => setOpened('answers')} />
        </>
      ) : completed ? (
        <FlashcardSummary study={study} />
      ) : (
        <Column style={styles.page}>
          <Loaded whole load={study.load} waiting={<Waiting color={cardColor} />}>
            {() => (
              <EmptyState
                icon="albums-outline"
                title="暂无闪卡内容"
                description="可在内容详情中生成或导入闪卡"
                ctaLabel="重试"
                onCtaPress={study.load.reload}
              />
            )}
          </Loaded>
        </Column>
      )}
      <FlashcardSettingsSheet {...panel('settings')} top={top + 52} study={study} />
      <FlashcardAnswerSheet {...panel('answers')} study={study} />
      {currentCard ? (
        <ReportSheet {...panel('report')} targetType="flashcard" targetId={currentCard.id} />
      ) : null}
    </View>
  );
}

/** The gestures come along with the cards: later they would take a tap that is under way. */
const Waiting = ({ color }: { color: string }) => (
  <SwipeContainer places={[]} currentIndex={0} goTo={() => {}} renderAside={() => null}>
    <View aria-label="加载中" style={styles.waiting}>
      <CardSkeleton height={240} backgroundColor={color} />
      <CardSkeleton height={120} backgroundColor={color} />
    </View>
  </SwipeContainer>
);

const styles = StyleSheet.create({
  page: { flex: 1 },
  waiting: { gap: 12, padding: 16 },
});
