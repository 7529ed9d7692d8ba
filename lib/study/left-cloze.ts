import { loadable } from '@/lib/api/loadable';
import { type LastCloze, studyRecordApi } from '@/lib/api/study-records';
import { formatDateKeyLocal } from '@/lib/days';
import type { KeptCloze } from './cloze';
import { leftRound } from './kept-round';

/** How long a gap text waits for word of other devices. */
const PATIENCE = 3000;
const patience = () => new Promise<null>((resolve) => setTimeout(resolve, PATIENCE, null));

type ClozeOf = { learnerId: number | null; contentId: number };

/** The round of a gap text that its learner has left today, on this device or another. */
export const leftCloze = loadable('a gap text that was left', async (of: ClozeOf) => {
  const [{ round }, last] = await Promise.all([
    leftRound(of),
    of.learnerId
      ? Promise.race([studyRecordApi.getLastCloze.quietly({ content_id: of.contentId }), patience()])
      : null,
  ]);
  return { round: furthest(round as KeptCloze | null, last) };
});

const isOfToday = (time: string) => formatDateKeyLocal(new Date(time)) === formatDateKeyLocal(new Date());

/** What the device has kept, unless the server knows more of that round, or a later one. */
export function furthest(kept: KeptCloze | null, last: LastCloze | null): KeptCloze | null {
  if (!last || !isOfToday(last.created_at)) return kept;
  const { session_id, answer_records: records, duration_seconds, is_completed } = last;
  const [name = ''] = session_id.split(' ');
  const isFurther = is_completed || records.length > (kept?.records.length ?? 0);
  // Names tell when their rounds were begun.
  if (kept && (kept.name > name || (kept.name === name && !isFurther))) return kept;
  if (is_completed || !records.length) return null;
  const place = records.length;
  return { name, place, typed: '', records, isFinished: false, took: duration_seconds * 1000 };
}
