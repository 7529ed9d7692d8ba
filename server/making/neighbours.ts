/** How long it is to read, and how deep its heading stands. */
type Sized = { size: number; level: number };

/**
 * Neighbours in groups: what fits into the room goes together. A scrap, as a heading alone, goes with the next, or with
 * the one before where the next stands above it.
 */
export function inGroups<Part extends Sized>(parts: Part[], scrap: number, room: number): Part[][] {
  const groups: Part[][] = [];
  /** Of the last group. */
  let size = 0;
  const settle = () => {
    const [before, last] = groups.slice(-2);
    if (!before || !last || size >= scrap) return;
    for (const part of last) before.push(part);
    groups.pop();
  };
  for (const part of parts) {
    const last = groups.at(-1);
    const isAbove = groups.length > 1 && part.level < (last?.[0]?.level ?? 0);
    const fits = part.size > 0 && size + part.size <= room;
    if (last && (fits || (size < scrap && !isAbove))) last.push(part);
    else {
      settle();
      groups.push([part]);
      size = 0;
    }
    size += part.size;
  }
  settle();
  return groups;
}

/** So far from where a cut would make parts of one length it may lie, where a wider section begins. */
const ASIDE = 4;

/** Groups in parts of at most so many, as few as can be and about as long as each other. */
export function inTurns<Part extends Sized>(groups: Part[][], most: number): Part[][][] {
  const count = Math.ceil(groups.length / most);
  if (count < 2) return [groups];
  const even = Math.ceil(groups.length / count);
  const [earliest, latest] = [Math.max(even - ASIDE, groups.length - (count - 1) * most), even + ASIDE];
  const costOf = (place: number) => 10 * (groups[place]?.[0]?.level ?? 0) + Math.abs(place - even);
  const [end = even] = [...groups.keys()]
    .slice(Math.max(1, earliest), Math.min(most, latest) + 1)
    .sort((one, other) => costOf(one) - costOf(other));
  return [groups.slice(0, end), ...inTurns(groups.slice(end), most)];
}
