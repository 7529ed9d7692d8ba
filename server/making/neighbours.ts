/** How long it is to read, and how deep its heading stands. */
export type Sized = { size: number; level: number };

/**
 * Neighbours in groups: what fits into the room goes together. A scrap goes with the next, or with the one before where
 * the next stands above it, and a heading alone with what follows.
 */
export function inGroups<Part extends Sized>(parts: Part[], scrap: number, room: number): Part[][] {
  const groups: { parts: Part[]; size: number }[] = [];
  const join = (to: { parts: Part[]; size: number }, more: Part[], size: number) => {
    for (const part of more) to.parts.push(part);
    to.size += size;
  };
  const settle = () => {
    const [before, last] = groups.slice(-2);
    if (!before || !last || last.size >= scrap) return;
    groups.pop();
    join(before, last.parts, last.size);
  };
  let waiting: Part[] = [];
  for (const part of parts) {
    waiting.push(part);
    if (!part.size) continue;
    const last = groups.at(-1);
    const isAbove = groups.length > 1 && (waiting[0]?.level ?? 0) < (last?.parts[0]?.level ?? 0);
    if (last && (last.size + part.size <= room || (last.size < scrap && !isAbove)))
      join(last, waiting, part.size);
    else {
      settle();
      groups.push({ parts: waiting, size: part.size });
    }
    waiting = [];
  }
  settle();
  const last = groups.at(-1);
  if (last) join(last, waiting, 0);
  return groups.map((group) => group.parts);
}

/** So far from where a cut would make parts of one length it may lie, where a wider section begins. */
const ASIDE = 4;

/** Groups in parts of at most so many, as few as can be and about as long as each other. */
export function inTurns<Part extends Sized>(groups: Part[][], most: number): Part[][][] {
  const parts: Part[][][] = [];
  let from = 0;
  for (let left = Math.ceil(groups.length / most); left > 1; left--) {
    const even = from + Math.ceil((groups.length - from) / left);
    const earliest = Math.max(from + 1, even - ASIDE, groups.length - (left - 1) * most);
    const latest = Math.min(from + most, even + ASIDE, groups.length - left + 1);
    let end = even;
    const costOf = (place: number) => 10 * (groups[place]?.[0]?.level ?? 0) + Math.abs(place - even);
    for (let place = earliest; place <= latest; place++) if (costOf(place) < costOf(end)) end = place;
    parts.push(groups.slice(from, end));
    from = end;
  }
  return [...parts, groups.slice(from)];
}
