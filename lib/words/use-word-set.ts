/*
 * Takes a learner through one set of words: draws the cards, reads each aloud, records the answers
 * and reports them as a study session. The number of answers is also the position in the set, so
 * no separate index can drift from it. Each answer is kept with the visit, from which a reopened
 * page goes on. Finishing and leaving both report through `send`, and `isSent` keeps leaving from
 * repeating what finishing has sent.
 */
import { type Href, useNavigation } from 'expo-router';
import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { loadable } from '@/lib/api/loadable';
import type { FlashcardAnswerRecord } from '@/lib/api/study-records';
import { type WordbookCard, wordbookApi } from '@/lib/api/wordbooks';
import { useLoad } from '@/lib/load';
import { leaveFor } from '@/lib/navigation';
import { choose } from '@/lib/platform/dialog';
import { speech } from '@/lib/platform/speech';
import { openVisit } from '@/lib/platform/visit';
import { newName } from '@/lib/shelf';
import { beginClock, goOnWith, studiedUntilNow, studyTime } from '@/lib/study/clock';
import { keepStudySession, reportStudySession, type StudySessionInput } from '@/lib/study/report';
import { useBusy } from '@/lib/use-busy';
import { useSpoken } from '@/lib/use-spoken';
import type { WordPlace } from './place';

type Result = FlashcardAnswerRecord['result'];
type Answers = FlashcardAnswerRecord[];
type Kind = {
  draw: typeof wordbookApi.wordbookToday;
  count: number;
  /** How fast the words are spoken. */
  rate: number;
  /** Names it in the log. */
  tag: string;
  done: string;
  summary: (count: number, answers: Answers) => string;
};

export const countOf = (answers: Answers, wanted: Result) =>
  answers.filter(({ result }) => result === wanted).length;

/** Each way of learning a few words of a book at a time. */
export const WORD_SETS = {
  recite: {
    draw: wordbookApi.wordbookToday,
    count: 24,
    rate: 0.9,
    tag: 'WordMemoReview',
    done: '本轮完成',
    summary: (count, answers) =>
      `共 ${count} 张 · 认识 ${countOf(answers, 'known')} · 不熟 ${countOf(answers, 'unknown')}`,
  },
  dictate: {
    draw: wordbookApi.wordbookDictate,
    count: 12,
    rate: 0.88,
    tag: 'WordMemoDictate',
    done: '听写完成',
    summary: (count, answers) => `共 ${count} 词 · 拼对 ${countOf(answers, 'known')}`,
  },
} satisfies Record<string, Kind>;
export type WordSetKind = keyof typeof WORD_SETS;

/**
 * `visit` is the time at which the screen was opened. Drawing doesn't use it; it sets the request
 * of one visit apart from that of another.
 */
type Drawn = { kind: WordSetKind; content_id: number; visit: number };
/** Whoever learns from a book has it among theirs. */
const wordSet = loadable('a set of words', async ({ kind, content_id }: Drawn) => {
  const { draw, count } = WORD_SETS[kind];
  // Joining comes first and is awaited, so a failure there draws no cards.
  await wordbookApi.wordbookJoin({ content_id });
  return (await draw({ content_id, n: count })).cards;
});

type Kept = {
  name: string;
  learnerId: number;
  kind: WordSetKind;
  cards: WordbookCard[];
  answers: Answers;
  /** Until the last answer, in milliseconds. Older ones don't know. */
  took?: number;
};
/** How long anybody waits for word that the answers have arrived. They are sent again by themselves. */
const PATIENCE = 6000;

export type WordSet = ReturnType<typeof useWordSet>;

/**
 * A few words of a book, one after the other. The answers go to the server once: when the last one is given, or
 * when the learner leaves, whichever way.
 */
