import { grouped } from '@/lib/grouped';
import { type Roles, surelyIn } from '../../../learnt/roles';
import { isAside } from '../asides';
import { ASPECT } from '../definitions';
import type { Line } from '../lines';
import { kindsIn, wordsBefore } from '../words';
import { looksOf, piecesOf, ROLES } from './looks';
import { clausesIn, isRemark } from './remarks';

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
  isUnsure?: boolean;
};
/** What is surer is at least nearly twice as likely as anything else. */
const SURE = 6;
/** "重力=mg", 口号"自强": a sign tells where something begins. */
const SIGN_BEFORE = /(?:[=＝：→⇒]\s*|["“])$/;

const lengthIn = (text: string, signs: RegExp) => signs.exec(text)?.[0].length ?? 0;
/** How many more brackets open than close. */
export const openIn = (text: string) =>
  (text.match(/[《“「（([【]/g)?.length ?? 0) - (text.match(/[》”」）)\]】]/g)?.length ?? 0);
/** "✗肥皂水", "√3/2", "≥P6", "-18℃", "-tion", "↑SV", but neither "1937-1945" nor "A - B" */
const SIGNED =
  /(?:[≠≥≤✗✘❌×]\s*|√\[|[《“"「（(【＜＞<>±≈￥√]|(?<=^|[\s=＝：:，,、（(→])(?:[-−+](?!\p{Script=Han})|[↑↓\u2160-\u217f]))+(?=.$)/su;
/** What ends a word, and what may in a quotation */
const ENDS = /^[》”」）)】%％‰℃℉°′″’'?？↑↓²³¹\u2070-\u209f\u2160-\u217f\u3371-\u33df]+/;
const ENDS_QUOTED = new RegExp(ENDS.source.replace('[', '["'));
/** No more stand before a word. */
const MOST_SIGNS = 9;
/** Words with the brackets, quotes and signs that belong to them. */
function withSigns(text: string, { role, from, to, isUnsure }: Omit<Stretch, 'text'>): Stretch {
  let begin = from - lengthIn(text.slice(Math.max(0, from - MOST_SIGNS), from + 1), SIGNED);
  // 口号"自强": the sign behind it begins what follows.
  const isQuoted = text.slice(0, to).split('"').length % 2 === 0;
  let end = to + lengthIn(text.slice(to), isQuoted ? ENDS_QUOTED : ENDS);
  // "汽油-50℃", but not "10-50℃"
  if (/(?<![\d℃°])[-−]$/.test(text.slice(0, begin)) && /^[\d.~～到至−-]+\s?[℃°]/.test(text.slice(begin)))
    begin--;
  // "（易错！）", "(-b/2a, 0)"
  if (openIn(text.slice(begin, end)) > 0) end += lengthIn(text.slice(end), /^[^\p{L}\p{N}]*?[》”」）)\]】]/u);
  if (openIn(text.slice(begin, end)) < 0)
    begin -= lengthIn(text.slice(0, begin), /[《“「（([【][^\p{L}\p{N}《“「（([【]*$/u);
  // "①自发性 ②盲目性"
  if (role === 'F' && text[begin - 1] === '①' && text.slice(begin).includes('②')) begin--;
  // "/əˈbændən/"
  if (/\s\/[^/]*$/.test(text.slice(begin, end)) && text[end] === '/') end++;
  return { role, text: text.slice(begin, end), from: begin, to: end, isUnsure };
}

/** What no sign parts goes on, "把“向心力”当成一个力", and so do several names: "婴幼儿、昏迷 → 禁测口温". */
const isOne = (text: string, role: string, from: number, to: number) =>
  (role === 'N' ? /^(?:[“”"]*|、)$/ : /^[“”"]*$/).test(text.slice(from, to));

/** "公允价值 > 账面价值：确认增值": what stands before a colon is one name, whatever it is made of, but "c:v" is a ratio. */
const LABELLED =
  /^(?:[^，。；：:=→]{1,20}|[^\s，。；：:=]{1,20})(?<!\d|(?<![a-z])[a-z](?=:[a-z](?![a-z])))(?=[：:])/i;
/** "实测抗拉强度/实测屈服强度 ≥1.25": so is a ratio. */
const RATIO = /^[^，。；：:=→/≥≤＞＜<>]+\/[^，。；：:=→/≥≤＞＜<>]+?(?=\s*[≥≤＞＜<>])/;
/** "制CO₂ CaCO₃ + 2HCl = …": an equation is told as a whole of what stands before it. */
const REACTS = String.raw`\d*[A-Z(][A-Za-z\d()\u2070-\u2089]*`;
const BEFORE_EQUATION = new RegExp(
  String.raw`^[^\s，。；：:=→+]*\p{Script=Han}[^\s，。；：:=→+]*\s+(?=${REACTS}(?:\s*\+\s*${REACTS})+\s*[=→⇌])`,
  'u',
);
/** "特点 ①迅速 ②有效", "表现：流涎" */
const ASPECT_FIRST = /^(\p{Script=Han}{2,4})(?:[：:]\s*|\s+)(?=[^\s，。])/u;
/** "北京是首都 Beijing is the capital": a sentence is told of what it means in Chinese. */
const IN_BOTH = /^[^a-z：=→]*\p{Script=Han}[^a-z：=→]*\s+(?=[a-z]+(?: [a-z']+){3,}[.!?]?$)/iu;
function labelled(text: string, own: Omit<Stretch, 'text'>[]) {
  const [name] = IN_BOTH.exec(text) ?? BEFORE_EQUATION.exec(text) ?? [];
  if (name && own[0]?.role === 'N')
    return [
      { role: 'N', from: 0, to: name.trimEnd().length },
      { role: 'F', from: name.length, to: text.length },
    ];
  const to = (LABELLED.exec(text) ?? RATIO.exec(text))?.[0].length ?? 0;
  const [first, second] = own;
  const [sign = '', aspect = ''] = ASPECT_FIRST.exec(text) ?? [];
  if (first?.role === 'F' && !first.from && first.to > sign.length && ASPECT.test(aspect))
    return [{ ...first, role: 'N', to: aspect.length }, { ...first, from: sign.length }, ...own.slice(1)];
  // "石墨、水银是导体"
  if (first?.role === 'F' && second?.role === 'N' && text.slice(first.to, second.from) === '、')
    return [{ ...second, from: first.from }, ...own.slice(2)];
  if (first?.role !== 'N' || !second) return own;
  // "住宅：>27m" names two things, one below the other, and "ATP:A-P~P~P" before another name only one.
  const behind = /[\p{L}\p{N}]/u.exec(text.slice(to))?.index ?? 0;
  if (to && first.to > to + behind)
    return [
      { ...first, to },
      { ...first, role: second.role === 'N' ? 'F' : 'N', from: to + behind },
      ...own.slice(1),
    ];
  if (second.from >= to) return own;
  const others = own
    .filter((one) => one.to > to)
    .map((one) => ({ ...one, from: Math.max(one.from, to + 1) }));
  return [{ ...first, to }, ...others];
}

/** "过酸过碱→失活": no single character stands between a name and its arrow. */
const TORN = /^\p{Script=Han}(\s*[→⇒]\s*)/u;
/** "斯金纳的操作性" before "条件作用": no phrase is told of its own beginning, unless that asks for it: "…的场所". */
function isPhrase(name: string, told: string) {
  const [, end = '场所'] = /^[^\d]*的([^的\d]*)$/.exec(name) ?? [];
  const isNoun = told.length <= LONGEST_NOUN && !/[是叫]/.test(told);
  return isNoun && !ASPECT.test(end) && /^[lvabcj]*n[nlvabcj]*$/.test(kindsIn(told));
}
const LONGEST_NOUN = 8;
/** "怀疑颈椎损伤时应采用…" */
const BEHIND_CASE = /^时(?=[应可要须需宜不禁用先，])/;
/** "斯珀林用…", "冯忠良认为…": a name that no dictionary has goes on to what somebody did. */
const REST_OF_NAME =
  /^(?![也还先最都曾是就不又可能应均则首在和与对从])\p{Script=Han}{1,2}?(?=用.{2,8}法|认为|提出|指出|发现|证明|把|主张|创[立办始])/u;
/** "一般临时设施区，每100m²…": so much of it is the name. */
const QUALIFIES = /^(?:一般|特殊|普通|其他|其它)$/;
const countIn = (text: string, { from }: Omit<Stretch, 'text'>) =>
  Number(/^\d(?=\p{Script=Han})/u.exec(text.slice(from))?.[0]);
/** "位于…", "属于…": it tells, and names nothing. */
const IS_TOLD = /^(?:[位属见用起止源处]于|包括|具有|分为)/;
const LONGEST_NAME = 8;
function mended(text: string, own: Omit<Stretch, 'text'>[]) {
  for (const [at, name] of own.entries()) {
    const [last, next, another] = [own[at - 1], own[at + 1], own[at + 2]];
    // "鱼际荥穴。位于…": what nobody says to themselves is what the line tells of.
    const isNamed =
      !last && name.role === 'X' && name.isUnsure && next?.role === 'F' && name.to <= LONGEST_NAME;
    if (isNamed && !isRemark(text.slice(0, name.to))) name.role = 'N';
    // Where no sign parts it from what is told, something new begins only if that is sure: "位于第1跖骨底".
    const goesOn = name.isUnsure && last?.role === 'F' && last.to === name.from;
    const isTold = next?.from === name.to && IS_TOLD.test(text.slice(name.from));
    if (name.role === 'N' && (goesOn || isTold)) name.role = 'F';
    // "皮考克、魏斯曼——…": who stands in a row is told nothing of the others.
    const isTorn = next?.isUnsure && next.role === 'F' && next.from === name.to;
    if (!isTorn || another?.role !== 'N' || text.slice(next.to, another.from) !== '、') continue;
    another.from = name.from;
    name.to = name.from;
    next.to = next.from;
  }
  for (const [at, name] of own.entries()) {
    const told = own[at + 1];
    // "3浅度溃疡期 4坏死溃疡期" counts, and tells nothing of the third.
    if (told && countIn(text, told) === countIn(text, name) + 1) name.role = 'F';
    if (name.role !== 'N' || told?.role !== 'F' || told.from !== name.to) continue;
    const [called, said] = [text.slice(name.from, name.to), text.slice(told.from, told.to)];
    const [rest = ''] =
      BEHIND_CASE.exec(said) ??
      (/^\p{Script=Han}{1,3}$/u.test(called) ? REST_OF_NAME.exec(said) : undefined) ??
      (QUALIFIES.test(called) ? /^[^，。；]{2,12}，/.exec(said) : undefined) ??
      [];
    if (rest) {
      name.to += rest.replace('，', '').length;
      told.from += rest.length;
      continue;
    }
    const [, arrow = ''] = TORN.exec(text.slice(name.to)) ?? [];
    if (arrow) [name.to, told.from] = [name.to + 1, name.to + 1 + arrow.length];
    else if (isPhrase(text.slice(name.from, name.to), text.slice(told.from, told.to)))
      name.to = told.from = told.to;
  }
  return own.filter(({ from, to }) => from < to);
}

const PAIR = /([^\s，,；;：:]+) ([^\s，,；;：:]+)/g;
const IN_PAIRS = new RegExp(`^${PAIR.source}(?:[，,；;] ?${PAIR.source}){2,}$`);
/** "复制 Ctrl+C，粘贴 Ctrl+V，撤销 Ctrl+Z": each clause is made alike, and tells of its own name. */
export const pairedIn = (text: string) =>
  IN_PAIRS.test(text)
    ? Array.from(text.matchAll(PAIR), ({ 0: { length }, 1: name = '', index }) => [
        { role: 'N', from: index, to: index + name.length },
        { role: 'F', from: index + name.length + 1, to: index + length },
      ]).flat()
    : undefined;

const LABEL = /^[）)]?(?:[（(][^（()）]*[）)])?\s*[：:]/;
/** "两客一危⇒旅游包车/班线客车/危险品车" */
const ONE_ARROW = /^\s*[⇒→](?!.*[⇒→])/;
const isLabel = (text: string, { role, from, to }: Omit<Stretch, 'text'>) =>
  (role === 'N' && !from && ONE_ARROW.test(text.slice(to))) ||
  ((role === 'N' || (role === 'X' && !from)) && LABEL.test(text.slice(to)));
/** "指儿童现有的水平与…": it goes on about what was named before. */
const GOES_ON = /^(?:是指|指的是|指)(?=.)/;

const LIST =
  /^\p{Script=Han}{2,7}(?:([ ，])\p{Script=Han}{2,7})(?:\1\p{Script=Han}{2,7}){2,}(?:[（(][^（()）]*)?$/u;
/** "水星 金星 地球", "脏会章门，腑会中脘": where one of some would tell several others, none of them does. */
function isList(text: string, own: Omit<Stretch, 'text'>[]) {
  const [, sign] = LIST.exec(text.slice(own[0]?.from, own.at(-1)?.to)) ?? [];
  return !!sign && own.some(({ role, from, to }) => role === 'F' && text.slice(from, to).includes(sign));
}

/**
 * "血型：A型…，B型…": behind a colon stand parts, each with a name of its own, or all of it is told of what stands before:
 * "罚款：生产假药15倍，劣药10倍".
 */
function whole(text: string, own: Omit<Stretch, 'text'>[]) {
  const told = new Map<Omit<Stretch, 'text'>, string>();
  for (const [at, label] of own.entries()) {
    if (!isLabel(text, label)) continue;
    const end = `${text}。`.indexOf('。', label.to);
    const next = own.findIndex((one, place) => place > at && (one.from >= end || isLabel(text, one)));
    const behind = own.slice(at + 1, next < 0 ? undefined : next);
    const names = behind.filter(({ role }) => role === 'N');
    // "待办：肖1000题刷到第三章"
    if (label.role === 'X') for (const one of behind) told.set(one, 'X');
    else if (behind[0]?.role !== 'N' || names.length < 2 || isList(text, behind))
      for (const one of names) told.set(one, 'F');
  }
  return own.map((one, at) => {
    const last = own[at - 1];
    const role = told.get(one);
    if (role || one.role !== 'N' || last?.role !== 'F') return role ? { ...one, role } : one;
    const isWithin = openIn(text.slice(0, one.from)) > 0;
    // "高难度、高速度、…": nothing new begins within a list.
    const isListed = text.slice(last.to, one.from) === '、' && text.slice(last.from, last.to).includes('、');
    const goesOn = !!wordsBefore(text.slice(one.from, one.to), GOES_ON);
    return isWithin || isListed || goesOn ? { ...one, role: 'F' } : one;
  });
}

/** "100到120次 视频里讲得比书清楚": what somebody adds for themselves is no part of what is told. A plan is nothing else. */
function withRemarksApart(text: string, own: Omit<Stretch, 'text'>[]) {
  let end = 0;
  const read = own.flatMap((one) => {
    if (one.role === 'X') {
      end = one.to;
      return one;
    }
    let { from } = one;
    const parts = clausesIn(text.slice(from, one.to)).flatMap((clause) => {
      const [begin, to] = [one.from + clause.from, one.from + clause.to];
      // "我一开始以为当月就提", "我上次做错了，以为是固体就A"
      const isSame = end === begin && end > 0;
      if (!isSame && !isRemark(clause.text, !!end && text.slice(end, begin) === '，')) return [];
      const before = { ...one, from, to: begin };
      from = end = to;
      return [before, { ...one, role: 'X', from: begin, to }];
    });
    const left = parts.length ? [...parts, { ...one, from }].flatMap((part) => trimmed(text, part)) : [one];
    // "（德先生赛先生 哈哈）" stays whole.
    return left.some(({ from, to }) => openIn(text.slice(from, to))) ? one : left;
  });
  return read.every(({ role }) => role === 'X') ? own : read;
}
/** From its first letter to its last. */
function trimmed(text: string, one: Omit<Stretch, 'text'>) {
  const found = /[\p{L}\p{N}](?:.*[\p{L}\p{N}])?/su.exec(text.slice(one.from, one.to));
  if (!found) return [];
  const from = one.from + found.index;
  return { ...one, from, to: from + found[0].length };
}

/** "神话起源说" over "代表人物：…" and "主要观点：…" is the name of what these tell of. */
const leadsToLabels = ({ text, below }: Line) =>
  below.length > 1 &&
  /^[^\s，。；：:=→\d]{1,12}$/.test(text) &&
  below.every((one) => ASPECT.test(/^([^：]+)：/.exec(one.text)?.[1] ?? ''));

/** "增值税税率" over a table */
const headsTable = ({ text, below }: Line) => !!below[0]?.row && !/[：:]\s*\S|\s[/|]\s/.test(text);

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
    else {
      const isSigned = SIGN_BEFORE.test(line.text.slice(0, from));
      own.push({ role: role.toUpperCase(), from, to, isUnsure: !isSigned && (sureties[at] ?? 0) < SURE });
    }
  }
  const read = [...all].map(([line, own]) => {
    const { text } = line;
    const all = (role: string) => [{ role, from: 0, to: text.length }];
    // "这块最差。。" might be a name as well.
    const isRemark = own.every(({ isUnsure }) => isUnsure) && isAside(text);
    const read = isRemark
      ? all('X')
      : leadsToLabels(line) || headsTable(line)
        ? all('N')
        : (pairedIn(text) ?? whole(text, mended(text, labelled(text, own))));
    return [line, withRemarksApart(text, read).map((one) => withSigns(text, one))] as const;
  });
  return cutAlike(read);
}

const TWO_WORDS = /^(\S+) (\S+)$/;
/** "北岳恒山 山西浑源" is cut where "东岳泰山 山东泰安" and others beside it are: behind the first of two words. */
function cutAlike(read: (readonly [Line, Stretch[]])[]) {
  const isCut = ([{ text }, [name]]: (typeof read)[number]) =>
    name?.role === 'N' && !name.from && name.to === text.indexOf(' ');
  const pairs = grouped(
    read.filter(([{ text }]) => TWO_WORDS.test(text)),
    ([{ above }]) => above,
  );
  const cut = new Set(
    [...pairs.values()].flatMap((some) =>
      some.length > 2 && 2 * some.filter(isCut).length > some.length ? some : [],
    ),
  );
  return read.map((one): (typeof read)[number] => {
    const [line, own] = one;
    // "流动性危机…… 这段没看完" tells nothing.
    const isCut = cut.has(one) && own.every(({ role }) => role !== 'X');
    const [text, name = '', told = ''] = (isCut && TWO_WORDS.exec(line.text)) || [];
    if (!text) return one;
    const end = name.length;
    return [
      line,
      [
        { role: 'N', text: name, from: 0, to: end },
        { role: 'F', text: told, from: end + 1, to: text.length },
      ],
    ];
  });
}
/** What a line says of each thing that it names, without what its writer adds for themselves: "（最难，每年必考）" */
export function thingsIn(text: string, own: readonly Stretch[]) {
  const cuts = own.flatMap(({ role, from, to }, at) => {
    const { role: before, to: end = 0 } = own[at - 1] ?? {};
    const isNext = role === 'N' && before === 'F' && /^[\s，。；、/]*$/.test(text.slice(end, from));
    return role === 'X' ? [from, to] : isNext ? from : [];
  });
  const isRemark = (from: number) => own.some((one) => one.role === 'X' && one.from === from);
  return [0, ...cuts].flatMap((from, at) => {
    const words = text.slice(from, cuts[at]).replace(/^[\s，。；、：！!…）)】]+|[\s，；、/（(【←—–]+$/g, '');
    return isRemark(from) || !/[\p{L}\p{N}]/u.test(words) ? [] : openIn(words) > 0 ? `${words}）` : words;
  });
}
