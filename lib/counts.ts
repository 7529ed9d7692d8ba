/** How often each value occurs, in the order in which they first do. */
export function countsOf<Value>(values: Iterable<Value>) {
  const counts = new Map<Value, number>();
  for (const value of values) counts.set(value, (counts.get(value) ?? 0) + 1);
  return counts;
}
