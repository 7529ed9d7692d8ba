import { isFence, linesIn } from '@/lib/markdown';
import { isAside } from '../study/asides';
import { kindOf } from '../study/books';
import { isContents } from '../study/exercises';
import { stretchesIn } from '../study/learnt/stretches';
import type { Line } from '../study/lines';
import { documentOf, titleOf, withoutPageHeads } from '../study/parts';
import { rowsListed } from '../study/rows';
import { lengthOf } from '../study/sentences';
import { remarksIn } from '../study/study';
import { withoutRemarks } from '../things';
import { endOf, type Section } from './section';
import { withTopics } from './topics';

const wordsOf = (line = '') =>
  line
    .replace(/^\s*(?:#+\s|[-=—]{2,})|(?:\s#+|[-=—]{2,})$|\*\*|`/g, '')
    .trim()
    .replace(/^【([^【】]+)】$/, '$1');

type CourseText = ReturnType<typeof courseText>;

/** All lines of a document, and what it says under each of its headings, as a tree. */
export function courseText(written: string[]) {
  // A line that is longer than a lesson goes on in the next.
  const pages = withTopics(withoutPageHeads(written)).map((page) => rowsListed(linesIn(page).join('\n')));
  const { text, title, headings, pageOf, lines: said } = documentOf(pages);
  const { isLearnt: areNotes } = kindOf(text);
  const remarks = new Set(
    [...(areNotes ? remarksIn(said) : [])].flatMap((line) => (isAside(line.text) ? line.at : [])),
  );
  const lines = text.split('\n').map((line, at) => (remarks.has(at) ? '' : line));
  const levels = new Map<Line | undefined, number>([[undefined, 0]]);
  const levelOver = ({ above }: Line): number => levels.get(above) ?? (above ? levelOver(above) : 0);
  // Short lines below a short line are too little to divide a text by.
  const all = [...(title ? [title] : []), ...headings]
    .filter(({ hasMark, above }) => hasMark || !above || above === title)
    .sort((one, other) => one.at - other.at);

  const read = new Map(areNotes ? stretchesIn(all) : []);
  /** "儿科" of "儿科（必考）" */
  const nameOf = (line: Line) => {
    const text = withoutRemarks(line.text, read.get(line) ?? []);
    return text === line.text ? wordsOf(lines[line.at]) : titleOf({ ...line, text });
  };

  const tree: Section[] = [];
  const sections = new Map<number, Section>();
  const path: Section[] = [];
  for (const [place, line] of [undefined, ...all].entries()) {
    const [from, to] = [line?.at ?? 0, all[place]?.at ?? lines.length];
    if (!line && !to) continue;
    const level = line ? levelOver(line) + 1 : 1;
    if (line) levels.set(line, level);
    const name = line ? nameOf(line) : '';
    const said = lines.slice(from + Number(!!line), to);
    const section: Section = {
      title: name,
      level,
      from,
      to,
      size: lengthOf(said.join('\n').trim()),
      whole: 0,
      below: [],
    };
    while ((path.at(-1)?.level ?? 0) >= level) path.pop();
    (path.at(-1)?.below ?? tree).push(section);
    path.push(section);
    if (line) sections.set(from, section);
    for (const one of path) one.whole += section.size;
  }
  let open = '';
  /** Of each line the program that it goes on with. */
  const programs = lines.map((line) => {
    const program = open;
    if (isFence(line)) open = open ? '' : line;
    return program;
  });
  const told = new Set([...sections.values()].flatMap(({ title, size }) => (size ? title : [])));
  return { lines, programs, pageOf, sections, told, tree, areNotes };
}

const MARKED = /^(#{1,6})\s+(.*)$/;
/** How far in a line stands means something in a list alone: "   A级→…" below "3、控制网分五级" is one of a list, and so is " 间期：…" below "有丝分裂". */
const [COUNTED, NAMED, BELOW] = [
  /^\d{1,3}[、.．]/,
  /^[^\s，。；：]{1,20}\n\s+.*[^。\s]$/,
  /^\s+(?![-*\s]|\d{1,3}[、.．])/,
];

/** Some lines as the app shows them, without the headings that say the same as the titles over them. */
export function shownText(
  { lines, programs, sections, told }: CourseText,
  from: number,
  to: number,
  titles: string[],
) {
  const shown = programs[from] ? [programs[from]] : [];
  /** The deepest heading until here, and the highest that is shown. */
  let [deepest, top] = [0, Number.POSITIVE_INFINITY];
  let isList = false;
  for (let at = from; at < to; at++) {
    const line = lines[at] ?? '';
    const section = programs[at] ? undefined : sections.get(at);
    if (!section) {
      const isProgram = programs[at] || isFence(line);
      if (/^\S/.test(line)) isList = COUNTED.test(line) || NAMED.test(`${line}\n${lines[at + 1]}`);
      const own = isList ? line.replace(BELOW, '- ') : line;
      shown.push(isProgram ? line : own.replace(MARKED, '\n**$2**\n').replace(BELOW, ''));
      if (line.trim()) deepest = Number.POSITIVE_INFINITY;
      continue;
    }
    const { title, level, size, whole } = section;
    // It heads a list of contents, or is of it.
    if (!whole && (isContents(title) || told.has(title))) continue;
    const isTold = level > deepest && titles.includes(title);
    deepest = Math.max(deepest, level);
    if (isTold) continue;
    // It stands over a picture, or what it stands over goes on in other lessons.
    const isOver = !size && (!whole || endOf(section) > to);
    if (!isOver) top = Math.min(top, level);
    shown.push('', isOver ? `**${title}**` : `${level > top ? '###' : '##'} ${title}`, '');
  }
  if (programs[to]) shown.push('```');
  return shown
    .join('\n')
    .replace(/\n{3,}/g, '\n\n')
    .trim();
}
