import { grouped } from '@/lib/grouped';
import { type Frame, NEAR } from './frames';
import type { Line } from './line';
import { markOfMerged, withMerged } from './merged-cells';
import { joined, textOfCell } from './paragraph';
import { textOfTable } from './table';

type Cell = Frame & { lines: Line[] };
/** `edges`: those of its columns; `open`: which of them end within a sentence; `heading`: of a table that goes on. */
type Table = {
  lines: Line[];
  edges: number[];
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
  const { edges, rows, open } = table;
  if (
    edges.length !== next.edges.length ||
    edges.some((edge, at) => Math.abs(edge - (next.edges[at] ?? 0)) > NEAR)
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

const holds = (one: Frame, { left, right, top, bottom }: Frame) =>
  one.left < left + NEAR && one.right > right - NEAR && one.top > top - NEAR && one.bottom < bottom + NEAR;

/** The cells of a page, those that are ruled beside each other together. */
function tablesOf(page: Line[]) {
  const cells = [...grouped(page, ({ frame }) => frame)].flatMap(([frame, lines]) =>
    frame ? { ...frame, lines } : [],
  );
  if (cells.length > MOST) return [];
  let tables: Cell[][] = [];
  for (const cell of cells) {
    // The edge of a page may be ruled, or seen in a photo.
    if (cells.some((other) => other !== cell && holds(cell, other))) continue;
    const beside = tables.filter((table) => table.some((other) => touch(cell, other)));
    tables = [...tables.filter((table) => !beside.includes(table)), [...beside.flat(), cell]];
  }
  return tables.flatMap((table) => inRows(table) ?? []);
}

/** The place of each edge among those of a table. In a photo, one line comes to lie a little elsewhere in each cell. */
function placesOf(edges: number[]) {
  const places = new Map<number, number>();
  const first: number[] = [];
  let last = Number.NEGATIVE_INFINITY;
  for (const edge of edges.sort((one, other) => one - other)) {
    if (edge > last + NEAR) first.push(edge);
    places.set(edge, first.length - 1);
    last = edge;
  }
  return { of: (edge: number) => places.get(edge) ?? 0, count: first.length - 1, edges: first };
}

function inRows(cells: Cell[]): Table | undefined {
  const columns = placesOf(cells.flatMap(({ left, right }) => [left, right]));
  const depths = placesOf(cells.flatMap(({ top, bottom }) => [-top, -bottom]));
  if (columns.count < 2) return;
  const grid = Array.from({ length: depths.count }, () =>
    Array<Cell | undefined>(columns.count).fill(undefined),
  );
  for (const cell of cells)
    for (let row = depths.of(-cell.top); row < depths.of(-cell.bottom); row++)
      for (let column = columns.of(cell.left); column < columns.of(cell.right); column++) {
        const line = grid[row] ?? [];
        if (line[column]) return;
        line[column] = cell;
      }
  const edgeOf = ({ left, right, lines }: Cell) => right + left - Math.min(...lines.map((line) => line.left));
  const rows = grid.map((row, depth) =>
    row.flatMap((cell, column) => {
      if (!cell) return '';
      const { left, right, top, bottom, lines } = cell;
      // One that reaches over several places stands in the first.
      if (columns.of(left) < column || depths.of(-top) < depth) return [];
      const [colspan, rowspan] = [columns.of(right) - column, depths.of(-bottom) - depth];
      return markOfMerged({ colspan: `${colspan}`, rowspan: `${rowspan}` }) + textOfCell(lines, edgeOf(cell));
    }),
  );
  const isBold = (row?: (Cell | undefined)[]) =>
    row?.every((cell) => !cell || cell.lines.every((line) => line.isBold));
  return {
    lines: cells.flatMap(({ lines }) => lines),
    edges: columns.edges,
    rows: withMerged(rows),
    open: (grid.at(-1) ?? []).map((cell) => {
      const last = cell?.lines.at(-1);
      return !!cell && !!last && !ENDED.test(last.text) && last.right + 2 * last.size > edgeOf(cell);
    }),
    isHeaded: !!isBold(grid[0]) && !isBold(grid[1]),
  };
}
