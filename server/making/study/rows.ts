import { outsidePrograms } from '@/lib/markdown';
import { ASKS } from './asks';
import { partedIn, saysAlike } from './borders';
import { AMOUNT, AND_REMARKS, ANY, BESIDE, COUNTS, headsColumn, MEANS, NAMES, REMARKS } from './columns';
import { isAspect } from './definitions';
import { isHead, isMarked, levelOf, MARKS } from './marks';
import { cellsIn, tableAt, unlisted, withTables } from './tables';
import { CELL, SAYS_NOTHING, withoutAsides } from './told';
import { wordsOf } from './words';

/** What a row tells of its thing, by what heads the column. */
type Cell = { aspect: string; text: string };
/** What a row is about, with its other cells; a single one that says itself what it tells is plain. */
type Row = { name: string; cells: Cell[]; isPlain: boolean };
/** Its rows go by the title where they say only below it what they are: "事故等级" over "特大" and "重大". */
type Table = { title: string; rows: Row[] };

const NO_VALUE = /^[-—–/]*$/;

/** A number or a year names nothing. */
const NUMBER = /^[\d\s.—–～~-]+[年代]*$/;
/** "1 糖酵解" above "2 柠檬酸循环" */
const COUNTED = /^(\d{1,2})(?:[.．、)）]\s*|\s+)(?=\S)/;
/** Rows without the numbers that only count them. */
const uncounted = (rows: string[][]) =>
  rows.length > 1 && rows.every(([first = ''], at) => Number(COUNTED.exec(first)?.[1]) === at + 1)
    ? rows.map(([first = '', ...others]) => [first.replace(COUNTED, ''), ...others])
    : rows;
/** Of so many rows each has a name of its own. */
const MOST = 0.9;
/** More columns together name nothing. */
const MOST_NAMES = 3;

/** "√" and "否" */
const YES_OR_NO = /^[√✓✔☑×✗✘是否]$/;
/** "≥30", "+" and "B1", and not "30人" */
const isSign = (cell: string) => /^(?:[\d\s.~～–≥≤<>＜＞+＋-]*|[A-Za-z]{1,2}\d{0,2})$/.test(cell);
/** "低", "一级", "√" and "<7" say only of something what they are. */
const saysHow = (cell: string) =>
  isSign(cell) ||
  [SAYS_NOTHING, YES_OR_NO, /^[有无]$/].some((how) => how.test(cell)) ||
  wordsOf(cell).every(({ tag }) => /^[ad]/.test(tag));
/** "CVP低", "维生素A", "pH 7" */
const withHead = (head: string, cell: string) =>
  `${head} ${cell}`.replace(/(?<=\p{Script=Han}) (?=\p{L})|(?<=\p{L}) (?=\p{Script=Han})/u, '');

/** A cell that is empty says the same as the one above. */
function filled(rows: string[][], columns: number[]) {
  const whole = rows.map((row) => [...row]);
  for (const [place, row] of whole.entries())
    for (const column of columns) row[column] ||= whole[place - 1]?.[column] ?? '';
  return whole;
}

/** What each row is about, named by the first columns that tell the rows apart. The others tell something of it. */
function rowsOf([titles = [], ...counted]: string[][]): Table {
  const head = titles.map((title) => title.replace(AND_REMARKS, ''));
  const headOf = (column: number) => head[column] ?? '';
  const rows = uncounted(counted);
  const columns = head.flatMap((name, column) => (COUNTS.test(name) && head.length > 2 ? [] : column));
  const whole = filled(rows, columns);
  const areAll = (column: number, is: (cell: string) => boolean) =>
    whole.every(({ [column]: cell = '' }) => is(cell));
  const areApart = (path: number[]) =>
    new Set(whole.map((row) => path.map((column) => row[column]).join(' '))).size >= MOST * rows.length;
  // "餐前" tells when, of one medicine and the next, and "10分钟" how soon it works.
  const tells = (column: number) =>
    (headsColumn(headOf(column)) && !NAMES.test(headOf(column))) ||
    areAll(column, (cell) => AMOUNT.test(cell) || YES_OR_NO.test(cell));
  const named = columns.filter(
    (column) =>
      ((!column && areApart([column])) || !tells(column)) && !areAll(column, (cell) => NUMBER.test(cell)),
  );
  const path =
    [named, columns]
      .flatMap((some) => some.slice(0, MOST_NAMES).map((_, last) => some.slice(0, last + 1)))
      .find(areApart) ?? columns.slice(0, 1);
  // A word is asked for without the lesson that it stands in.
  const shown = head.some((name) => MEANS.test(name)) ? path.slice(-1) : path;
  const others = columns.filter((column) => !path.includes(column));
  const needHead = shown.filter(
    (column) =>
      ![/^$/, COUNTS, ANY, NAMES].some((any) => any.test(headOf(column))) && areAll(column, saysHow),
  );
  // "电压(V) 220" keeps its unit, and nobody calls "维生素A" an "A".
  const [title] = shown.length > 1 ? [] : needHead.filter((column) => !areAll(column, isSign));
  const headed = title === undefined ? needHead : [];
  const isPlain = others.length === 1 && !others.some((column) => areAll(column, saysHow));
  // "-" says as much as "+".
  const areSigns = (column: number) => whole.some(({ [column]: cell = '' }) => /^[+＋]+$/.test(cell));
  return {
    title: title === undefined ? '' : headOf(title),
    rows: rows.map((row, place) => ({
      name: shown
        .map((column) => [column, whole[place]?.[column] ?? ''] as const)
        .flatMap(([column, cell]) => (headed.includes(column) ? withHead(headOf(column), cell) : cell || []))
        .join(headed.length ? '、' : ' '),
      isPlain,
      cells: others.flatMap((column) => {
        const { [column]: text = '' } = row;
        return NO_VALUE.test(text) && !(text && areSigns(column)) ? [] : { aspect: headOf(column), text };
      }),
    })),
  };
}

