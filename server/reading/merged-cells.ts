import { MOST_COLUMNS } from './sheets';

const EDGE = '\x0e';
const MARK = new RegExp(`^\\s*${EDGE}(\\d+) (\\d+)${EDGE}`);
/** What is longer is no name for the rows that it stands beside. */
const LONGEST_NAME = 60;

/** Tells in the text of a cell how far to the right and down it reaches. */
export const markOfMerged = ({ colspan = '1', rowspan = '1' }: Record<string, string>) => {
  const [right, down] = [colspan, rowspan].map((count) => Number.parseInt(count, 10) || 1);
  return right === 1 && down === 1 ? '' : `${EDGE}${right} ${down}${EDGE}`;
};

/** Rows in which each cell stands in its column, and one that reaches over several rows in each of them. */
export function withMerged(rows: string[][]) {
  /** What reaches down from above into each column, and how far. */
  const above: { name: string; down: number }[] = [];
  function goOn(row: string[]) {
    for (let from = above[row.length]; from?.down; from = above[row.length]) {
      from.down--;
      row.push(from.name);
    }
  }
  return rows.map((cells) => {
    const row: string[] = [];
    for (const cell of cells) {
      goOn(row);
      const [mark = '', right = 1, down = 1] = MARK.exec(cell) ?? [];
      const text = cell.slice(mark.length).trim();
      // What takes a whole row heads the table, or is all of it.
      const end = cells.length > 1 ? Math.min(row.length + Number(right), MOST_COLUMNS) : 1;
      const name = text.length > LONGEST_NAME ? '' : text;
      for (let column = row.length; column === row.length || row.length < end; ) {
        if (Number(down) > 1) above[row.length] = { name, down: Number(down) - 1 };
        row.push(column === row.length ? text : name);
      }
    }
    goOn(row);
    return row;
  });
}
