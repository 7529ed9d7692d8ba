import { numberIn } from '../paper/marks';
import { isAspect } from '../study/definitions';
import { allOf, type Line, linesOf } from '../study/lines';
import { wordsOf } from '../study/words';
import { KINDS } from './question';

/** "四种方法", "六大茶类按发酵程度分", "输液反应4个", but not "八大行星 水金地火木土天海", which tells them itself */
export const COUNTS = new RegExp(
  `^(?:[^，：；\\s]*[^第，：；\\s])?([两二三四五六七八九十]|\\d{1,2})${KINDS}(?:[^，：；\\s]{0,4}$|(?<=^.{2,3})[^，：；\\s]*$)`,
);
/** What a line counts and doesn't tell itself stands behind it. */
function underCounts(lines: Line[]) {
  const all = [...lines];
  for (const [place, line] of all.entries()) {
    const [, numeral = ''] = COUNTS.exec(line.text) ?? [];
    const count = numeral ? numberIn(numeral.replace('两', '二')) : 0;
    if (count > 1 && !line.below.length && all.length > place + count)
      line.below = all.splice(place + 1, count);
  }
  return all;
}

/** "症状：…" */
const LABEL = /^([^，。：；=（）]{1,14})(?:（[^（）]*）)?\s*：\s*\S/;
const isPart = (name: string) => isAspect(name) || isAspect(wordsOf(name).at(-1)?.word ?? '');
/**
 * "白粉病：…" leads to "症状：…" and "防治：…", until one of these is told again, of what stands right above that.
 */
function underThings(lines: Line[]) {
  const names = lines.map(({ text }) => LABEL.exec(text)?.[1] ?? '');
  const all: Line[] = [];
  let [thing, told]: [Line | undefined, string[]] = [undefined, []];
  for (const [place, line] of lines.entries()) {
    const [name = '', next = ''] = names.slice(place, place + 2);
    const isTold = place ? told.includes(next) : isPart(next) || names.lastIndexOf(next) > 1;
    if (name && next && isTold && !isPart(name) && !told.includes(name)) {
      thing = { ...line, text: name, below: [] };
      all.push(thing);
      told = [];
    }
    told.push(name);
    (thing?.below ?? all).push(line);
  }
  return all;
}

/** "【戊戌变法】1898年" over "光绪帝支持" */
const HEADED = /^(【[^【】\n]{1,20}】)(?=[^\s【].*\n[^\s【])/gm;
/** The lines of notes, also those that only their reader puts below each other. */
export function ledLines(text: string) {
  const led = (lines: Line[]): Line[] =>
    underThings(underCounts(lines.map((line) => ({ ...line, below: led(line.below) }))));
  const lines = led(linesOf(text.replace(HEADED, '$1\n')));
  for (const line of allOf(lines)) for (const one of line.below) one.above = line;
  return lines;
}
