import { type Roles, surelyIn } from '../../../learnt/roles';
import { ASPECT } from '../definitions';
import type { Line } from '../lines';
import { looksOf, piecesOf, ROLES } from './looks';

export const NOTES: Roles = { roles: ROLES, within: [], file: 'server/making/study/learnt/learnt.txt' };

/**
 * A stretch of a line: a name of which something is told ("N"), what is told of it ("F"), the same where it stands
 * before the name ("D"), or nothing that anybody learns ("X").
 */
export type Stretch = {
  role: string;
  text: string;
  from: number;
  to: number;
  /** It might as well begin elsewhere, or be something else. */
  isUnsure: boolean;
};
/** What is surer is at least nearly twice as likely as anything else. */
const SURE = 6;

const lengthIn = (text: string, signs: RegExp) => signs.exec(text)?.[0].length ?? 0;
/** How many more brackets open than close. */
export const openIn = (text: string) =>
  (text.match(/[《“「（([【]/g)?.length ?? 0) - (text.match(/[》”」）)\]】]/g)?.length ?? 0);
/** "√3/2", "≥P6", "-18℃", "-tion", "↑SV", but neither "1937-1945" nor "A - B" */
const SIGNED =
  /(?:[≠≥≤]\s*|√\[|[《“"「（(【＜＞<>±≈￥√]|(?<=^|[\s=＝：:，,、（(→])(?:[-−+](?!\p{Script=Han})|[↑↓]))+(?=.$)/su;
/** No more stand before a word. */
const MOST_SIGNS = 9;
/** Words with the brackets, quotes and signs that belong to them. */
function withSigns(text: string, { role, from, to, isUnsure }: Omit<Stretch, 'text'>): Stretch {
  let begin = from - lengthIn(text.slice(Math.max(0, from - MOST_SIGNS), from + 1), SIGNED);
  let end =
    to +
    lengthIn(text.slice(to), /^[》”"」）)】%％‰℃℉°′″’'?？↑↓²³¹\u2070-\u209f\u2160-\u217f\u3371-\u33df]+/);
  // "汽油-50℃", but not "10-50℃"
  if (/(?<![\d℃°])[-−]$/.test(text.slice(0, begin)) && /^[\d.~～到至−-]+\s?[℃°]/.test(text.slice(begin)))
    begin--;
  // "（易错！）", "(-b/2a, 0)"
  if (openIn(text.slice(begin, end)) > 0) end += lengthIn(text.slice(end), /^[^\p{L}\p{N}]*?[》”」）)\]】]/u);
  if (openIn(text.slice(begin, end)) < 0)
    begin -= lengthIn(text.slice(0, begin), /[《“「（([【][^\p{L}\p{N}《“「（([【]*$/u);
  // "①自发性 ②盲目性"
  if (role === 'F' && text[begin - 1] === '①' && text.slice(begin, end).includes('②')) begin--;
  // "/əˈbændən/"
  if (/\s\/[^/]*$/.test(text.slice(begin, end)) && text[end] === '/') end++;
  return { role, text: text.slice(begin, end), from: begin, to: end, isUnsure };
}

/** What no sign parts goes on, "把“向心力”当成一个力", and so do several names: "婴幼儿、昏迷 → 禁测口温". */
const isOne = (text: string, role: string, from: number, to: number) =>
  (role === 'N' ? /^(?:[“”"]*|、)$/ : /^[“”"]*$/).test(text.slice(from, to));

/** "公允价值 > 账面价值：确认增值": what stands before a colon is one name, whatever it is made of. */
const LABELLED = /^[^，。；：:=→]{1,20}(?<!\d)(?=[：:])/;
/** "实测抗拉强度/实测屈服强度 ≥1.25": so is a ratio. */
const RATIO = /^[^，。；：:=→/≥≤＞＜<>]+\/[^，。；：:=→/≥≤＞＜<>]+?(?=\s*[≥≤＞＜<>])/;
/** "特点 ①迅速 ②有效", "表现：流涎" */
const ASPECT_FIRST = /^(\p{Script=Han}{2,4})(?:[：:]\s*|\s+)(?=[^\s，。])/u;
function labelled(text: string, own: Omit<Stretch, 'text'>[]) {
  const to = (LABELLED.exec(text) ?? RATIO.exec(text))?.[0].length ?? 0;
  const [first, second] = own;
  const [sign = '', aspect = ''] = ASPECT_FIRST.exec(text) ?? [];
  if (first?.role === 'F' && !first.from && first.to > sign.length && ASPECT.test(aspect))
    return [{ ...first, role: 'N', to: aspect.length }, { ...first, from: sign.length }, ...own.slice(1)];
  // "石墨、水银是导体"
  if (first?.role === 'F' && second?.role === 'N' && text.slice(first.to, second.from) === '、')
    return [{ ...second, from: first.from }, ...own.slice(2)];
  if (first?.role !== 'N' || !second) return own;
  // "住宅：>27m" names two things, one below the other.
  const behind = /[\p{L}\p{N}]/u.exec(text.slice(to))?.index ?? 0;
  if (to && first.to > to + behind)
    return [{ ...first, to }, { ...first, from: to + behind }, ...own.slice(1)];
  if (second.from >= to) return own;
  const others = own
    .filter((one) => one.to > to)
    .map((one) => ({ ...one, from: Math.max(one.from, to + 1) }));
  return [{ ...first, to }, ...others];
}

/** "过酸过碱→失活": no single character stands between a name and its arrow. */
const TORN = /^\p{Script=Han}(\s*[→⇒]\s*)/u;
function mended(text: string, own: Omit<Stretch, 'text'>[]) {
  for (const [at, name] of own.entries()) {
    const told = own[at + 1];
    const isTorn = name.role === 'N' && told?.role === 'F' && told.from === name.to;
    const [, arrow = ''] = (isTorn && TORN.exec(text.slice(name.to))) || [];
    if (!told || !arrow) continue;
    name.to += 1;
    told.from = name.to + arrow.length;
  }
  return own;
}

const LABEL = /^[）)]?(?:[（(][^（()）]*[）)])?\s*[：:]/;
const isLabel = (text: string, { role, to }: Omit<Stretch, 'text'>) =>
  role === 'N' && LABEL.test(text.slice(to));
/**
 * "血型：A型…，B型…": behind a colon stand parts, each with a name of its own, or all of it is told of what stands before:
 * "罚款：生产假药15倍，劣药10倍".
 */
function whole(text: string, own: Omit<Stretch, 'text'>[]) {
  const told = new Set<Omit<Stretch, 'text'>>();
  for (const [at, label] of own.entries()) {
    if (!isLabel(text, label)) continue;
    const end = `${text}。`.indexOf('。', label.to);
    const next = own.findIndex((one, place) => place > at && (one.from >= end || isLabel(text, one)));
    const behind = own.slice(at + 1, next < 0 ? undefined : next);
    const names = behind.filter(({ role }) => role === 'N');
    if (behind[0]?.role !== 'N' || names.length < 2) for (const one of names) told.add(one);
  }
  return own.map((one, at) => {
    const isWithin = one.role === 'N' && own[at - 1]?.role === 'F' && openIn(text.slice(0, one.from)) > 0;
    return told.has(one) || isWithin ? { ...one, role: 'F' } : one;
  });
}

/** How whoever has seen many notes takes the words of each line. */
export function stretchesIn(lines: Line[]) {
  const pieces = piecesOf(lines);
  const { roles, sureties } = surelyIn(looksOf(pieces), NOTES);
  const all = new Map(lines.map((line): [Line, Omit<Stretch, 'text'>[]] => [line, []]));
  for (const [at, { line, from, to }] of pieces.entries()) {
    const role = roles[at] ?? 'x';
    const own = all.get(line) ?? [];
    const last = own.at(-1);
    if (
      last &&
      (role === last.role.toLowerCase() || (role === last.role && isOne(line.text, role, last.to, from)))
    )
      last.to = to;
    else own.push({ role: role.toUpperCase(), from, to, isUnsure: (sureties[at] ?? 0) < SURE });
  }
  return [...all].map(
    ([line, own]) =>
      [
        line,
        whole(line.text, mended(line.text, labelled(line.text, own))).map((one) => withSigns(line.text, one)),
      ] as const,
  );
}
