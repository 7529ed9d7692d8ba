/** A time as the server sends it. What is missing or unreadable gives an invalid date, which callers test for. */
export function parseBackendTime(value: unknown): Date {
  if (typeof value === 'number') return new Date(value);
  if (typeof value !== 'string' || !value.trim()) return new Date(Number.NaN);
  const text = value.trim().replace(/^(\d{4}-\d\d-\d\d) /, '$1T');
  // The server speaks of UTC, also where it leaves the zone out.
  const hasZone = /(Z|[+-]\d\d:?\d\d)$/i.test(text);
  return new Date(text.includes('T') && !hasZone ? `${text}Z` : text);
}
