import { grouped } from '@/lib/grouped';
import { type Look, type Roles, rolesIn } from '../../../learnt/roles';
import type { Line } from '../lines';
import { clausesIn, looksOf, type Piece, piecesOf, ROLES } from './looks';

export const NOTES: Roles = { roles: ROLES, within: [], file: 'server/making/study/learnt/learnt.txt' };

/**
 * A stretch of a line: a name of which something is told ("N"), what is told of it ("F"), the same where it stands
 * before the name ("D"), or nothing that anybody learns ("X").
 */
export type Stretch = { role: string; text: string; from: number; to: number };

/** "/əˈbændən/" */
const SOUND = /^[^\p{Script=Han}\s/]{1,40}\//u;
const lengthIn = (text: string, signs: RegExp) => signs.exec(text)?.[0].length ?? 0;
/** How many more brackets open than close. */
const openIn = (text: string) =>
  (text.match(/[《“「（([【]/g)?.length ?? 0) - (text.match(/[》”」）)\]】]/g)?.length ?? 0);
/** "√3/2", "√[p(1−p)/n]", "≠昏迷", "-18℃", "-tion", "→↑SV", but neither "1937-1945" nor "A - B" */
const SIGNED =
  /(?:[≠≥≤]\s*|√\[|[《“"「（(＜＞<>±≈￥√]|(?<=^|[\s=＝：:，,、（(→])(?:[-−+](?!\p{Script=Han})|[↑↓]))+(?=.$)/su;
/** No more stand before a word. */
const MOST_SIGNS = 9;
/** Words with the brackets, quotes and signs that belong to them. */
function whole(text: string, { role, from, to }: Omit<Stretch, 'text'>): Stretch {
  const signs = text[from - 1] === '/' && SOUND.test(text.slice(from)) ? /\/(?=.$)/s : SIGNED;
  let begin = from - lengthIn(text.slice(Math.max(0, from - MOST_SIGNS), from + 1), signs);
  let end = to + lengthIn(text.slice(to), /^[》”"」）)%％‰℃℉°′″’'?？↑↓\u3371-\u33df]+/);
  // "（易错！）", "(-b/2a, 0)"
  if (openIn(text.slice(begin, end)) > 0) end += lengthIn(text.slice(end), /^[^\p{L}\p{N}]*?[》”」）)\]】]/u);
  if (openIn(text.slice(begin, end)) < 0)
    begin -= lengthIn(text.slice(0, begin), /[《“「（([【][^\p{L}\p{N}《“「（([【]*$/u);
  if (/\s\/[^/]*$/.test(text.slice(begin, end)) && text[end] === '/') end++;
  return { role, text: text.slice(begin, end), from: begin, to: end };
}

/** What no sign parts goes on: "把“向心力”当成一个力". */
const isOne = (text: string, from: number, to: number) => /^[“”"]*$/.test(text.slice(from, to));

/** So much clearer a name, or what is told, has to begin than anything else: a card too few harms less than a wrong one. */
const DOUBTED = { N: -6, F: -6 };

/** What is seen of a word, what it was taken for, and the roles that it would have as others have them. */
type Part = { look?: Look; role?: string; is: string };
/** So much speaks for taking a line as those beside it, and a clause as others of its line, where so many are surely taken so. */
const [BESIDE, WITHIN, SURE] = [18, 40, 0.3];
function favour(worth: number, least: number, things: { parts: Part[] }[]) {
  const others = things.filter(({ parts }) => parts.some(({ role = ' ', is }) => !is.includes(role)));
  if (things.length - others.length < Math.max(least, SURE * things.length)) return;
  for (const { look, is } of others.flatMap(({ parts }) => parts))
    if (look) look.favours = Object.fromEntries([...is].map((role) => [role, worth]));
}
function rolesOf(pieces: Piece[]) {
  const looks = looksOf(pieces);
  const roles = rolesIn(looks, NOTES, DOUBTED);
  const seen = new Map(pieces.map((piece, at) => [piece, { look: looks[at], role: roles[at] }]));
  const as = (is: string, piece?: Piece): Part => ({ ...(piece && seen.get(piece)), is });
  const lines = [...grouped(pieces, ({ line }) => line).values()].map(clausesIn);
  // "讲授法 老师口头讲" beside "演示法 展示实物": what the first sign parts in one, it parts in all.
  const rows = lines.flatMap((clauses) => {
    const [name = [], [told] = []] = clauses;
    const sign = told?.line.text.slice(name.at(-1)?.to, told.from).at(-1);
    const parts = [...name.map((one, at) => as(at ? 'n' : 'N', one)), as('F', told)];
    return told ? { parts, key: `${sign}${told.line.above?.at}` } : [];
  });
  for (const alike of grouped(rows, ({ key }) => key).values()) favour(BESIDE, 1, alike);
  // "Largo广板 Presto急板", "船头叫艏 船尾叫艉": whoever knows what one of them means knows how the others are meant.
  const parted = (clauses: Piece[][]) =>
    clauses.flatMap((one) => (one.length > 1 ? { parts: [as('N', one[0]), as('Ff', one.at(-1))] } : []));
  for (const clauses of lines) {
    const links = new Set(clauses.map((one) => one.find((piece) => seen.get(piece)?.role === 'F')?.text));
    favour(WITHIN, 2, parted(clauses));
    favour(WITHIN, 1, parted(clauses.filter((one) => one.slice(1).some(({ text }) => links.has(text)))));
  }
  return looks.some(({ favours }) => favours) ? rolesIn(looks, NOTES, DOUBTED) : roles;
}

const CALLED = /^(?:就|又|被)?(?:叫[做作]?|称(?:之?为|作))$/;
/** "主要的 principle", after "principal 校长" */
const BEHIND_MEANING = /^\p{Script=Han}+[^\S\n]+(?=[a-z]+$)/iu;
/** What is so wherever it is written: what is called something stands before its name, and a word begins with itself. */
function settled(text: string, own: Omit<Stretch, 'text'>[]) {
  const textOf = ({ from, to }: Omit<Stretch, 'text'>) => text.slice(from, to);
  for (const [at, one] of own.entries()) {
    const [last, next, name] = [own[at - 1], own[at + 1], own[at + 2]];
    if (one.role !== 'N') continue;
    if (next?.role === 'X' && CALLED.test(textOf(next)) && name?.role === 'N') one.role = 'D';
    const [more = ''] = (last?.role === 'F' && BEHIND_MEANING.exec(textOf(one))) || [];
    if (last && more) [last.to, one.from] = [one.from + more.trimEnd().length, one.from + more.length];
  }
  return own;
}

/** How whoever has seen many notes takes the words of each line. */
export function stretchesIn(lines: Line[]) {
  const pieces = piecesOf(lines);
  const roles = rolesOf(pieces);
  const all = new Map(lines.map((line): [Line, Omit<Stretch, 'text'>[]] => [line, []]));
  // "特点 ①迅速": what counts belongs to what is told.
  for (const [at, { text }] of pieces.entries())
    if (/^[①-⑳]$/.test(text) && roles[at + 1] === 'F') [roles[at], roles[at + 1]] = ['F', 'f'];
  for (const [at, { line, from, to }] of pieces.entries()) {
    const role = roles[at] ?? 'x';
    const own = all.get(line) ?? [];
    const last = own.at(-1);
    if (last && (role === last.role.toLowerCase() || (role === last.role && isOne(line.text, last.to, from))))
      last.to = to;
    else own.push({ role: role.toUpperCase(), from, to });
  }
  return [...all].map(
    ([line, own]) => [line, settled(line.text, own).map((one) => whole(line.text, one))] as const,
  );
}
