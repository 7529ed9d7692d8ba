/** Of the level, from 1. */
export const headingMark = (level: number) => `${'#'.repeat(Math.min(level, 6))} `;

/** Headings of what a list of terms says about them: such a list has a heading, and no first term. */
const TELLING =
  /^(?:答案|解释|释义|含义|意思|定义|说明|内容|中文|翻译|译文|meaning|definition|answer|translation)$/i;
const CHINESE = /\p{Script=Han}/u;

/**
 * A table as sentences: "管制的期限是三个月以上二年以下。" From three columns on, the first row names what
 * the others say, unless it looks like one of them; where it surely is a heading, also from two.
 */
export function textOfTable(table: string[][], isHeaded = false): string {
  const filled = table.filter((row) => row.some((cell) => cell.trim()));
  // Many a page has its text in one large cell.
  if (filled.every((row) => row.length === 1))
    return filled
      .flat()
      .join('\n')
      .replace(/\s*\v\s*/g, '\n');
  const rows = turned(withoutNumbers(filled.map((row) => row.map(onOneLine))));
  const widths = rows.map((row) => row.filter(Boolean).length);
  const width = widths.reduce((most, one) => Math.max(most, one), 0);
  const top = widths.findIndex((one) => one > 1);
  const [heading = [], ...others] = rows.slice(top);
  const isList = width === 2 && TELLING.test(heading[1] ?? '');
  if (!isHeaded && !(width > 2 ? names(heading, others) : isList)) return rows.map(asItStands).join('\n');
  const told = others.map((row) => (isList ? asItStands(row) : sentencesOf(row, heading, others)));
  return [...rows.slice(0, top).map(asItStands), ...told].join('\n');
}

const onOneLine = (cell: string) =>
  cell
    .replace(/(^|[\n\v])(?:#+|-) /g, '$1')
    .replace(/\s+/g, ' ')
    .trim();
const asItStands = (row: string[]) => row.filter(Boolean).join('\t');

/** What a comparison tells of things that stand side by side: "颜色", "气味". */
const ASPECT =
  /(?:颜色|状态|气味|性质|特[性点征]|定义|概念|含义|[起成原]因|条件|作用|功能|意义|影响|结果|时间|地点|场所|范围|对象|目的|方法|形式|期限|机关|主体|分布|表现|后果|标准|效力|内容|产物|过程|实质|联系|[优缺]点|人物|代表)$/;
const COMPARES = /^(?:比较|对比)/;
const lastLetter = (cell: string) => cell.replace(/[（(].*/, '').at(-1);

/** Rows become columns where the things compared head the columns: "高倍镜" and "低倍镜", with what each row tells of them. */
function turned(rows: string[][]) {
  const [[corner = '', ...things] = [], ...others] = rows;
  const areAlike = !corner && things.length > 1 && new Set(things.map(lastLetter)).size === 1;
  const aspects = others.filter(([cell = '']) => ASPECT.test(cell)).length;
  const isTold =
    corner.length < 3 &&
    aspects > (corner ? others.length / 2 : 0) &&
    !things.some((thing) => ASPECT.test(thing));
  const isTurned = COMPARES.test(corner) || areAlike || isTold;
  return isTurned
    ? [corner, ...things].map((_, column) =>
        rows.map((row, place) => (place || column ? (row[column] ?? '') : '名称')),
      )
    : rows;
}

/** The first column may only count the rows. */
function withoutNumbers(rows: string[][]) {
  const first = rows.slice(1).map(([cell]) => cell);
  const isCounted = first.length > 1 && first.every((cell, place) => cell === String(place + 1));
  return isCounted && rows.some((row) => row.length > 2) ? rows.map((row) => row.slice(1)) : rows;
}

/** Headings are words, and stand once in their column. */
const names = (heading: string[], rows: string[][]) =>
  heading.filter(Boolean).length > 2 &&
  heading.every(
    (name, column) => !/^[\d.,%:/ -]+$/.test(name) && !rows.some((row) => name && row[column] === name),
  );

/** "主要是根尖" */
const IS = /^(?:主要|一般|通常|大多|多数)?[是为]/;

/** A cell that no other row has makes a sentence of its own; of what several share, a row tells all together. */
function sentencesOf([subject = '', ...values]: string[], [, ...headings]: string[], rows: string[][]) {
  const isChinese = CHINESE.test(headings.join(''));
  const [colon, is, comma, stop] = isChinese ? ['：', '为', '，', '。'] : [': ', ' ', ', ', '.'];
  const told = values.flatMap((value, column) => {
    // A sentence within a cell would stand apart from its subject.
    const words = value.replace(/[。.；;]$/, '').replace(/[。；;]\s*/g, comma);
    const name = headings[column];
    const isOwn = isChinese && name && rows.filter((row) => row[column + 1] === value).length === 1;
    return words ? { name, words, isOwn } : [];
  });
  if (!subject || !told.length) return asItStands([subject, ...values]);
  const written = (cells: typeof told) =>
    cells.map(({ name, words }) => (name ? name + is + words : words)).join(comma);
  const apart = told.filter(({ isOwn }) => isOwn);
  const others = told.filter((cell) => !apart.includes(cell));
  return [
    ...apart.map(({ name, words }) => `${subject}的${name}${IS.test(words) ? '' : '是'}${words}${stop}`),
    ...(others.length ? [subject + colon + written(others) + stop] : []),
  ].join('');
}
