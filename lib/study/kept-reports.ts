import { ApiError, isAboutThis, isRefusal, SIGN_IN_AGAIN } from '@/lib/api/error';
import { loadable } from '@/lib/api/loadable';
import { getCurrentUserId } from '@/lib/api/session';
import { type StudySessionReport, type StudySessionResult, studyRecordApi } from '@/lib/api/study-records';
import { wordbookApi } from '@/lib/api/wordbooks';
import { reloadShown } from '@/lib/load';
import { openShelf, type Shelf } from '@/lib/shelf';
import { reloadStudied } from './studied';

export const KEPT_REPORTS = 'study_report_v1:';
type KeptReport = { name: string; report: StudySessionReport };

const shelves = new Map<number, Shelf<KeptReport>>();
function shelfOf(learnerId: number) {
  const shelf = shelves.get(learnerId) ?? openShelf<KeptReport>(`${KEPT_REPORTS}${learnerId}:`);
  shelves.set(learnerId, shelf);
  return shelf;
}

type Deck = { learnerId: number; contentId: number };
/** How many cards of a deck were answered of which the server is still to hear. */
export const waitingCards = loadable('cards that wait', async ({ learnerId, contentId }: Deck) => {
  const kept = await shelfOf(learnerId).all();
  const records = kept.flatMap(({ report }) =>
    report.content_id === contentId ? (report.flashcard_records ?? []) : [],
  );
  return new Set(records.map(({ flashcard_id }) => flashcard_id)).size;
});

let last: Promise<unknown> = Promise.resolve();
/** One after the other: a later round may know the card that an earlier one didn't. */
function inTurn<Result>(work: () => Promise<Result>) {
  const turn = last.then(work);
  last = turn.catch(() => {});
  return turn;
}

async function send(learnerId: number, { name, report }: KeptReport): Promise<StudySessionResult> {
  if ((await getCurrentUserId()) !== learnerId) throw new ApiError(SIGN_IN_AGAIN, 401);
  const { remove } = shelfOf(learnerId);
  try {
    const isOfWords = report.session_source === 'wordbook';
    const session = await (isOfWords ? wordbookApi.wordbookReviewSubmit : studyRecordApi.reportSession)(
      report,
    );
    await remove(name);
    reloadStudied();
    return session;
  } catch (error) {
    if (isRefusal(error)) await remove(name);
    throw error;
  }
}

async function sendLeft(learnerId: number) {
  const shelf = shelfOf(learnerId);
  const left = await shelf.takeLeft();
  try {
    for (const kept of left)
      await send(learnerId, kept).catch((error) => {
        if (!isAboutThis(error)) throw error;
      });
  } finally {
    for (const { name } of left) shelf.letGo(name);
    if (left.length) reloadShown(waitingCards);
  }
}

/** Sends the reports of rounds that a learner's device has kept, oldest first. */
export const deliverKeptReports = (learnerId: number) => inTurn(() => sendLeft(learnerId));

const named = (report: StudySessionReport): KeptReport => ({ name: report.session_id, report });

/** Keeps the report of a round that this tab still shows. */
export function keepReport(learnerId: number, report: StudySessionReport) {
  const shelf = shelfOf(learnerId);
  shelf.take(report.session_id);
  shelf.write(named(report));
}

/** Sends the report of a round, after those that still wait. It stays on the device until the server has it. */
export async function deliverReport(learnerId: number, report: StudySessionReport) {
  const shelf = shelfOf(learnerId);
  const kept = named(report);
  await shelf.take(kept.name);
  await shelf.write(kept);
  try {
    return await inTurn(async () => {
      await sendLeft(learnerId);
      return send(learnerId, kept);
    });
  } finally {
    shelf.letGo(kept.name);
    reloadShown(waitingCards);
  }
}