export function useWordSet(kind: WordSetKind, learnerId: number, place: WordPlace, book: Href) {
  const { contentId, nodeId, courseId } = place;
  const { rate, tag, done, summary } = WORD_SETS[kind];
  const navigation = useNavigation();
  // Goes on with a kept set only if both learner and kind match; otherwise a new one begins. Read
  // once, so that later changes to the visit don't alter how this one began.
  const [reopened] = useState(() => {
    const visit = openVisit<Kept | null>();
    return visit.kept?.learnerId === learnerId && visit.kept.kind === kind ? visit : null;
  });
  const begun = reopened?.kept;
  const [visitedAt] = useState(Date.now);
  const [name] = useState(() => begun?.name ?? newName());
  const [clock, setClock] = useState(() => beginClock(studyTime(), begun?.took));
  // A reopened set asks for nothing, for its answers belong to the cards that were kept with them.
  const load = useLoad(wordSet, !begun && { kind, content_id: contentId, visit: visitedAt }, { once: true });
  const cards = begun?.cards ?? load.data ?? [];
  const [answers, setAnswers] = useState<Answers>(begun?.answers ?? []);
  const visit = useRef(reopened);
  const isSent = useRef(false);
  // The last one stays until its answer has arrived.
  const card = cards[Math.min(answers.length, cards.length - 1)];
  // Before there is a card its id is undefined, and nothing is read by itself.
  const speak = useSpoken(card?.front ?? '', card?.id, { language: 'en-US', rate });

  const sessionOf = (given: Answers, took: number): StudySessionInput => ({
    round: name,
    learnerId,
    contentId,
    nodeId,
    courseId,
    ...studiedUntilNow(took),
    sessionType: 'flashcard',
    sessionSource: 'wordbook',
    isCompleted: true,
    totalCount: given.length,
    correctCount: countOf(given, 'known'),
    wrongCount: countOf(given, 'unknown'),
    flashcardDetail: given,
  });
  // Marks the set as sent and clears the visit before the report is under way, so leaving
  // meanwhile doesn't send it twice.
  function send(session: StudySessionInput) {
    isSent.current = true;
    visit.current?.keep(null);
    return reportStudySession(session, tag);
  }
  // Reports a set broken off halfway, counting only the words answered. As an effect event it sees
  // the latest answers, though the effect below runs its cleanup just once, at the end.
  const leave = useEffectEvent(() => {
    if (answers.length && !isSent.current) send(sessionOf(answers, clock.took));
  });
  useEffect(() => () => leave(), []);

  const finishing = useBusy(async (given: Answers, took: number) => {
    speech.stop();
    // Sent again, it is the same one.
    const session = sessionOf(given, took);
    // Counts by all the cards: with 24 drawn and 20 known it begins 共 24 张 · 认识 20.
    const told = summary(cards.length, given);
    for (let again = true; again; ) {
      const late = new Promise<undefined>((resolve) => setTimeout(resolve, PATIENCE));
      // Whichever comes first decides. After 6 seconds `late` gives undefined, which counts as not
      // arrived and adds the choice to try again; the request itself isn't cancelled.
      const arrived = await Promise.race([send(session), late]);
      // Whoever has moved to another screen is neither asked nor taken back to the book.
      if (!navigation.isFocused()) return;
      again =
        (await choose({
          title: done,
          message: arrived ? told : `${told}\n学习记录还没有同步，联网后会自动补上。`,
          choices: [...(arrived ? [] : [{ label: '重试', value: true }]), { label: '好的', value: false }],
        })) ?? false;
    }
    leaveFor(book);
  });

  // At the end `place` stays within the count: after 24 answers of 24 it is min(25, 24) = 24.
  return {
    load: begun ? { ...load, data: begun.cards } : load,
    card,
    place: Math.min(answers.length + 1, cards.length),
    count: cards.length,
    isFinishing: finishing.busy,
    speak,
    answer(result: Result) {
      // The last card stays in view while its set is being sent, so further presses on it must
      // count for nothing.
      if (!card || answers.length === cards.length) return;
      const next = { flashcard_id: card.id, result, card_index: answers.length, time_spent_ms: 0 };
      const given = [...answers, next];
      const { took, since } = goOnWith(clock, studyTime());
      setAnswers(given);
      setClock({ took, since });
      // Without a reopened visit, one is opened at the first answer; a set that nobody answered
      // leaves nothing kept.
      visit.current ??= openVisit<Kept | null>();
      visit.current.keep({ name, learnerId, kind, cards, answers: given, took });
      keepStudySession(sessionOf(given, took));
      // Hands over `given` and `took` directly, because `answers` and `clock` in this closure
      // still hold the values from before this answer.
      if (given.length === cards.length) finishing.run(given, took);
    },
  };
}
