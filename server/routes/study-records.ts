/*
 * Takes in what a learner did in flashcard and cloze rounds, and reads it back as sessions,
 * overview, timeline, unknown cards and favorites. Two routes share `report`, which turns the body
 * into a round, looks for an earlier row of the same round and passes both to `study.report` only
 * if there is something new. Rows lose their internal fields through `shownSession` or
 * `shownFavorite` before they leave. The timeline mixes these sessions with question bank rounds
 * and looks up the titles for a whole page at once.
 */
import type { Page } from '@/lib/api/call';
import type { PoolCard } from '@/lib/api/study-items';
import type {
  FlashcardAnswerRecord,
  FlashcardGroupProgress,
  LastCloze,
  StudyAnswerRecord,
  StudyFavorite,
  StudyOverview,
  StudySessionResult,
  StudySessionRow,
  StudyTimelineEntry,
  UnknownFlashcardRecord,
} from '@/lib/api/study-records';
import { listedRounds } from '../banks/rounds';
import type { Context } from '../context';
import { gone, refuse } from '../refusal';
import { today } from '../schedules/schedules';
import type { Sent } from '../sent';
import { type Shown, without } from '../shown';
import type { User } from '../store';
import type { Favorite, StudySession } from '../study/records';
import { studiedSeconds } from '../study/round-times';

const SESSION_TYPES = ['flashcard', 'cloze'] as const;
const RESULTS = ['known', 'unknown', 'skip'] as const;
type Told = { user: User; body: Sent; doneAt: (told?: number) => string };
const FAVORITE_TYPES = ['flashcard', 'course'] as const;

/**
 * `round` and `answers` stay behind here; the route for the last cloze hands them out itself, as
 * it needs them to resume.
 */
const shownSession = (session: StudySession) =>
  without(session, 'node_id', 'session_source', 'round', 'answers');
const shownFavorite = (favorite: Favorite) => without(favorite, 'user_id');

/**
 * Without the id, a report that isn't stored yet and a stored session both fit, so `newsIn` can
 * compare the two.
 */
type Round = Omit<StudySession, 'id'>;
/** Gaps are counted from the start, also those that are still empty. */
const answeredIn = ({ session_type, total_count, correct_count, wrong_count }: Round) =>
  session_type === 'cloze' ? correct_count + wrong_count : total_count;
/** How much more is told of a round than was `earlier`. */
const newsIn = (round: Round, earlier: Round) =>
  Number(round.is_completed) - Number(earlier.is_completed) ||
  answeredIn(round) - answeredIn(earlier) ||
  round.duration_seconds - earlier.duration_seconds;

