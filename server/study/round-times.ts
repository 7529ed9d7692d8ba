import { LONGEST_PAUSE } from '@/lib/study/pause';
import { sum } from '@/lib/sum';
import type { Round } from '../banks/records';
import { endedByItself } from '../banks/rounds';
import { inChina } from '../china-time';
import { later } from '../clock';

const secondsOf = (times: Round['spent']) => sum(times.map(({ seconds }) => seconds));

/** How long a round of practice took on each day, with when it was last at hand on that day. */
export function timesOf(round: Round) {
  const { spent, updated_at, duration_seconds } = round;
  const last = spent.at(-1);
  // Older ones only know how long they took in all.
  if (!last) return duration_seconds ? [{ at: updated_at, seconds: duration_seconds }] : [];
  // Nobody studied in what was left of an exam when its learner had gone.
  if (endedByItself(round)) return spent;
  // The clock of an exam runs on beside its answers: of that, as much counts as a pause does.
  const rest = Math.min(duration_seconds - secondsOf(spent), LONGEST_PAUSE / 1000);
  return rest > 0 ? [...spent.slice(0, -1), { ...last, seconds: last.seconds + rest }] : spent;
}

/** How long a round of practice was studied, in all. */
export const studiedSeconds = (round: Round) => secondsOf(timesOf(round));

/** The same once it has been studied for so long in all: what came since the last time belongs to the day of `at`. */
export function timesAfter(round: Round, studied: number, at: string) {
  const times = round.spent.length ? round.spent : timesOf(round);
  const { day } = inChina(at);
  const before = times.find((one) => inChina(one.at).day === day);
  const seconds = Math.max(0, studied - secondsOf(times));
  if (!seconds && !before && times.length) return times;
  const ofDay = { at: later(at, before?.at ?? at), seconds: seconds + (before?.seconds ?? 0) };
  return [...times.filter((one) => one !== before), ofDay].sort((one, other) =>
    one.at.localeCompare(other.at),
  );
}
