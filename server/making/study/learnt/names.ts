import { type Look, type Roles, rolesIn, stepOf } from '../../../learnt/roles';
import { isAspect } from '../definitions';
import { headingsOver, type Line } from '../lines';
import { SAYS_NOTHING } from '../told';
import { isForeign, wordsOf } from '../words';
import { pairedIn, type Stretch } from './stretches';

/** A name says by itself what is meant ("N"), or only with the one before it ("O"): "深度" behind "胸外按压". */
export const NAMES: Roles = {
  roles: ['N', 'O'],
  within: [],
  file: 'server/making/study/learnt/names.txt',
};

/** A name with what is told of it, and where it stands. */
export type Name = { line: Line; own: Stretch; text: string; told: string };

/** The names in the lines of a text, in their order. */
export const namesAmong = (read: Iterable<readonly [Line, readonly Stretch[]]>): Name[] =>
  Array.from(read, ([line, own]) =>
    own.flatMap((one, at) => {
      const next = own[at + 1];
      return 'NO'.includes(one.role)
        ? { line, own: one, text: one.text, told: next?.role === 'F' ? next.text : '' }
        : [];
    }),
  ).flat();

const signOf = (between: string) => between.normalize('NFKC').trim().slice(-1) || (between ? '_' : '');

/**
 * What is seen together, a letter each:
 *
 *   the first word of the name (f), its last (l) and their kinds (F, L), all of them (K), and how long it is (z)
 *   the signs before (s) and behind it (a), how its line is marked (m), and with what that which is told of it begins (t)
 *   the same of the name before (q, Q, P, Z, T), whether something is told of that (b), and where it stands (h)
 *   whether both end alike (e), have characters in common (o) or are made alike (k), and whether the next is, too (n)
 *   whether something is told of the name that begins the line (c), and its last word (R); whether others stand between (i)
 */
const TOGETHER =
  'f fh l lh K Kh KP KPh F L FL FLh z zZ zZh s sh shb a ah ab b bh bhs bhsa e eh eo ek o oh ko koh kohs h hm hms t tT tTh kt ktT q qh fq lq Lq LQ LQh QL QLs P Ph KPs KPsb zZo zZoh fs ls fb lb c ch cP cL cR cKo R Rs cbs ci i ik in n v vh vhb va vha u uh uhb uha y yh yk yko x xh xk Y YL'.split(
    ' ',
  );

const LENGTHS = [1, 2, 3, 4, 6, 9, 14, 22];
const LONGEST_BEGIN = 8;

/** "第二次", "24以上", "1787年": of what, only another name tells. */
export const COUNTED =
  /^(?:第[一二三四五六七八九十\d]+.{1,2}$|[前后][一二三四五六七八九十\d]|(?:[≥≤<>＜＞]|[未不]?满|不到|超过|[大小高低]于)?\s?\d)/;

/** Where a name stands beside the one before it. */
function placeOf({ line }: Name, last?: Name) {
  if (!last || line === last.line) return last ? '=' : '$';
  if (headingsOver(line).includes(last.line)) return 'v';
  return line.above === last.line.above ? Math.min(3, line.at - last.line.at) : '|';
}

/** What can be seen of each name beside the one before it. */
export function looksOf(names: Name[]): Look[] {
  const known = names.map((name) => {
    const words = wordsOf(name.text);
    const kinds = words
      .map(({ tag }) => tag[0])
      .join('')
      .slice(0, 5);
    return { ...name, words, kinds, begins: wordsOf(name.told.slice(0, LONGEST_BEGIN))[0]?.tag[0] };
  });
  let place = 0;
  return known.map((name, at) => {
    const { line, own, words, kinds } = name;
    const last = known[at - 1];
    if (line !== last?.line) place = at;
    const first = known[place] ?? name;
    const shared = new Set(last?.text.match(/[\p{L}\p{N}]/gu));
    const h = placeOf(name, last);
    const seen: Record<string, unknown> = {
      f: words[0]?.word,
      l: words.at(-1)?.word,
      F: words[0]?.tag[0],
      L: words.at(-1)?.tag[0],
      K: kinds,
      z: stepOf(name.text.length, LENGTHS),
      s: signOf(line.text.slice(last && h === '=' ? last.own.to : 0, own.from)),
      a: signOf(line.text.slice(own.to).match(/^[^\p{L}\p{N}]*/u)?.[0] ?? ''),
      m: line.isHeading ? 'H' : line.isItem ? '-' : line.hasMark ? 'M' : '.',
      t: name.begins,
      q: last?.words.at(-1)?.word,
      Q: last?.words.at(-1)?.tag[0],
      P: last?.kinds,
      Z: last && stepOf(last.text.length, LENGTHS),
      T: last?.begins,
      b: !!last?.told,
      h,
      e: last?.text.slice(-1) === name.text.slice(-1),
      o: Math.min(3, [...name.text].filter((one) => shared.has(one)).length),
      k: kinds === last?.kinds,
      n: kinds === known[at + 1]?.kinds,
      c: first === name ? '^' : !first.told,
      R: first !== name && first.words.at(-1)?.word,
      i: at - place > 1,
      v: isAspect(name.text),
      u: COUNTED.test(name.text),
      y: name.text.slice(-1),
      x: name.text.slice(0, 1),
      Y: name.text.slice(-2),
    };
    const looks = TOGETHER.map((names) => `${names} ${Array.from(names, (name) => seen[name]).join(' ')}`);
    const after = Array.from(AFTER, (name) => seen[name]).join(' ');
    return {
      words: [...looks, ...words.flatMap(({ word }) => [`:${word}`, `:${h}${word}`])],
      after: `>${after}`,
    };
  });
}
const AFTER = 'hkeb';