export function studyRecordRoutes({ route, store, contents, courses, study, overview }: Context) {
  /** Each card counts once in a round, as it was answered last. */
  const cardsOf = (body: Sent): FlashcardAnswerRecord[] => [
    ...new Map(
      body.parts('flashcard_records').map((card) => {
        // A Map keeps the place of the first entry and the value of the last: card 7 known, card 9
        // skip, card 7 unknown gives 7 unknown, then 9 skip. Cards sent without an id all fall
        // under key 0 and so end up as one.
        const flashcard_id = card.id('flashcard_id') ?? 0;
        const result = card.choice('result', RESULTS) ?? 'skip';
        return [flashcard_id, { flashcard_id, result, card_index: card.count('card_index') ?? 0 }];
      }),
    ).values(),
  ];

  const answersOf = (body: Sent): StudyAnswerRecord[] =>
    body.parts('answer_records').map((answer) => ({
      question_id: answer.id('question_id') ?? 0,
      is_correct: answer.flag('is_correct') ?? false,
      selected_answer: answer.text('selected_answer') ?? '',
      correct_answer: answer.text('correct_answer') ?? '',
      question_type: answer.text('question_type') ?? '',
      question_index: answer.count('question_index') ?? 0,
    }));

  // Handles one report from start to end. The content is checked against the user before anything
  // is looked up or stored, and the answer has the same shape whether the round was stored or an
  // earlier row was kept.
  function report({ user, body, doneAt }: Told): Shown<StudySessionResult> {
    const content_id = body.id('content_id') ?? null;
    if (content_id) contents.seen(user, content_id);
    const total_count = body.count('total_count') ?? 0;
    // No part can exceed the total: 12 correct out of 10 is stored as 10. Without a total, which
    // then counts as 0, each part becomes 0 too.
    const part = (name: string) => Math.min(body.count(name) ?? 0, total_count);
    const is_completed = body.flag('is_completed') ?? false;
    const session_type = body.choice('session_type', SESSION_TYPES) ?? refuse(400, '学习类型有误');
    // One round counts for a day at most, 86400 seconds.
    const seconds = Math.min(body.count('duration_seconds') ?? 0, 24 * 3600);
    // Who didn't get the answer tells of the same round again, and who was interrupted goes on with it.
    const which = {
      user_id: user.id,
      content_id,
      session_type,
      round: body.text('session_id') ?? body.text('started_at') ?? null,
    };
    // Without a session id or start time there is nothing to recognise a round by, so such a
    // report is handled as a new one.
    const earlier = which.round ? store.studySessions.first(which) : undefined;
    const node_id = body.id('node_id') ?? null;
    const began = body.time('started_at');
    // The told end is the start plus the duration, in milliseconds. Without a start it stays
    // undefined, and `doneAt` has to do without it.
    const ended = doneAt(began && began + seconds * 1000);
    // The start is counted back from `ended` and not taken from the body, so that start, end and
    // duration agree: an end at 10:30:00 with 600 seconds gives 10:20:00. Answers are kept only
    // while the round is unfinished, and `completed_at` stays null until then. The course comes
    // from the body first, then from the node, else it is null.
    const round = {
      ...which,
      node_id,
      course_id: body.id('course_id') ?? store.courseNodes.get(node_id ?? 0)?.course_id ?? null,
      session_source: body.text('session_source') || 'normal',
      total_count,
      correct_count: part('correct_count'),
      wrong_count: part('wrong_count'),
      skip_count: part('skip_count'),
      score: Math.min(body.amount('score') ?? 0, 100),
      duration_seconds: seconds,
      is_completed,
      answers: is_completed ? [] : answersOf(body),
      started_at: new Date(Date.parse(ended) - seconds * 1000).toISOString(),
      completed_at: is_completed ? ended : null,
      created_at: ended,
    };
    // On a page that was left open, the same round may still be where it was before it went on elsewhere.
    if (earlier && newsIn(round, earlier) <= 0) return { ...shownSession(earlier), flashcard_srs: [] };
    // Completion outweighs answers, and answers outweigh seconds. With 5 gaps answered in the
    // stored cloze, a report of 7 gives 2 and gets here, while one of 4 gives -1 and was answered
    // above with the stored row. An unfinished report never replaces a finished round, however
    // many answers it has.
    const { session, flashcard_srs } = study.report(user, round, cardsOf(body), earlier);
    return { ...shownSession(session), flashcard_srs };
  }
  route('POST /study/sessions/report')<StudySessionResult>(report);
  route('GET /study/contents/{content_id}/cloze/last')<LastCloze | null>(({ user, params }) => {
    const rounds = { user_id: user.id, content_id: params.content_id, session_type: 'cloze' as const };
    const [last] = store.studySessions.where(rounds, { by: 'started_at', newest: true, limit: 1 });
    // A round without its own key can't be continued, so it is answered like having no round at
    // all; older rounds aren't tried instead.
    if (!last?.round) return null;
    // The key goes out as `session_id`, the name under which `report` reads it, so a client that
    // sends it back goes on with the same row.
    const { round: session_id, answers: answer_records, duration_seconds, is_completed, created_at } = last;
    return { session_id, answer_records, duration_seconds, is_completed, created_at };
  });
  route('POST /study/wordbook/review/submit')<StudySessionResult>(report);
  route('GET /study/random-recite-pool')<{ errcode: number; cards: PoolCard[] }>(({ user, query }) => ({
    errcode: 0,
    cards: study.pool(user, query.slice(80, 200).limit),
  }));
  route.open('GET /study/sessions')<StudySessionRow[]>(({ user, query }) => {
    const session_type = query.choice('session_type', ['flashcard', 'quiz', 'cloze']);
    const wanted = { session_type, content_id: query.id('content_id'), course_id: query.id('course_id') };
    // The route is open, so there may be no user; the owner is then 0 instead of being left out of
    // the filter.
    return store.studySessions
      .where({ user_id: user?.id ?? 0, ...wanted }, { newest: true, ...query.slice() })
      .map(shownSession);
  });

  route('GET /study/overview')<StudyOverview>(({ user, query }) => {
    const since = query.text('since') ?? '';
    // The pattern demands the full form, so 2024-3-5 is refused, and `query.time` has to accept
    // the value as well.
    if (!/^\d{4}-\d\d-\d\d$/.test(since) || !query.time('since')) refuse(400, '日期有误');
    const ahead = Number(query.typed('ahead'));
    // Values from -840 to 840 pass, anything beyond becomes 0. Text that isn't a number gives NaN,
    // which fails the comparison and so becomes 0 too.
    return overview.of(user, since, query.text('today') || today(), Math.abs(ahead) <= 14 * 60 ? ahead : 0);
  });
  route('GET /study/timeline')<Page<StudyTimelineEntry>>(({ user, query }) => {
    // Only this page of entries is read. The ids below are gathered from it first, so that each
    // kind of title takes one query instead of one for every entry.
    const entries = overview.timeline(user, query.slice());
    const rounds = listedRounds(
      store,
      entries.flatMap((entry) => ('round' in entry ? entry.round : [])),
    );
    // The key type allows null because a session may have no content or course; looking that up
    // simply gives no title.
    const titlesOf = (things: { id: number; title: string }[]) =>
      new Map<number | null, string>(things.map(({ id, title }) => [id, title]));
    const bankTitles = titlesOf(store.banks.where({ id: rounds.map(({ bank_id }) => bank_id) }));
    // An entry of the other kind, or one without content, yields an empty list here, which flatMap
    // drops.
    const studied = entries.flatMap((entry) => ('session' in entry && entry.session.content_id) || []);
    const contentTitles = titlesOf(store.contents.where({ id: studied }));
    const followed = entries.flatMap((entry) => ('session' in entry && entry.session.course_id) || []);
    const courseTitles = titlesOf(store.courses.where({ id: followed }));
    const items = entries.map((entry): Shown<StudyTimelineEntry> => {
      if ('session' in entry) {
        const content_title = contentTitles.get(entry.session.content_id);
        const course_title = courseTitles.get(entry.session.course_id);
        return { kind: 'study', data: { ...shownSession(entry.session), content_title, course_title } };
      }
      // One round that `listedRounds` doesn't return makes the whole page fail, as the entry can't
      // be shown without it.
      const round = rounds.find(({ session_id }) => session_id === entry.round.id) ?? gone('练习记录不存在');
      const duration_seconds = studiedSeconds(entry.round);
      const bank_title = bankTitles.get(round.bank_id);
      // `duration_seconds` comes after the spread, so the time from `studiedSeconds` wins over a
      // field of that name in the round.
      return { kind: 'question_bank', data: { ...round, duration_seconds, bank_title } };
    });
    return { items, total: overview.studiedBy(user) };
  });

  route('GET /study/unknown-flashcards')<UnknownFlashcardRecord[]>(({ user, query }) =>
    study.unknown(user, query.id('content_id'), query.slice(100, 5000)),
  );
  route.open('GET /study/unknown-flashcards/count')<{ count: number }>(({ user, query }) => ({
    count: user ? study.countUnknown(user, query.id('content_id')) : 0,
  }));
  route('GET /study/flashcard-group-progress')<FlashcardGroupProgress[]>(({ user, query }) =>
    study.groupProgress(user, contents.seen(user, query.id('content_id') ?? 0).id),
  );

  route('GET /study/favorites')<StudyFavorite[]>(({ user, query }) => {
    const wanted = {
      item_type: query.choice('item_type', FAVORITE_TYPES),
      content_id: query.id('content_id'),
    };
    const { limit, offset } = query.slice(100, 5000);
    // Paging happens here on the full list: offset 100 with limit 50 takes places 100 to 149.
    return study
      .starred(user, wanted)
      .slice(offset, offset + limit)
      .map(shownFavorite);
  });
  route('POST /study/favorites')<StudyFavorite>(({ user, body }) => {
    const item_type = body.choice('item_type', FAVORITE_TYPES) ?? refuse(400, '收藏类型有误');
    const item_id = body.id('item_id') ?? gone('要收藏的内容不存在');
    // Only a flashcard is looked up. If it doesn't exist, the check below runs with content 0.
    const card = item_type === 'flashcard' ? store.flashcards.get(item_id) : undefined;
    if (item_type === 'course') courses.seen(user, item_id);
    else contents.seen(user, card?.content_id ?? 0);
    const favorite = { user_id: user.id, item_type, item_id };
    // Starring the same thing twice returns the row that is there, and the title and course of the
    // second request are ignored.
    return shownFavorite(
      store.favorites.first(favorite) ??
        store.favorites.add({
          ...favorite,
          content_id: card?.content_id ?? null,
          course_id: item_type === 'course' ? item_id : (body.id('course_id') ?? null),
          title: body.text('title') ?? null,
        }),
    );
  });
  route('DELETE /study/favorites/{favorite_id}')(({ user, params }) => {
    // The owner is part of the condition, so another user's favorite gets the same answer as one
    // that doesn't exist.
    if (!store.favorites.removeWhere({ id: params.favorite_id, user_id: user.id })) gone('收藏不存在');
    return { success: true };
  });
}
