import { countsOf } from '@/lib/counts';

/** "Guidebook          12", "Postel        [Page 12]": what a printed text had at the edge of each page. */
const NUMBERED = /^(\S.{0,100}?) {3,}\[?(?:Page )?(\d{1,4})\]?$/;
/** Fewer that count up are rows of a table. */
const ENOUGH = 4;
const ENDED = /[.!?:;。！？：；]["”’)）]?$/;

/** A text without the running heads of its pages, on which its sentences go on. */
export function withoutRunningHeads(text: string) {
  if (!/ {3}\[?(?:Page )?\d+\]?\r?$/m.test(text)) return text;
  const lines = text.split(/\r?\n/);
  const written = lines.flatMap((line, place) => {
    const words = line.trim();
    return words ? { words, place } : [];
  });
  const isApart = (order: number) => {
    const [before = -2, at = 0, after = lines.length + 1] = [order - 1, order, order + 1].map(
      (one) => written[one]?.place,
    );
    return at - before > 1 && after - at > 1;
  };
  const heads = new Map<string, number[]>();
  const pages = new Map<string, number>();
  for (const [order, { words }] of written.entries()) {
    const [, name = '', number] = NUMBERED.exec(words) ?? [];
    if (!number || !isApart(order) || Number(number) <= (pages.get(name) ?? 0)) continue;
    pages.set(name, Number(number));
    heads.set(name, [...(heads.get(name) ?? []), order]);
  }
  const dropped = new Set([...heads.values()].flatMap((orders) => (orders.length < ENOUGH ? [] : orders)));
  if (!dropped.size) return text;
  // At the other edge stands the same on every page.
  const beside = [...dropped].flatMap((order) => [order - 1, order + 1].filter((one) => !dropped.has(one)));
  const counts = countsOf(beside.map((order) => written[order]?.words ?? ''));
  const least = Math.max(ENOUGH, dropped.size / 4);
  for (const [order, { words }] of written.entries())
    if ((counts.get(words) ?? 0) >= least && isApart(order)) dropped.add(order);

  const kept: string[] = [];
  let next = 0;
  for (const [order, { words, place }] of written.entries()) {
    if (dropped.has(order)) continue;
    const last = written[order - 1];
    const isNewPage = dropped.has(order - 1);
    if (!isNewPage) kept.push(...lines.slice(next, place));
    else if (!last || ENDED.test(kept.at(-1) ?? '')) kept.push('');
    kept.push(lines[place] ?? words);
    next = place + 1;
  }
  return kept.join('\n');
}