const ALONE = /^[A-Za-z\d]$/;
/** How many signs of one stand in the same place of the other. */
const sharedIn = (one: string, other: string) => [...one].filter((sign, at) => sign === other[at]).length;
/** "血友病B", where only "B" stands behind "血友病A", and "仰视定容", of "仰视" behind "俯视定容": the same but for what differs. */
export function besideIts(whole: string, part: string) {
  const { length } = part;
  // "甲类<28℃ 乙类28-60"
  if (whole.length === length && length > 1 && 2 * sharedIn(part, whole) >= length) return part;
  const tail = whole.slice(-length);
  if (tail !== whole && ((ALONE.test(part) && ALONE.test(tail)) || 2 * sharedIn(part, tail) > length))
    return whole.slice(0, -length) + part;
  const [head, ...others] = wordsOf(whole);
  const [own, ...more] = wordsOf(part);
  const isOther =
    others.length > 0 && !more.length && /^[va]/.test(own?.tag ?? '') && own?.tag[0] === head?.tag[0];
  if (isOther && head?.word.length === length && (length === 1 || sharedIn(part, head.word)))
    return part + whole.slice(length);
}
/** "法定最高刑" of "法定最高刑不满5年", before "10年以上" */
const AMOUNT_BEHIND =
  /^(\p{L}{2,}?)\s?(?:[≥≤<>＜＞]|[未不]满|不足|不到|超过|[大小高低]于)?\s?\d[\d.]*\S{0,3}$/u;

/** "喉返神经", but neither "表现", nor "1级" and "今" */
const saysItself = (name: string) =>
  name.length > 1 && !isAspect(name) && !COUNTED.test(name) && !SAYS_NOTHING.test(name);
/** "中毒" and "国外" hardly say of what. */
const SHORT = 2;
const isLabel = ({ line, own }: Name) => /^[：:]/.test(line.text.slice(own.to));
/** "声带单侧伤：声嘶；双侧伤：失音", "复制 Ctrl+C，粘贴 Ctrl+V": each clause has a name of its own. */
const isAlike = (one: Name, other: Name) => (isLabel(one) && isLabel(other)) || !!pairedIn(one.line.text);

const YEAR = /^1\d{3}(?!\d)|^20\d\d(?!\d)/;
/** "1933 罗斯福新政，核心《全国工业复兴法》": behind a year stands what the rest of its line is about. */
const eventOf = (name: Name): Name | undefined =>
  /[\p{P}\s]/u.test(name.told) ? undefined : { ...name, text: name.told };

/** What belongs to another name that stands before it, with that name. */
export function wholesIn(read: Iterable<readonly [Line, readonly Stretch[]]>) {
  const names = namesAmong(read);
  const roles = rolesIn(looksOf(names), NAMES);
  let whole: Name | undefined;
  let label: Name | undefined;
  let first: Name | undefined;
  return new Map(
    names.flatMap((name, at) => {
      if (first?.line !== name.line) first = name;
      const isCounted = COUNTED.test(name.text);
      // What is listed stands beside what stands before it in the list.
      const isListed = name.line.hasMark && whole?.line !== name.line;
      // "喉返神经：声嘶" over "氨味：尿毒症": of what tells something itself, only aspects are told further below.
      const isApart =
        !!whole?.told &&
        (saysItself(name.text)
          ? isAlike(whole, name) || (whole.line !== name.line && name.text.length > SHORT)
          : YEAR.test(name.text) && ![name.line, ...headingsOver(name.line)].includes(whole.line));
      // "英国 1640年革命开始；1689年《权利法案》"
      const isPart =
        (roles[at] === 'O' && !isListed && !isApart) ||
        (isCounted && whole?.line === name.line && !YEAR.test(whole.own.text));
      const [, stem] = (isPart && isCounted && AMOUNT_BEHIND.exec(whole?.text ?? '')) || [];
      if (stem && whole) whole = { ...whole, text: stem };
      if (isLabel(name) || label?.line !== name.line) label = isLabel(name) && !isCounted ? name : undefined;
      // "人身安全保护令：72小时内作出。有效期不超过6个月"
      const labelOver = label !== name && !isForeign(name.text) ? label : undefined;
      // "太渊 输穴。主治咳嗽" below "列缺 络穴。主治头痛": what a line tells of its first name is of no line before.
      const isOfOwn = first !== name && !!first.told && whole?.line !== name.line && saysItself(first.text);
      const wholeOver = isOfOwn ? first : whole;
      const over = isPart ? wholeOver : labelOver;
      const found = over ? [[name.own, over.text] as const] : [];
      // "建筑分类：住宅 >27m高层": where nothing is told of a part, it has parts itself.
      if (isCounted ? !name.told : !isPart || !name.told) whole = name;
      else if (!found.length && YEAR.test(name.text)) whole = eventOf(name);
      return found;
    }),
  );
}
