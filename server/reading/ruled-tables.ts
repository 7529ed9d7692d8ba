import { grouped } from '@/lib/grouped';
import { type Frame, NEAR } from './frames';
import type { Line } from './line';
import { markOfMerged, withMerged } from './merged-cells';
import { joined, textOfCell } from './paragraph';
import { textOfTable } from './table';

type Cell = Frame & { lines: Line[] };
/** `lefts`: where its columns begin; `open`: which of them end within a sentence; `heading`: of a table that goes on. */
type Table = {
  lines: Line[];
  lefts: number[];
  rows: string[][];
  open: boolean[];
  isHeaded: boolean;
  heading?: string[];
};

/** Nobody learns a table of more cells. */
const MOST = 2000;
const ENDED = /[。！？；.!?;]$/;

/** Pages on which each table with ruled columns is one line, told as those of other files are. */
export function withRuledTables(pages: Line[][]) {
  const ruled = pages.map(tablesOf);
  for (const [number, page] of pages.entries()) {
    const [last, next] = [ruled[number]?.at(-1), ruled[number + 1]?.[0]];
    // A running head or a number may stand between.
    const isLast = last && page.length - page.indexOf(last.lines.at(-1) as Line) < 3;
    if (isLast && next && (pages[number + 1]?.indexOf(next.lines[0] as Line) ?? 0) < 2) goOn(last, next);
  }
  return pages.map((page, number) => {
    // Two texts side by side are no table.
    const sure = (ruled[number] ?? []).filter(({ rows, heading }) => rows.length > 1 || heading);
    const tables = new Map(sure.flatMap((table) => table.lines.map((line) => [line, table])));
    return page.flatMap((line) => {
      const table = tables.get(line);
      return table ? (line === table.lines[0] ? lineOf(table) : []) : line;
    });
  });
}

/** A table that goes on with the next page lacks its heading there, or repeats it, and a row may be broken. */
function goOn(table: Table, next: Table) {
  const { lefts, rows, open } = table;
  if (
    lefts.length !== next.lefts.length ||
    lefts.some((left, at) => Math.abs(left - (next.lefts[at] ?? 0)) > NEAR)
  )
    return;
  next.heading = table.heading ?? rows[0];
  next.isHeaded = table.isHeaded;
  if (next.rows[0]?.join() === next.heading?.join()) next.rows.shift();
  const [last, first] = [rows.at(-1), next.rows[0]];
  if (!last || !first?.every((cell, column) => !cell || open[column])) return;
  rows[rows.length - 1] = last.map((cell, column) => joined([cell, first[column] ?? '']));
  next.rows.shift();
}

function lineOf({ lines, rows, heading, isHeaded }: Table): Line | [] {
  const [first] = lines;
  if (!first || !rows.length) return [];
  const whole = heading && textOfTable([heading, ...rows], isHeaded);
  return {
    // Where no heading tells the columns, rows stand as they are, with tabs.
    text: whole && !/^[^\n]*\t/.test(whole) ? whole : textOfTable(rows, isHeaded && !heading),
    left: Math.min(...lines.map(({ left }) => left)),
    right: Math.max(...lines.map(({ right }) => right)),
    y: first.y,
    size: first.size,
    isBold: false,
    isTable: true,
  };
}

const touch = (one: Frame, other: Frame) =>
  one.left < other.right + NEAR &&
  other.left < one.right + NEAR &&
  one.bottom < other.top + NEAR &&
  other.bottom < one.top + NEAR;

/** The cells of a page, those that are ruled beside each other together. */
function tablesOf(page: Line[]) {
  const cells = [...grouped(page, ({ frame }) => frame)].flatMap(([frame, lines]) =>
    frame ? { ...frame, lines } : [],
  );
  let tables: Cell[][] = [];
  for (const cell of cells.length > MOST ? [] : cells) {
    const beside = tables.filter((table) => table.some((other) => touch(cell, other)));
    tables = [...tables.filter((table) => !beside.includes(table)), [...beside.flat(), cell]];
  }
  return tables.flatMap((table) => inRows(table) ?? []);
}

/** Edges from the least on. Rules are thick, and leave room between them. */
const placesOf = (edges: number[]) =>
  edges
    .sort((one, other) => one - other)
    .filter((edge, order, all) => edge > (all[order - 1] ?? Number.NEGATIVE_INFINITY) + NEAR);
const countIn = (places: number[], from: number, to: number) =>
  places.filter((place) => place > from - NEAR && place < to - NEAR).length;

function inRows(cells: Cell[]): Table | undefined {
  const lefts = placesOf(cells.map(({ left }) => left));
  const depths = placesOf(cells.map(({ top }) => -top));
  if (lefts.length < 2) return;
  const open = lefts.map(() => false);
  const rows = depths.map((depth, row) =>
    lefts.flatMap((left, column) => {
      const cell = cells.find(
        (one) => countIn([left], one.left, one.right) && countIn([depth], -one.top, -one.bottom),
      );
      if (!cell) return '';
      // One that reaches over several places stands in the first.
      if (cell.left < left - NEAR || -cell.top < depth - NEAR) return [];
      const [colspan, rowspan] = [
        countIn(lefts, cell.left, cell.right),
        countIn(depths, -cell.top, -cell.bottom),
      ];
      const edge = cell.right + cell.left - Math.min(...cell.lines.map((line) => line.left));
      const last = cell.lines.at(-1) as Line;
      open[column] = row === depths.length - 1 && !ENDED.test(last.text) && last.right + 2 * last.size > edge;
      return markOfMerged({ colspan: `${colspan}`, rowspan: `${rowspan}` }) + textOfCell(cell.lines, edge);
    }),
  );
  const isBold = (depth = 0) =>
    cells.every(({ top, lines }) => Math.abs(top + depth) > NEAR || lines.every((line) => line.isBold));
  return {
    lines: cells.flatMap(({ lines }) => lines),
    lefts,
    rows: withMerged(rows),
    open,
    isHeaded: isBold(depths[0]) && !isBold(depths[1]),
  };
}
