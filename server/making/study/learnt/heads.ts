import { countsOf } from '@/lib/counts';
import { grouped } from '@/lib/grouped';
import { type Look, type Roles, rolesIn, stepOf } from '../../../learnt/roles';
import { partedIn, saysAlike } from '../borders';
import { levelOf } from '../marks';
import { CELL, withoutAsides } from '../told';
import { kindsIn } from '../words';

/** A line names what stands below it ("H"), or says something itself ("T"). */
export const HEADS: Roles = {
  roles: ['H', 'T'],
  within: [],
  file: 'server/making/study/learnt/heads.txt',
};

const LENGTHS = [3, 6, 9, 13, 18, 26, 40];
const LONGEST_HEADING = 40;
/** "第三块 …", "Unit 3 …": headings that count on begin alike. */
const beginOf = (text: string) => text.replace(/\d+|[一二三四五六七八九十]+/g, '#').slice(0, 3);

/**
 * What is seen together, a letter each: the mark of the line (m) and the sign that parts it (s); its length (z), its last
 * characters (e, E), its first and last words' kinds (k, l) and all of them (K); whether it follows a gap (g), how many lines stand
 * until the next (b); the line below (n, N) and above it (p), how far these are set in (i), and whether the next says
 * something in the same way (a); whether several lines begin like this one (c), and whether something stands in brackets
 * here (r) and below (R)
 */
const TOGETHER =
  'm s z e E k l K c gm gs gz gsz ge gk gl gK gb gbz ga gas gaz gn gsn gszn an sn szn mn mi gi i ib szi nN gNz p gp gpsz cg cgz gcs ez gez gl ln gmn rR grR gszrR'.split(
    ' ',
  );

/** What can be seen of each line that isn't empty. */
export function looksOf(lines: string[]): { at: number; look: Look }[] {
  const all = lines.flatMap((line, at) => {
    const whole = line.trim();
    if (!whole) return [];
    // "解救（必考！！）"
    const text = withoutAsides(line) || whole;
    const isRow = line.includes(CELL);
    const isShort = text.length <= LONGEST_HEADING && !isRow;
    return {
      at,
      text,
      mark: isRow ? -1 : Math.floor(levelOf(text)),
      kinds: isShort ? kindsIn(text) : '',
      inset: line.search(/\S/),
      sign: isShort ? (partedIn(text)?.by ?? '') : '…',
      hasAside: text !== whole,
    };
  });
  const alike = countsOf(all.map(({ text }) => beginOf(text)));
  const gapAfter = (place: number) =>
    (all[place + 1]?.at ?? Infinity) > (all[place]?.at ?? -2) + 1 ? '|' : '';
  // How many lines stand below each until the next gap
  const below: number[] = [];
  for (let place = all.length - 1; place >= 0; place--)
    below[place] = gapAfter(place) ? 0 : (below[place + 1] ?? 0) + 1;
  return all.map((line, place) => {
    const { at, text, mark, kinds, sign, inset } = line;
    const [last, next] = [all[place - 1], all[place + 1]];
    const g = gapAfter(place - 1);
    const seen: Record<string, unknown> = {
      m: mark,
      s: sign,
      z: stepOf(text.length, LENGTHS),
      e: text.slice(-1),
      E: text.slice(-2),
      k: kinds[0],
      l: kinds.slice(-1),
      K: kinds.slice(0, 5),
      g,
      b: stepOf(below[place] ?? 0, [0, 1, 2, 4, 8]),
      n: next ? `${gapAfter(place)}${next.mark}${next.sign}` : '$',
      N: next && stepOf(next.text.length, LENGTHS),
      p: last ? `${last.mark}${last.sign}` : '^',
      i: next && Math.sign(next.inset - inset),
      a: sign !== '…' && saysAlike(text, next?.text),
      r: line.hasAside,
      R: next?.hasAside,
      c: Math.min(3, alike.get(beginOf(text)) ?? 0),
    };
    const words = TOGETHER.map((names) => `${names} ${Array.from(names, (name) => seen[name]).join(' ')}`);
    return { at, look: { words, after: `>${g}` } };
  });
}

/** In what is longer, headings have marks. */
const LONGEST = 5000;
/** What stands below a name that wasn't seen says nothing, and what stands below one too many only says more. */
const FAVOURED = { H: 4 };
/** The numbers of the lines that only name what stands below them, as whoever has seen many notes takes them. */
export function headsIn(lines: string[]) {
  if (lines.length > LONGEST) return new Set<number>();
  const seen = looksOf(lines);
  const roles = rolesIn(
    seen.map(({ look }) => look),
    HEADS,
    FAVOURED,
  );
  const heads = new Set(seen.flatMap(({ at }, place) => (roles[place] === 'H' ? at : [])));
  // "第一块", "第二块": where most that count on are headings, all are.
  for (const alike of grouped(seen, ({ at }) => beginOf(lines[at]?.trim() ?? '')).values()) {
    const isCounted = beginOf(lines[alike[0]?.at ?? 0] ?? '').includes('#');
    if (isCounted && 2 * alike.filter(({ at }) => heads.has(at)).length > alike.length)
      for (const { at } of alike) heads.add(at);
  }
  return heads;
}
