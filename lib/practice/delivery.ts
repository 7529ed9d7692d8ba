import type {
  PracticeAnswerCommit,
  PracticeSession,
  PracticeSessionStart,
} from '@/lib/api/practice-sessions';
import { logger } from '@/lib/logger';
import { openVisit } from '@/lib/platform/visit';
import { reloadPractised } from '@/lib/question-bank/practised';
import { isOnlyLook } from '@/lib/study/clock';
import { tracker } from '@/lib/tracking/tracker';
import { filterOf, type PracticeInput } from './filters';
import type { BegunRound } from './load-round';
import { countUnsynced, outboxOf } from './outbox';
import { countResults, elapsedSeconds, handedIn, type Round, roundTime } from './round';

/** However many calls it takes. */
const HAND_IN_LIMIT = 10_000;
const TRY_AGAIN_AFTER = 5000;
/** How long a bank waits for earlier answers to arrive before it opens. */
const PATIENCE = 3000;

/**
 * Tells the server of the learner's round, by way of an outbox that outlives the app. Guests practise too; what
 * they do stays here.
 */
export function createDelivery(input: PracticeInput, userId: number | undefined, round: () => Round) {
  const outbox = userId ? outboxOf(userId, input.bankId) : null;
  const study = input.filterMode === 'exam' ? 'question_bank_exam' : 'question_bank';
  const source = { bank_id: input.bankId, paper_id: input.examPaperId ?? undefined };
  let entered: Promise<void> | undefined;
  let visit: ReturnType<typeof openVisit<BegunRound>> | undefined;
  /** The round's name in the outbox. */
  let name = '';
  let triedAt = 0;

  const isInProgress = () => round().roundBadge === 'current_in_progress';
  const seconds = () => elapsedSeconds(round(), roundTime(round()));
  /** The time of an exam runs on, whatever its learner does. */
  const secondsSoFar = () => (round().examSeconds ? seconds() : elapsedSeconds(round(), round().clock.since));
  const isLook = () => isOnlyLook(secondsSoFar() * 1000, countResults(round()).answeredCount);
  function position() {
    const { items, currentIndex } = round();
    return {
      duration_seconds: isLook() ? 0 : secondsSoFar(),
      last_question_id: items[currentIndex]?.id,
      last_question_index: currentIndex,
    };
  }

  async function send() {
    triedAt = Date.now();
    // The outbox keeps what could not be sent, and tells how much that is.
    await outbox?.deliver().catch(() => {});
    keepForReload();
  }

  function keepForReload() {
    const session_id = outbox?.sessionOf(name);
    if (!session_id) return;
    const item_ids = round().items.flatMap((item) => item?.id ?? []);
    const took = seconds() * 1000;
    visit?.keep({ session_id, took, ...(filterOf(input.filterMode).changes && { item_ids }) });
  }

  function trackEnd(is_completed: boolean) {
    const total_count = round().items.length;
    const { correctCount: correct_count } = countResults(handedIn(round(), 0));
    const accuracy = Number(((correct_count / (total_count || 1)) * 100).toFixed(2));
    const result = { ...source, total_count, correct_count, accuracy, is_completed };
    tracker.trackStudyEnd(study, seconds() * 1000, result);
  }

  function savePosition() {
    if (isInProgress()) outbox?.saveProgress(name, position());
    // A page that closes sees no answer any more.
    keepForReload();
    send();
  }

  return {
    send,
    savePosition,
    isLook,
    /** Tells what this visit to the page has begun already. */
    async enter() {
      entered ??= outbox?.enter();
      await entered;
      // What an earlier round left here belongs to what the server is about to tell.
      await Promise.race([
        outbox?.deliver().catch(() => {}),
        new Promise((resolve) => setTimeout(resolve, PATIENCE)),
      ]);
      visit = openVisit<BegunRound>();
      return visit.kept;
    },
    exit() {
      savePosition();
      outbox?.leave(name);
      // The page beneath shows again by now, and may have asked before the last answers arrived.
      if (entered) outbox?.exit().then(reloadPractised);
      entered = undefined;
    },
    /** What the server said last of this round. */
    told: () => outbox?.toldOf(name),
    /** What the device has of a round that the server knows. */
    keptOf: (session?: PracticeSession) => (session && outbox?.keptOf(session.session_id)?.answers) ?? [],
    /** Goes on with a round that the server has open, or begins one there. */
    begin(start: PracticeSessionStart, sessionId: number | null) {
      const { items, currentIndex } = round();
      // What the server said of the last round isn't said of this one.
      name = '';
      name = outbox?.open({ ...start, entry_item_id: items[currentIndex]?.id }, sessionId) ?? '';
      // The server is told which question comes first, not its place.
      if (!sessionId && currentIndex) outbox?.saveProgress(name, position());
      send();
      if (sessionId) return;
      const { group_id, practice_mode, total_count, force_new } = start;
      tracker.trackStudyStart(study, { ...source, group_id, practice_mode, total_count, force_new });
    },
    giveUp() {
      if (isInProgress()) {
        outbox?.saveProgress(name, { ...position(), is_completed: false });
        trackEnd(false);
      }
      outbox?.leave(name);
    },
    addAnswer(answer: PracticeAnswerCommit) {
      outbox?.addAnswer(name, answer);
      // The verdict is drawn first. What is still being written goes along with the next message.
      if (!answer.is_draft) setTimeout(send);
    },
    /** Answers how many seconds the round took, or null where it could not be handed in. */
    async handIn() {
      const sent = name;
      const total_count = round().items.length;
      const duration_seconds = countResults(round()).answeredCount ? seconds() : secondsSoFar();
      const end = { ...position(), duration_seconds, is_completed: true, total_count };
      triedAt = Date.now();
      try {
        const session = await within(HAND_IN_LIMIT, outbox?.finish(sent, end));
        // Started over meanwhile, the round on the screen is another.
        if (sent !== name) return null;
        trackEnd(true);
        return session?.duration_seconds ?? end.duration_seconds;
      } catch (error) {
        logger.error('[QuestionPractice] 交卷失败', error);
        return null;
      }
    },
    /** A hand-in that could not be sent waits in the outbox, unless the learner goes on answering. */
    takeBackHandIn: () => outbox?.saveProgress(name, position(), true),
    isDue: () => Date.now() - triedAt >= TRY_AGAIN_AFTER,
    /** Answers that the server could not be given yet. */
    countUnsynced: () => (outbox ? countUnsynced(outbox.state.get(), name) : 0),
    onChange: (listener: () => void) => outbox?.state.subscribe(listener),
  };
}

/** Gives up waiting after a while; the work itself goes on. */
const within = <Result>(ms: number, work: Promise<Result> | undefined) =>
  Promise.race([
    work,
    new Promise<never>((_, fail) => {
      setTimeout(() => fail(new Error(`no answer within ${ms} ms`)), ms);
    }),
  ]);
