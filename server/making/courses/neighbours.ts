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

/** Groups in parts of at most so many, as few as can be and about as long as each other. */
export function inTurns<Group>(groups: Group[], most: number): Group[][] {
  const count = Math.max(1, Math.ceil(groups.length / most));
  const at = (place: number) => Math.ceil((place * groups.length) / count);
  return Array.from({ length: count }, (_, place) => groups.slice(at(place), at(place + 1)));
}
