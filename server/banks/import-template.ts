import excel from 'exceljs';
import type { SentFile } from '../route';
import { OPTION_COLUMNS } from './import';

const HEADINGS = [
  '题型',
  '难度',
  '题干',
  ...OPTION_COLUMNS.map(({ heading }) => heading),
  '答案',
  '解析',
  '章节',
  '知识点',
  '标签',
  '配图',
];
const EXAMPLES: Record<string, string>[] = [
  {
    题型: '单选题',
    难度: '简单',
    题干: '《红楼梦》的作者是（　　）。',
    选项A: '曹雪芹',
    选项B: '吴承恩',
    选项C: '施耐庵',
    选项D: '罗贯中',
    答案: 'A',
    解析: '《红楼梦》前八十回为清代曹雪芹所著。',
    章节: '中国文学/明清小说',
    知识点: '四大名著',
  },
  {
    题型: '多选题',
    难度: '中等',
    题干: '下列属于唐代诗人的有（　　）。',
    选项A: '李白',
    选项B: '苏轼',
    选项C: '杜甫',
    选项D: '王维',
    答案: 'A,C,D',
    解析: '苏轼是北宋文学家。',
    章节: '中国文学/唐诗宋词',
    标签: '重点',
  },
  { 题型: '判断题', 题干: '水在标准大气压下的沸点是 100℃。', 答案: '正确' },
  { 题型: '填空题', 题干: '中华人民共和国成立于＿＿＿＿年。', 答案: '1949' },
  { 题型: '问答题', 难度: '困难', 题干: '简述光合作用的意义。', 答案: '制造有机物，储存能量，释放氧气。' },
];
const SHEET = '题目';

/** A sheet to fill in, with examples that could be imported as they are. */
export async function importTemplate(format: string): Promise<SentFile> {
  const rows = [HEADINGS, ...EXAMPLES.map((example) => HEADINGS.map((heading) => example[heading] ?? ''))];
  const name = `题目导入模板.${format}`;
  if (format === 'csv') {
    const quoted = rows.map((row) => row.map((cell) => `"${cell.replaceAll('"', '""')}"`).join());
    // Spreadsheet programs recognise UTF-8 by the mark at its beginning.
    return { name, type: 'text/csv; charset=utf-8', bytes: Buffer.from(`\uFEFF${quoted.join('\r\n')}\r\n`) };
  }
  const workbook = new excel.Workbook();
  const sheet = workbook.addWorksheet(SHEET, { views: [{ state: 'frozen', ySplit: 1 }] });
  sheet.addRows(rows);
  sheet.columns.forEach((column, place) => {
    column.width = HEADINGS[place] === '题干' || HEADINGS[place] === '解析' ? 40 : 14;
  });
  sheet.getRow(1).font = { bold: true };
  const type = 'application/vnd.openxmlformats-officedocument.spreadsheetml.sheet';
  return { name, type, bytes: Buffer.from(await workbook.xlsx.writeBuffer()) };
}
