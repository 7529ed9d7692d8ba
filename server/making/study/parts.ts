import { isFence } from '@/lib/markdown';
import type { Section } from './section';
import { ITEM } from './sentences';

/** Whoever takes notes of a whole day heads them so. */
const SCHOOL =
  /^(?:语文|文言文|数学|高数|线代|英语|物理|化学|生物|政治|思政|马原|历史|地理|法律|法考|计算机)(?:笔记|课)?$/;
export const isOfSchool = (title: string) => SCHOOL.test(title);

const LONGEST = 16;
const LEADS = /下列|以下|之一|情形|有.{1,2}[种个类点]|(?:包括|有|分为|是|(?<!行)为|如下)$/;
/** The words of a line that may head others. */
function captionIn(line: string, longest = LONGEST) {
  const words = line.replace(ITEM, '').replace(/\*\*|[：:]$/g, '');
  return words.length <= longest && !/[。；：:，、,.?？!！=→\t|]/.test(words) && !LEADS.test(words)
    ? words
    : '';
}

const NUMBERED = /^\d+[、.．)）]/;

/** "英语：take part in 参加" among the notes of another subject */
const OF_OTHERS = /^(语文|数学|英语)[：:](?=.)/gm;

/** An item of a list with those that stand deeper below it. */
type Item = { depth: number; text: string; below: Item[] };

/** Notes have parts without a heading: below an item that others stand under, or a short line right above its own. */
export function withParts(section: Section): Section[] {
  const parts = [{ ...section, text: '' }];
  const open = (title: string, level: number) => {
    const part = { ...section, title, isOpening: false, isNoted: true, level, text: '' };
    parts.push(part);
    return part;
  };
  /** What belongs to the list itself comes before the parts that it holds. */
  function tell(items: Item[], part: Section) {
    const plain = items.filter(({ below }) => !below.length);
    part.text += plain.map(({ text }) => `${text}\n`).join('');
    const others = items
      .filter(({ below }) => below.length)
      .map((item) => ({ ...item, title: captionIn(item.text, 2 * LONGEST) }));
    for (const { text, below } of others.filter(({ title }) => !title))
      part.text += `\n${text.replace(ITEM, '')}\n${below.flatMap(allIn).join('\n')}\n\n`;
    for (const { title, below } of others) if (title) tell(below, open(title, part.level + 1));
  }

  let part = parts[0] as Section;
  let list: string[] = [];
  const lines = section.text.replace(OF_OTHERS, '$1\n').split('\n');
  let isCode = false;
  for (const [place, line] of lines.entries()) {
    const isEdge = isFence(line);
    if (isEdge || isCode) {
      part.text += `${line}\n`;
      if (isEdge) isCode = !isCode;
      continue;
    }
    const next = lines[place + 1]?.trim() ?? '';
    // "1、要约" above lines of another kind
    const isNumbered =
      NUMBERED.test(line) &&
      !NUMBERED.test(lines[place - 1] ?? '') &&
      !!next &&
      !NUMBERED.test(next) &&
      !/^\s/.test(lines[place + 1] ?? '');
    if (ITEM.test(line.trim()) && !(isNumbered && captionIn(line))) {
      list.push(line);
      if (ITEM.test(next)) continue;
      tell(nested(list), part);
      list = [];
      continue;
    }
    const before = lines[place - 1]?.trim() ?? '';
    const isApart = !before || SCHOOL.test(line) || (ITEM.test(before) && ITEM.test(next));
    const isAbove =
      /^\p{Script=Han}{2,6}$/u.test(line) ||
      ITEM.test(next) ||
      /[，。：；]/.test(next) ||
      next.length > 2 * LONGEST;
    const title = isNumbered || (isApart && isAbove) ? captionIn(line) : '';
    if (title) part = open(title, section.level + 1);
    // An empty line ends a part, unless it is all that the day brought in a subject.
    else if (!line.trim() && !SCHOOL.test(part.title)) part = parts[0] as Section;
    if (!title) part.text += `${line}\n`;
  }
  return parts.map((one) => ({ ...one, text: one.text.trim() }));
}

const allIn = ({ text, below }: Item): string[] => [text, ...below.flatMap(allIn)];

function nested(list: string[]): Item[] {
  const top: Item[] = [];
  const above: Item[] = [];
  for (const line of list) {
    const item = { depth: line.length - line.trimStart().length, text: line.trim(), below: [] };
    while ((above.at(-1)?.depth ?? -1) >= item.depth) above.pop();
    (above.at(-1)?.below ?? top).push(item);
    above.push(item);
  }
  return top;
}
