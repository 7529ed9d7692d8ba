import { countsOf } from '@/lib/counts';

/** "Guidebook          12", "Postel        [Page 12]": what a printed text had at the edge of each page. */
const NUMBERED = /^(\S.{0,100}?) {3,}\[?(?:Page )?(\d{1,4})\]?$/;
/** Fewer that count up are rows of a table. */
const ENOUGH = 4;
const ENDED = /[.!?:;。！？：；]["”’)）]?$/;

/** Slides have no gaps between them: one foot after the other counts on, below what the slide says. */
const countOn = (feet: { order: number; page: number }[]) =>
  feet.every(({ order, page }, at) => {
    const last = feet[at - 1];
    return !last || (page === last.page + 1 && order > last.order + 1);
  });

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
  const heads = new Map<string, { order: number; page: number }[]>();
  for (const [order, { words }] of written.entries()) {
    const [, name = '', number] = NUMBERED.exec(words) ?? [];
    const own = heads.get(name) ?? [];
    if (!number || Number(number) <= (own.at(-1)?.page ?? 0)) continue;
    own.push({ order, page: Number(number) });
    heads.set(name, own);
  }
  const dropped = new Set(
    [...heads.values()].flatMap((own) => {
      const apart = own.filter(({ order }) => isApart(order));
      const all = apart.length < ENOUGH && countOn(own) ? own : apart;
      return all.length < ENOUGH ? [] : all.map(({ order }) => order);
    }),
  );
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
    else if (!last || !isApart(order - 1) || ENDED.test(kept.at(-1) ?? '')) kept.push('');
    kept.push(lines[place] ?? words);
    next = place + 1;
  }
  return kept.join('\n');
}