const withoutMark = (line: string) => line.trim().replace(MARKS[Math.floor(levelOf(line))] ?? '', '');
/** "李白 诗仙   杜甫 诗圣": where a wide gap parts what says the same in the same way, each stands for itself. */
function partsIn(line: string) {
  const [first = '', ...others] = withoutMark(line).split(/\s{2,}|[\t\u3000]/);
  const { by, name = '' } = partedIn(first) ?? {};
  const isBeside = (other: string) =>
    saysAlike(first, other) &&
    // "乙肝：血液传播   治疗：干扰素" goes on about the first.
    isAspect(partedIn(other)?.name ?? '') === isAspect(name);
  if (isHead(line) || by === 'words' || !others.length || !others.map(withoutMark).every(isBeside))
    return [line];
  // Each is an item where the first is one: without a mark it would head the items that come next.
  const lead = line.slice(0, line.indexOf(first));
  return [first, ...others].map((part) => (isMarked(part) ? part : lead + part));
}
/** A row stays whole, though "| VitC |  | 坏血病 |" has a wide gap, unless all of its table are such parts. */
function apart(lines: string[]) {
  const all: string[] = [];
  for (let place = 0; place < lines.length; ) {
    const { end, table } = tableAt(lines, place);
    const rows = lines.slice(place, end);
    const parts = rows.map((row) => (row.trim() ? partsIn(row) : [row]));
    all.push(...(table && parts.some(({ length }) => length < 2) ? rows : parts.flat()));
    place = end;
  }
  return all;
}

/**
 * "确认收入：" over "借：银行存款", "贷：主营业务收入 100" and "应交税费 13": below a side stand more accounts, set in, with their
 * amounts or their parts, or before the other side.
 */
const ACCOUNT = '[^，。；：:\\n]{2,30}';
const FURTHER = `[借贷]\\s*[：:].*|${ACCOUNT}\\d|${ACCOUNT}——${ACCOUNT}|(?<=\\n[^\\S\\n]{2,})${ACCOUNT}|${ACCOUNT}(?=(?:\\n[^\\S\\n]*${ACCOUNT}){0,4}\\n[^\\S\\n]*贷\\s*[：:])`;
const ENTRY = new RegExp(
  `^(?:(?!\\s*[借贷]\\s*[：:])(.*?[^\\s：:])[：:]?\\s*)?(借\\s*[：:].*(?:\\n[^\\S\\n]*(?:${FURTHER})$)*)`,
  'gm',
);
/** What a line says before it: "留存的不得少于注册资本的25%" is no name of the entry below. */
const SAYS_MORE = /[。；]|[\d%]$/;
/** An entry of a bookkeeper stands as a whole beside what is booked: who learns a part of it learns what is wrong. */
const withEntries = (text: string, written: (booked: string, entry: string) => string) =>
  text.replace(ENTRY, (_, before = '', entry: string) => {
    const whole = written(
      SAYS_MORE.test(before) ? '' : before,
      entry.trim().replace(/\s*\n\s*|\s{2,}|\t/g, (gap) => (gap.includes('\n') ? '　' : ' ')),
    );
    return SAYS_MORE.test(before) ? `${before}\n${whole}` : whole;
  });
/** Below a heading the entry has a line of its own. */
const besideBooked = (booked: string, entry: string) =>
  [booked, entry].filter(Boolean).join(isHead(booked) ? '\n' : '：');

