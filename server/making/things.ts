import { countsOf } from '@/lib/counts';
import { partedIn } from './study/borders';
import { isAspect } from './study/definitions';
import { areRemarks, clausesIn, isRemark } from './study/learnt/remarks';
import { openIn, type Stretch, stretchesIn } from './study/learnt/stretches';
import { allOf, type Line } from './study/lines';
import type { Document } from './study/parts';
import { withoutAsides } from './study/told';

const LONGEST_NAME = 14;
/** Whether words are few enough for a name, and more than a sign or a date. */
const couldName = (words: string) =>
  /\p{Script=Han}|\p{L}{2}|\p{L}\d/u.test(words.replace(/[\d年月日]+/g, '0')) &&
  words.length <= LONGEST_NAME &&
  !openIn(words);

/** "面积最大的洲" says only below "亚洲" something. */
export const saysMore = (text: string) => !couldName(text) || !!partedIn(text);

/** "1842《南京条约》", "1884年：汤因比馆": what happened then is spoken of, and not the year. */
const WHEN =
  /^(?:前\d{1,4}年|\d{3,4}年|\d{4}[-\d.—~–]*)[\s：]*(?=[\p{L}《“])|(?<=[\p{L}》])\s*\d{4}[\d.]*$/gu;

/** "注射" of "注射（最难，每年必考）", and "停氧顺序：先拔鼻导管" of "停氧顺序：先拔鼻导管 ← 总忘" */
export function withoutRemarks(text: string, own: readonly Stretch[]) {
  // "例 1：丙" begins with none.
  const remarks = own.filter(
    ({ role, from, text }) => role === 'X' && from > 0 && clausesIn(text).some((one) => isRemark(one.text)),
  );
  const parts = [...remarks, { from: text.length }].map(({ from }, at) =>
    text.slice(remarks[at - 1]?.to ?? 0, from).replace(AROUND, ''),
  );
  const left = remarks.length ? parts.filter(Boolean).join(' ').replace(TORN, '') : text;
  return left.replace(/\s*[★☆※]+$/, '');
}
/** A bracket that only a remark closed */
const TORN = /\s*[（(][^（()）]*$/;
/** What stands between words and a remark */
const AROUND = /^[\s，。；、：！!…）)】]+|[\s，；、/（(【←—–-]+$/g;

/** "三公" of "三公：丞相（行政）…" */
function nameIn({ text, below }: Line, learnt = '') {
  const [clause = ''] = withoutAsides(text)
    .replace(WHEN, '')
    .split(/[，。；！？?!]/);
  const { by = 'words', name = '' } = partedIn(clause) ?? {};
  // "英国资产阶级革命" over what is told of it, and whatever stands before a sign, are names as a whole.
  const surely = by === 'words' ? below.length && clause : (below.length || by !== ' ') && name;
  return [surely || learnt, learnt, clause, name].find(couldName) ?? [];
}

/** What a line speaks of. */
function namesIn(line: Line, own: readonly Stretch[]) {
  const [first, ...others] = own.filter(({ role }) => role === 'N');
  // "体温计 5分钟；血压计 袖带距肘窝2~3cm"
  const beside = others.flatMap((one) => (/；\s*$/.test(line.text.slice(0, one.from)) ? one.text : []));
  return [nameIn(line, first?.text), beside.filter(couldName)]
    .flat()
    .map((name) => name.replace(WHEN, '').trim());
}

export type Names = Map<number, string[]>;
/** What each line of notes speaks of, by its place. What their writer adds for themselves goes. */
export function readNotes({ lines, headings }: Pick<Document, 'lines' | 'headings'>): Names {
  const [first, next] = lines;
  const names: Names = new Map();
  for (const [line, own] of stretchesIn(allOf(lines))) {
    const isHeading = headings.has(line);
    const text = withoutRemarks(line.text, own);
    // One line alone above all headings names the notes: "药二 笔记".
    const isTitle = line === first && !isHeading && !!next && headings.has(next);
    const isLeft = line.below.length > 0 || !(isTitle || areRemarks(text));
    names.set(line.at, isHeading ? [withoutAsides(text)] : isLeft ? namesIn(line, own) : []);
    line.text = isLeft ? text : '';
  }
  return names;
}

/** What lines speak of, each thing once. "优点" is told of something else. */
export const namedIn = (lines: Line[], names: Names) => [
  ...new Set(lines.flatMap(({ at }) => names.get(at) ?? []).filter((name) => !isAspect(name))),
];

/** All that lines speak of, with what stands below it: "痛风（秋水仙碱、别嘌醇）" */
export function allThingsIn(lines: Line[], names: Names) {
  const below = lines.map((line) => namedIn(line.below, names));
  // "年份" below each treaty is told of it.
  const times = countsOf(below.flat());
  const all = lines.flatMap((line, at) => {
    const own = namedIn([line], names);
    const told = (below[at] ?? []).filter((name) => times.get(name) === 1);
    return own.length && told.length ? `${own.join('、')}（${told.join('、')}）` : [...own, ...told];
  });
  return [...new Set(all)];
}

/** As many names as there is room for: "正弦、余弦等" */
export function inRoom(names: string[], room: number) {
  const fitting = names.filter((_, at) => names.slice(0, at + 1).join('、').length <= room);
  return fitting.join('、') + (fitting.length && fitting.length < names.length ? '等' : '');
}
