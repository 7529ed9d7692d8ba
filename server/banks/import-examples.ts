/** Rows that the template shows, by its headings. */
export const EXAMPLES: Record<string, string>[] = [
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

/** A row of the template that nobody has changed. */
export const isExample = (cell: (heading: string) => string) =>
  EXAMPLES.some((example) => Object.entries(example).every(([heading, text]) => cell(heading) === text));
