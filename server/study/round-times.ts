import type { Round } from '../banks/records';
import { inChina } from '../china-time';
import { now } from '../clock';

/** How long a round of practice took on each day, with when it was last at hand on that day. */
export const timesOf = ({ spent, updated_at, duration_seconds }: Round) =>
  // Older ones only know how long they took in all.
  spent.length || !duration_seconds ? spent : [{ at: updated_at, seconds: duration_seconds }];

/** The same once it has been studied for so long in all: what came since the last time belongs to today. */
export function timesAfter(round: Round, studied: number) {
  const times = timesOf(round);
  const at = now();
  const seconds = Math.max(
    0,
    times.reduce((left, time) => left - time.seconds, studied),
  );
  const last = times.at(-1);
  if (last && inChina(last.at).day === inChina(at).day)
    return [...times.slice(0, -1), { at, seconds: last.seconds + seconds }];
  return seconds || !times.length ? [...times, { at, seconds }] : times;
}
