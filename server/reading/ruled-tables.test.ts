import { mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import PDFDocument from 'pdfkit';
import { expect, test } from 'vitest';
import { drawFile, readPicture } from './files';
import { readPdf } from './pdf';

const FONT = 'node_modules/@expo-google-fonts/noto-sans-sc/400Regular/NotoSansSC_400Regular.ttf';
/** Columns as narrow as their words. */
const LEFTS = [50, 74, 140, 206];

/** Pages of rows, each with its cells between "|" and the lines of a cell between "/". */
async function ruled(pages: string[][]) {
  const paper = new PDFDocument({ font: FONT, autoFirstPage: false });
  for (const rows of pages) {
    paper.addPage().fontSize(10);
    let top = 80;
    for (const row of rows) {
      const cells = row.split('|').map((cell) => cell.split('/'));
      const height = 15 * Math.max(...cells.map(({ length }) => length));
      for (const [column, lines] of cells.entries()) {
        const [left = 0, right = 0] = LEFTS.slice(column);
        paper.rect(left, top, right - left, height).stroke();
        for (const [order, line] of lines.entries())
          paper.text(line, left + 2, top + 15 * order, { lineBreak: false });
      }
      top += height;
    }
  }
  paper.end();
  return Buffer.concat(await paper.toArray());
}

test('what is ruled in rows and columns is a table, also where its cells nearly touch and a page ends within one', async () => {
  const folder = mkdtempSync(join(tmpdir(), 'quorvel-'));
  const file = join(folder, 'a.pdf');
  const first = [
    '|形成性评价|总结性评价',
    '目的|改进教学|评定成绩',
    '方式|课堂提问、小/测验|期末考试',
    '作用|反馈与调节学',
  ];
  writeFileSync(file, await ruled([first, ['|生的学习|', '时间|教学过程中|教学结束后']]));
  const heading = '|  | 形成性评价 | 总结性评价 |\n| --- | --- | --- |';
  expect(await readPdf(file)).toEqual([
    `${heading}\n| 目的 | 改进教学 | 评定成绩 |\n| 方式 | 课堂提问、小测验 | 期末考试 |\n| 作用 | 反馈与调节学生的学习 |  |`,
    `${heading}\n| 时间 | 教学过程中 | 教学结束后 |`,
  ]);
  // So it is in a picture of the page.
  const picture = join(folder, 'a.jpg');
  await drawFile(file, 1, 1800, picture);
  expect((await readPicture(picture)).text).toContain('| 方式 | 课堂提问、小测验 | 期末考试 |');
  rmSync(folder, { recursive: true });
}, 60_000);
