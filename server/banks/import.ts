import { readFileSync } from 'node:fs';
import { Readable } from 'node:stream';
import excel, { type Row, type Worksheet } from 'exceljs';
import type { QuestionBankImportResult, QuestionOption } from '@/lib/api/question-banks';
import { DIFFICULTIES, isEssayQuestionItem, QUESTION_TYPES, splitLabels } from '@/lib/practice/questions';
import { decoded } from '../reading/decoded';
import { isPackedTooTight } from '../reading/unpacked';
import { Refusal, refuse } from '../refusal';
import type { SentFile } from '../route';
import { typedHtml } from './html';
import type { QuestionDraft } from './records';

const OPTION_COLUMNS = ['A', 'B', 'C', 'D', 'E', 'F'].map((label) => ({ label, heading: `选项${label}` }));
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
/** The ways to write that a statement holds, and that it doesn't. */
const JUDGEMENTS = [
  ['正确', '对', '是', '√', '✓', 'T', 'TRUE'],
  ['错误', '错', '否', '×', '✗', 'F', 'FALSE', '不对', '不正确'],
];
const MOST_ROWS = 5000;
const MOST_COLUMNS = 100;
const MOST_LEVELS = 6;
const MOST_POINTS = 20;
/** Different chapters and knowledge points of one sheet. */
const MOST_NAMES = 2000;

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

export const readQuestionFile = (name: string, file: string) => readQuestions(name, readFileSync(file));

/** The questions of a filled-in sheet, and what is wrong with the rows that give none. */
export async function readQuestions(name: string, bytes: Buffer) {
  const sheet = await sheetOf(name, bytes).catch((error) => {
    if (error instanceof Refusal) throw error;
  });
  const headings = sheet && textsOf(sheet.getRow(1), MOST_COLUMNS);
  if (!headings || !['题型', '题干', '答案'].every((heading) => headings.includes(heading)))
    return refuse(400, '无法解析文件，请使用模板填写');

  const drafts: QuestionDraft[] = [];
  const errors: QuestionBankImportResult['errors'] = [];
  const names = new Set<string>();
  sheet.eachRow((row, number) => {
    const cells = textsOf(row, headings.length);
    const found = drafts.length + errors.length;
    if (number === 1 || found > MOST_ROWS || !cells.some(Boolean)) return;
    if (found === MOST_ROWS)
      return errors.push({ row: number, message: `一次最多导入 ${MOST_ROWS} 行，其余的请另存后再导入` });
    const read = questionOf((heading) => cells[headings.indexOf(heading)] ?? '');
    if (typeof read === 'string') return errors.push({ row: number, message: read });
    for (const name of [read.chapter?.join('/') ?? '', ...(read.knowledge_points ?? [])]) names.add(name);
    if (names.size <= MOST_NAMES) drafts.push(read);
    else errors.push({ row: number, message: `章节和知识点一共最多 ${MOST_NAMES} 个` });
  });
  return { drafts, errors };
}

async function sheetOf(name: string, bytes: Buffer): Promise<Worksheet | undefined> {
  const workbook = new excel.Workbook();
  if (!name.toLowerCase().endsWith('.csv')) {
    if (isPackedTooTight(bytes)) refuse(413, '表格内容太多，请分成几份导入');
    await workbook.xlsx.load(
      bytes.buffer.slice(bytes.byteOffset, bytes.byteOffset + bytes.length) as ArrayBuffer,
    );
    return workbook.worksheets[0];
  }
  return workbook.csv.read(Readable.from([decoded(bytes)]), { map: String });
}

const textsOf = (row: Row, most: number) =>
  Array.from({ length: Math.min(row.cellCount, most) }, (_, place) => row.getCell(place + 1).text.trim());

const keyOf = (
  table: Record<string, unknown>,
  names: (key: string) => (string | undefined)[],
  text: string,
) => Object.keys(table).find((key) => [key, ...names(key)].includes(text));
const listOf = (text: string) =>
  text
    .split(/[、,，;；\n]/)
    .map((one) => one.trim())
    .filter(Boolean);

/** A question, or what is wrong with its row. */
function questionOf(cell: (heading: string) => string): QuestionDraft | string {
  const question_type = keyOf(
    QUESTION_TYPES,
    (key) => [QUESTION_TYPES[key]?.label, QUESTION_TYPES[key]?.short],
    cell('题型'),
  );
  if (!question_type) return cell('题型') ? `题型“${cell('题型')}”无法识别` : '缺少题型';
  const difficulty = keyOf(DIFFICULTIES, (key) => [DIFFICULTIES[key]], cell('难度') || 'medium');
  if (!difficulty) return `难度“${cell('难度')}”无法识别`;
  if (!cell('题干')) return '缺少题干';
  if (!cell('答案')) return '缺少答案';
  if (cell('配图') && !/^(https?:\/)?\//.test(cell('配图'))) return '配图应为图片链接';

  const typed = OPTION_COLUMNS.map(({ label, heading }) => ({ label, text: cell(heading) })).filter(
    ({ text }) => text,
  );
  const options =
    question_type === 'true_false' && !typed.length
      ? [
          { label: 'A', text: '正确' },
          { label: 'B', text: '错误' },
        ]
      : typed;
  const needsOptions = /choice/.test(question_type);
  if (needsOptions && options.length < 2) return '至少需要 2 个选项';
  const isText = isEssayQuestionItem({ question_type }) || !options.length;
  const judged = question_type === 'true_false' ? judgementOf(cell('答案')) : undefined;
  const labels = isText ? [] : labelsOf(cell('答案'), options, judged);
  const unknown = labels.find((label) => !options.some((option) => option.label === label));
  if (unknown) return `答案“${unknown}”不在选项中`;
  if (labels.length > 1 && question_type !== 'multiple_choice') return '只能有一个答案';

  const chapter = cell('章节')
    .split('/')
    .map((title) => title.trim())
    .filter(Boolean);
  const [knowledge_points, tags] = [listOf(cell('知识点')), listOf(cell('标签'))];
  if (chapter.length > MOST_LEVELS) return `章节最多 ${MOST_LEVELS} 级`;
  if (Math.max(knowledge_points.length, tags.length) > MOST_POINTS)
    return `知识点和标签各最多 ${MOST_POINTS} 个`;

  return {
    question_type,
    difficulty,
    question: typedHtml(cell('题干')),
    question_image_url: cell('配图') || null,
    options: isText ? [] : options,
    answer: isText ? typedHtml(cell('答案')) : labels.join(','),
    explanation: typedHtml(cell('解析')),
    chapter,
    knowledge_points,
    tags,
  };
}

const judgementOf = (answer: string) => JUDGEMENTS.find((ways) => ways.includes(answer.toUpperCase()));

/** "ACD" and "A、C、D" name three options; "正确" names the one that says so, in whichever way it is `judged`. */
function labelsOf(answer: string, options: QuestionOption[], judged = [answer]) {
  const named = options.find(({ text }) => judged.includes(text ?? ''));
  if (named) return [named.label];
  // Letters may come as wide as Chinese ones.
  const labels = [...splitLabels(answer.normalize('NFKC'))];
  return [...new Set(labels.flatMap((label) => (/^[A-F]+$/.test(label) ? [...label] : label)))].sort();
}