/** "【外科】（必考）", and not "【1】" */
const BRACKETED = /^[^\S\n]*【([^】\d][^】\n]{0,11})】[^\S\n]*(.*)$/gm;
const ONLY_ASIDE = /^(?:[（(][^（）()]*[）)])?$/;
/** "【妇产】这块最差" heads a part where most that is marked so does: what stands behind the name has a line of its own. */
function headedAlike(text: string) {
  const behind = Array.from(text.matchAll(BRACKETED), ([, , rest = '']) => rest);
  if (2 * behind.filter((rest) => ONLY_ASIDE.test(rest)).length <= behind.length) return text;
  return text.replace(BRACKETED, (_, name: string, rest: string) =>
    ONLY_ASIDE.test(rest) ? `【${name}${rest}】` : `【${name}】\n${rest}`,
  );
}

/** "5. 血管活性药物：先补足血容量" says something itself: it is no name of the table that comes next. */
const isPoint = (line: string) =>
  isMarked(line) && !isHead(line) && /(?:[：:=＝→].*[^\s：:]|[。；])\s*$/.test(withoutAsides(line));

/** Writes each row of the tables in a text as lines of their own. */
const withRows = (text: string, write: (row: Row) => string[], booked = besideBooked) =>
  outsidePrograms(text, (part) => {
    const lines = withEntries(apart(withTables(headedAlike(part)).split('\n')).join('\n'), booked).split(
      '\n',
    );
    const said: string[][] = [];
    let before = '';
    for (let place = 0; place < lines.length; ) {
      const { end, table } = tableAt(lines, place);
      if (table) {
        const { title, rows } = rowsOf(table);
        const isNamed = !title || before.replace(/[：:]$/, '').endsWith(title);
        said.push(isPoint(before) ? [''] : [], isNamed ? [] : [`${title}：`], rows.flatMap(write), ['']);
      } else said.push(lines.slice(place, end));
      before = lines.slice(place, end).findLast((line) => line.trim()) ?? before;
      place = end;
    }
    return said.flat().join('\n');
  });

const PROGRAM = /^[^\S\n]*```.*\n([\s\S]*?)```/gm;
/** "ls -l   # 列出文件" */
const EXPLAINED = /^\s*(\S.*?)\s+(?:#|\/\/|--)\s*(?=.*\p{Script=Han})(.+)$/gmu;
/** A program whose lines are explained one by one is a list of commands. */
const withCommands = (text: string) =>
  text.replace(PROGRAM, (program: string, lines: string) => {
    const commands = Array.from(lines.matchAll(EXPLAINED), ([, command, told]) => command + CELL + told);
    return 2 * commands.length > lines.trim().split(/\n\s*/).length ? commands.join('\n') : program;
  });

/** A text whose tables are lines, one for each thing that a row tells: "铁的熔点", "1535 ℃". */
export const rowsSaid = (text: string) =>
  withRows(
    withCommands(unlisted(text.replaceAll(CELL, ''))),
    ({ name, cells, isPlain }) => {
      const those = (head: RegExp) => cells.flatMap(({ aspect, text }) => (head.test(aspect) ? text : []));
      const [means, remarks] = [those(MEANS), those(REMARKS)];
      const told = cells.filter(({ aspect }) =>
        means.length ? !(MEANS.test(aspect) || REMARKS.test(aspect)) : !BESIDE.test(aspect),
      );
      const beside = means.length ? [] : those(BESIDE);
      return [
        ...(means.length ? [[name, means.join(' '), ...remarks]] : []),
        // "维生素A哪里多"
        ...told.map(({ aspect, text }, at) => [
          aspect && !isPlain
            ? `${name}${ASKS.test(aspect) ? '' : YES_OR_NO.test(text) ? '：' : '的'}${aspect}`
            : name,
          text,
          ...(at ? [] : beside),
        ]),
        ...(told.length ? [] : beside.map((text) => [name, text])),
      ].map((pair) => pair.join(CELL));
    },
    (booked, entry) => booked && booked.replace(/^[#\s]+|^\d{1,2}[.．、]\s*/g, '') + CELL + entry,
  );

/** "期限：", and nothing before what only stands beside that. */
const labelled = (aspect: string, sign: string) => (aspect && !BESIDE.test(aspect) ? aspect + sign : '');

/** A text whose tables are lists, with what a row is about over its other cells. No phone has room for more. */
export const rowsListed = (text: string) =>
  withRows(text, ({ name, cells, isPlain }) =>
    cells.length && (isPlain || cells.every(({ aspect }) => !aspect))
      ? [`- **${name}**：${cells.map(({ text }) => text).join('；')}`]
      : [`- **${name}**`, ...cells.map(({ aspect, text }) => `  - ${labelled(aspect, '：')}${text}`)],
  ).replace(/^\S+(?:\t|[ \u3000]{2,})[^\s（(]\S*$/gm, (line) =>
    isMarked(line) ? line : cellsIn(line).join('：'),
  );

/** A text whose tables are lines, one for all that a row tells. */
export const rowsWhole = (text: string) =>
  withRows(text, ({ name, cells }) => [
    `${name}：${cells.map(({ aspect, text }) => labelled(aspect, ' ') + text).join('；')}`,
  ]);
