import { numberAs } from '../../reading/number-as';
import { ASPECT, endsInAspect } from './definitions';
import type { Stretch } from './learnt/stretches';
import { type Line, OF_NOTES } from './lines';
import { withoutAsides } from './told';

/** One of a list, which is only named there, or of which more `isSaid`. Where no sign shows it, neither is sure: "责权对等". */
type Point = { line: Line; name: string; whole: string; isOnly: boolean; isSaid: boolean };
export type Read = Map<Line, readonly Stretch[]>;

const readIn = (line: Line, read: Read) => (read.get(line) ?? []).filter(({ role }) => role !== 'X');

/** "授权：充分则幅度大", "薄荷 → 后下" */
const SIGN = /^\s*(?:[：:=＝→]|——|[-–—]\s|\s{2})/;
function pointIn(line: Line, read: Read): Point | undefined {
  const { text, below, row: [cell = ''] = [] } = line;
  if (cell) return { line, name: cell, whole: cell, isOnly: false, isSaid: true };
  const [first, ...others] = readIn(line, read);
  if (!first) return;
  const [name = first.text] = /^[^，。；：]{1,14}(?=：.)/.exec(text) ?? [];
  const isSaid = name !== first.text || below.length > 0 || SIGN.test(text.slice(first.to));
  const whole = isSaid ? name : text.slice(first.from, others.at(-1)?.to ?? first.to);
  return { line, name, whole, isOnly: !others.length && !isSaid, isSaid };
}

/** "影响问题解决的因素", "三要素" and "步骤" are answered by several things. */
const ASKS_FOR_SEVERAL = /的.|[二三四五六七八九十\d][大个种类项要]/;
/** What is only named says nothing but that it belongs to its list, and so does each of the others, whatever more is said of it. */
function areNamed(head: Line, points: Point[]) {
  const only = points.filter(({ isOnly }) => isOnly);
  const said = points.filter(({ isSaid }) => isSaid);
  const isAsking = ASKS_FOR_SEVERAL.test(head.text) || endsInAspect(head.text);
  return (
    (points[0]?.line.isItem || only.length === points.length) &&
    2 * only.length > points.length - said.length &&
    (isAsking || (only.length > said.length && !said.some(({ name }) => ASPECT.test(name)))) &&
    !said.some(({ name }) => head.text.includes(name))
  );
}

/** "八大菜系" tells how many these are. */
const HOW_MANY = /(?<!第)(\d+|[三四五六七八九十]+)(?=\p{Script=Han})/u;
/** "记忆的种类" says only that they are kinds. */
const OF_KINDS = /[种分]类$|类型$|组成$|包括/;
/** Things of which more is said answer a line that counts as many, or asks for their kind: neither "年限" nor "作用". */
function areAll({ text, isTitle }: Line, names: string[], areItems: boolean) {
  if (isTitle || names.length < 3 || !names.every((name) => /^\p{Script=Han}{2}/u.test(name))) return false;
  const [, count] = HOW_MANY.exec(text) ?? [];
  if (count) return [String(names.length), numberAs(names.length, 'chinese')].includes(count);
  const areAlike = new Set(names.map((name) => name.at(-1))).size === 1;
  const asksForKinds = OF_KINDS.test(text);
  return asksForKinds ? areItems || areAlike : areAlike && withoutAsides(text).at(-1) === names[0]?.at(-1);
}

/** What answers a line as a whole, since it stands below that as a list. */
export function listBelow(head: Line, below: Line[], read: Read) {
  const items = below.filter(({ isItem }) => isItem);
  const written = (items.length ? items : below).filter(({ isHeading }) => !isHeading);
  const points = written.flatMap((line) => pointIn(line, read) ?? []);
  const names = [...new Set(points.map(({ name }) => name))];
  const [named, more] = readIn(head, read);
  if (!named || points.length < 2 || points.length < written.length) return;
  // "气质类型：胆汁质、多血质" names them itself.
  if (names.filter((name) => head.text.includes(name)).length > 1) return;
  if (!more && areNamed(head, points)) {
    if (head.isTitle && OF_NOTES.test(head.text)) return;
    return { front: named.text, back: points.map(({ whole }) => whole).join('\n'), line: head, points };
  }
  if (areAll(head, names, items.length > 0))
    return { front: head.text.replace(/[：:]$/, ''), back: names.join('\n'), line: head, points: [] };
}
