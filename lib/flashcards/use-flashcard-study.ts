/*
 * Joins the study of a deck to React: it loads the deck, its stars and the round left earlier,
 * opens the study once all three are there, and gives the views the current round with its
 * actions. The round itself lives in the study's store, while mode and changed settings are local
 * state. Reading aloud and turning by itself are derived from both, and stop when the screen loses
 * focus or the round ends.
 */
import { useIsFocused, useNavigation } from 'expo-router';
import { useEffect, useLayoutEffect, useState } from 'react';
import { startLearningNode } from '@/lib/api/courses';
import { studyItemApi } from '@/lib/api/study-items';
import { type Load, useLoad } from '@/lib/load';
import { alert } from '@/lib/platform/dialog';
import { useStore } from '@/lib/store';
import { leftRound } from '@/lib/study/kept-round';
import { STUDY_META } from '@/lib/study/kinds';
import { USUAL_MODES } from '@/lib/study/look';
import { useColorScheme } from '@/lib/theme/use-theme';
import { parseBackendTime } from '@/lib/time';
import { useSpoken } from '@/lib/use-spoken';
import { type AnswerResult, countAnswers, type StudyMode, spokenText } from './round';
import { DEFAULT_SETTINGS, type FlashcardSettings } from './settings';
import { useFlashcardStars } from './stars';
import { createFlashcardStudy, type StudySource } from './study';

const FLIPS_AFTER = 2600;

/** What the study of a deck gives the views to show, and to call back. */
export type FlashcardStudy = ReturnType<typeof useFlashcardStudy>;

export function useFlashcardStudy(source: StudySource, routeTitle: string) {
  const { learnerId, contentId, groupId, nodeId, courseId } = source;
  // Made once per mount, so another source needs a new mount to get its own study.
  const [study] = useState(() => createFlashcardStudy(source));
  // `enter` returns the function that leaves, which React runs on unmount; an unfinished round is
  // reported there.
  useEffect(() => study.enter(), [study]);
  useEffect(() => {
    if (nodeId) startLearningNode.quietly({ node_id: nodeId });
  }, [nodeId]);

  const deck = useLoad(
    studyItemApi.getFlashcards,
    { content_id: contentId, node_id: nodeId ?? undefined },
    { fresh: true },
  );
  const left = useLoad(leftRound, { learnerId, contentId, groupId }, { fresh: true });
  const { load: stars, favoriteMap, favoriteBusy, toggleFavorite } = useFlashcardStars(contentId);
  const load: Load<unknown> = {
    data: stars.data && left.data && deck.data,
    error: deck.error ?? stars.error,
    reload: () => Promise.all([deck.reload(), stars.reload()]),
  };
  // An empty list of stars is still truthy, so a deck without stars opens too.
  const loaded = stars.data && deck.data;
  const { open } = study;
  // Runs before the browser paints, so a loaded deck isn't first shown as an empty round. A reload
  // runs it again, but `open` ignores cards once it has some.
  useLayoutEffect(() => {
    if (loaded && left.data)
      open(
        loaded.cards.filter((card) => !groupId || card.group_id === groupId),
        left.data.round,
      );
  }, [open, loaded, left.data, groupId]);

  const round = useStore(study.state);
  const { cards, currentIndex, isFlipped, completed } = round;
  const [studyMode, setStudyMode] = useState<StudyMode>('normal');
  const [changed, setChanged] = useState<Partial<FlashcardSettings>>({});
  // Later spreads win: the scheme's usual mode replaces the default one, and the learner's own
  // changes replace both.
  const settings = { ...DEFAULT_SETTINGS, themeMode: USUAL_MODES[useColorScheme()], ...changed };
  // A finished round has no current card, though its index still points at the last one.
  const currentCard = completed ? undefined : cards[currentIndex];
  const isFocused = useIsFocused();
  const spoken = studyMode === 'listen' && isFocused ? currentCard : undefined;
  const replay = useSpoken(spoken ? spokenText(spoken) : '', spoken?.id);

  const flipsItself = settings.autoFlipEnabled && studyMode === 'normal' && !isFlipped && isFocused;
  // A new card, a turn or a change of mode clears the timer, so each front gets its full 2600 ms.
  useEffect(() => {
    if (!flipsItself || !currentCard) return;
    // `showBack` and not `flip`: a card that turns by itself must not count as something the
    // learner did, or idle time would be studied time.
    const timer = setTimeout(study.showBack, FLIPS_AFTER);
    return () => clearTimeout(timer);
  }, [study, flipsItself, currentCard]);

  const navigation = useNavigation();
  async function answer(result: AnswerResult) {
    // Gives a time only for the answer that ended the round, and only if that round is still on
    // the screen.
    const time = await study.answer(result);
    // By now the learner may be elsewhere.
    if (time && navigation.isFocused()) alert('下次复习', `本卡建议复习时间：${reviewTime(time)}`);
  }

  const { groups = [], content } = deck.data ?? {};
  const group = groups.find(({ id }) => id === groupId);
  return {
    ...round,
    ...countAnswers(round),
    source,
    load,
    title: group?.title || content?.title || routeTitle || STUDY_META.flashcard.title,
    hasGroups: groups.length > 1,
    currentCard,
    studyMode,
    settings,
    favoriteMap,
    favoriteBusy,
    answer,
    replay,
    flip: study.flip,
    goTo: study.goTo,
    retryAll: study.retryAll,
    retryUnknown: study.retryUnknown,
    changeMode(mode: StudyMode) {
      setStudyMode(mode);
      // Set without `flip`, so changing the mode adds no study time.
      if (mode === 'memorize') study.showFront();
    },
    // Keeps only what was changed, so the theme goes on following the scheme until the learner
    // picks one.
    changeSettings: (change: Partial<FlashcardSettings>) => setChanged({ ...changed, ...change }),
    toggleFavorite() {
      if (currentCard) toggleFavorite(currentCard, contentId, courseId);
    },
  };
}

const reviewTime = (time: string) =>
  parseBackendTime(time).toLocaleString('zh-CN', {
    month: 'numeric',
    day: 'numeric',
    hour: '2-digit',
    minute: '2-digit',
  });
