import type { Stored } from '../records';
import type { Sent } from '../sent';

/**
 * The part of a list that a cursor goes on with, the newest first. It holds to a place and not to a number, so that
 * what comes in meanwhile neither repeats nor hides anything.
 */
export function pageAfter<Row extends Stored>(
  rows: Row[],
  timeOf: (row: Row) => string | null,
  query: Sent,
  usual: number,
) {
  const cursor = query.text('cursor');
  const { limit } = query.slice(usual, 100);
  const rest = rows
    .map((row) => ({ row, place: `${timeOf(row) ?? 0}_${String(row.id).padStart(12, '0')}` }))
    .filter(({ place }) => !cursor || place < cursor)
    .sort((one, other) => (one.place < other.place ? 1 : -1));
  const page = rest.slice(0, limit);
  return {
    page: page.map(({ row }) => row),
    next_cursor: rest.length > limit ? (page.at(-1)?.place ?? null) : null,
  };
}
