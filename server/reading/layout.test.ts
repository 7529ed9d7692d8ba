import { expect, test } from 'vitest';
import { lowered, ordinary, raised } from './characters';
import { textOf } from './layout';
import type { Line } from './line';

const SIZE = 10;
const LEADING = 15;
/** Lines of text from a height downwards, as wide as they are long; an indent is two characters. */
function set(top: number, texts: string[], { left = 50, size = SIZE, isBold = false } = {}): Line[] {
  return texts.map((text, order) => {
    const begin = left + (text.length - text.trimStart().length) * size;
    const words = text.trim();
    return {
      text: words,
      left: begin,
      right: begin + words.length * size,
      y: top - order * LEADING,
      size,
      isBold,
    };
  });
}

test('running heads are no text, and don’t hide where its lines end', () => {
  const page = (number: number, chapter: string, texts: string[]) => [
    ...set(700, texts),
    ...set(760, [`${number} ${number % 2 ? '生物' : chapter}`], { size: 8, left: 250 }),
    ...set(40, [`第${number}页`], { size: 8 }),
  ];
  const pages = [
    ['  细胞膜主要由脂质和蛋', '白质组成，还有糖类。', '  磷脂最丰富。'],
    ['思考与讨论', '  细胞膜有什么功能？'],
    ['  叶绿体是绿色植物的细', '胞器。'],
    ['思考与讨论'],
  ];
  expect(textOf(pages.map((texts, place) => page(place + 1, `第${place}章`, texts)))).toEqual([
    '细胞膜主要由脂质和蛋白质组成，还有糖类。\n磷脂最丰富。',
    '思考与讨论\n细胞膜有什么功能？',
    '叶绿体是绿色植物的细胞器。',
    '思考与讨论',
  ]);
});

test('a paragraph goes on in the next column; headings, items and what stands apart begin anew', () => {
  const page = [
    ...set(700, ['第一节 细胞'], { size: 13 }),
    ...set(680, ['一二三四五六七八九十', '一二三四五六七八九十']),
    ...set(680, ['甲乙丙。', '1. 子丑寅卯辰巳午未申', '2. 酉戌亥'], { left: 200 }),
    ...set(600, ['练习'], { left: 200, isBold: true }),
    ...set(585, ['一二三四五六七八九十'], { left: 200 }),
  ];
  expect(textOf([page])).toEqual([
    '# 第一节 细胞\n一二三四五六七八九十一二三四五六七八九十甲乙丙。\n1. 子丑寅卯辰巳午未申\n2. 酉戌亥\n## 练习\n一二三四五六七八九十',
  ]);
});

test('each line of notes stands alone, however far it reaches, but where a word, a question or a sentence goes on', () => {
  const notes = [
    '缺烟酸→癞皮病，皮炎（别挠！）',
    '缺维C→坏血病，牙龈出血不止',
    '红蜘蛛怕潮，多喷水就少很多',
    '根腐病是浇水太多，脱盆再晾晒',
    '白粉病通风差就得，叶子要剪掉，剪',
    '刀也擦一擦',
  ];
  const paper = ['1. 下列关于节温器作用的说法，正确', '的是', 'A. 改变循环路线'];
  const sentence = ['盐度指一千克海水里所含盐类的总', '克数。'];
  const page = [...set(700, notes), ...set(500, paper), ...set(400, sentence)];
  expect(textOf([page])[0]?.split('\n')).toEqual([
    ...notes.slice(0, 4),
    notes.slice(4).join(''),
    paper.slice(0, 2).join(''),
    'A. 改变循环路线',
    sentence.join(''),
  ]);
});

test('a paragraph goes on over the page, before the footnotes and past a caption, and ends in bold', () => {
  const first = [
    ...set(700, ['一二三四五六七八九十一二三', '一二三四五六七八九十一二三']),
    ...set(600, ['1甲是天干。', '2乙也是。'], { size: 8 }),
  ];
  const second = [
    ...set(700, ['图 1 天干'], { left: 80 }),
    ...set(660, ['子丑寅卯辰巳午未申酉戌亥子']),
    ...set(645, ['操作。'], { isBold: true }),
    ...set(600, ['一二三四五六七八九十一二三', '一二三四。']),
  ];
  expect(textOf([first, second])).toEqual([
    '一二三四五六七八九十一二三一二三四五六七八九十一二三子丑寅卯辰巳午未申酉戌亥子操作。\n甲是天干。\n乙也是。',
    '图 1 天干\n一二三四五六七八九十一二三一二三四。',
  ]);
});

test('long lines of programs hide no edge, and the entries of an index stand alone', () => {
  const text = ['一二三四五六七八九十', '一二三四。'];
  const code = set(600, Array(30).fill('  print(1 + 2 + 3 + 4)')).map((line, order) => ({
    ...line,
    right: line.right + (order % 7) * SIZE,
    isCode: true,
  }));
  expect(textOf([[...set(700, text), ...code]])[0]).toMatch(/^一二三四五六七八九十一二三四。\n/);
  expect(textOf([set(700, ['balance, 16, 18', 'caption, 21–22'])])).toEqual([
    'balance, 16, 18\ncaption, 21–22',
  ]);
});

test('a hyphen at the end of a line stays where it belongs to its word', () => {
  const lines = [
    'the first mail-',
    'order kits and elec-',
    'tronics. A mail-order by Jan-',
    'Inge: electronics.',
  ];
  const full = set(700, lines).map((line) => ({ ...line, right: 300 }));
  expect(textOf([full])).toEqual([
    'the first mail-order kits and electronics. A mail-order by Jan-Inge: electronics.',
  ]);
});

test('bookmarks are the headings of their pages, and what looks like one stands below them', () => {
  const page = [
    ...set(700, ['第 1 章']),
    ...set(680, ['联系与', '发展'], { size: 16 }),
    ...set(640, ['联系是普遍的。']),
    ...set(620, ['注意'], { size: 12 }),
    ...set(600, ['发展是上升的。']),
  ];
  const bookmarks = [
    { title: '联系与发展', level: 1, y: 710 },
    { title: '习题', level: 2, y: 610 },
  ];
  expect(textOf([page], [bookmarks])).toEqual([
    '# 第 1 章 联系与发展\n联系是普遍的。\n### 注意\n## 习题\n发展是上升的。',
  ]);
});

test('a heading may take two lines; what is set larger or bold is none if it is a text, a caption or a sign', () => {
  const notes = ['一二三四五六七八九十', '一二三四五。', '甲是天干。'];
  const page = [
    ...set(760, ['甲乙丙丁戊己'], { size: 16, left: 50 }),
    ...set(745, ['庚辛'], { size: 16, left: 82 }),
    ...set(700, [...notes, ...notes]),
    ...set(600, ['一二三四五六七八', '一二三四。', '乙'], { size: 12 }),
    ...set(500, ['图 1.2 膜', 'x', '练习'], { isBold: true }),
  ];
  expect(textOf([page])).toEqual([
    [
      '# 甲乙丙丁戊己庚辛',
      ...Array(2).fill(['一二三四五六七八九十一二三四五。', '甲是天干。']).flat(),
      ...['一二三四五六七八一二三四。', '乙'],
      ...['图 1.2 膜', 'x', '## 练习'],
    ].join('\n'),
  ]);
});

test('a list of contents is no text; lines at one height are kept where there is nothing else', () => {
  const entries = [
    '第一章 甲 . . . . . 1',
    '第二章 乙 . . . . . 5',
    '附录 9',
    '1. 丙 . . . . 2',
    '2. 丁 . . . . 3',
  ];
  const captions = ['图 1', '图 2', '图 3', '图 4'].map((text) => set(400, [text]));
  expect(textOf([set(700, entries), set(700, ['甲是天干。'])])).toEqual(['', '甲是天干。']);
  expect(textOf(captions)).toEqual(['图 1', '图 2', '图 3', '图 4']);
});

/** Lines of cells, each with its left edge, as "50 甲 | 120 乙". */
const setCells = (top: number, rows: string[], isBold = false): Line[] =>
  rows.map((row, order) => {
    const cells = row.split(' | ').map((cell): [string, number] => {
      const [left = '', ...text] = cell.split(' ');
      return [text.join(' '), Number(left)];
    });
    const parts = cells.flatMap(([text, left]) => set(top - order * LEADING, [text], { left, isBold }));
    const [first, last] = [parts[0], parts.at(-1)];
    if (!first || !last) throw new Error(row);
    const text = parts.map((part) => part.text).join(' ');
    return { ...first, text, right: last.right, parts: parts.length > 1 ? parts : undefined };
  });

test('a table is told row by row, whole cells each; what only stands side by side is no table', () => {
  const table = [
    ...setCells(700, ['60 细胞器 | 150 分布 | 250 功能'], true),
    // The first cells stand in the middle of their rows.
    ...setCells(677, ['50 线粒体 | 120 动植物']),
    ...setCells(685, ['200 有氧呼吸的场', '200 所。']),
    ...setCells(640, ['50 叶绿体 | 120 植物 | 200 光合作用的场所。']),
    ...set(620, ['由表可见，功能不同。']),
  ];
  const options = ['1. 甲是', '2. 乙是', '3. 丙是'].flatMap((stem, order) => [
    ...set(700 - order * 45, [stem]),
    ...setCells(685 - order * 45, ['50 A. 一 | 150 B. 二', '50 C. 三 | 150 D. 四']),
  ]);
  const matrix = setCells(700, ['50 1 | 90 0 | 130 0', '50 0 | 90 1 | 130 0', '50 0 | 90 0 | 130 1']);
  expect(textOf([table, options, matrix])).toEqual([
    '| 细胞器 | 分布 | 功能 |\n| --- | --- | --- |\n| 线粒体 | 动植物 | 有氧呼吸的场所。 |\n| 叶绿体 | 植物 | 光合作用的场所。 |\n由表可见，功能不同。',
    ['1. 甲是', '2. 乙是', '3. 丙是'].map((stem) => `${stem}\nA. 一 B. 二\nC. 三 D. 四`).join('\n'),
    '1 0 0\n0 1 0\n0 0 1',
  ]);
});

const HEAD = '| 刑种 | 期限 | 机关 |\n| --- | --- | --- |';
test('a table that goes on with the next page keeps its heading', () => {
  const heading = '50 刑种 | 150 期限 | 250 机关';
  const first = setCells(700, [heading, '50 管制 | 150 两年 | 250 社区', '50 拘役 | 150 半年 | 250 公安']);
  const second = setCells(700, ['50 徒刑 | 150 十年 | 250 监狱']);
  expect(textOf([first, second, setCells(640, [heading, '50 死刑 | 150 无 | 250 法院'])])).toEqual([
    `${HEAD}\n| 管制 | 两年 | 社区 |\n| 拘役 | 半年 | 公安 |`,
    `${HEAD}\n| 徒刑 | 十年 | 监狱 |`,
    `${HEAD}\n| 死刑 | 无 | 法院 |`,
  ]);
});

test('a program keeps its lines and how far in they stand', () => {
  const code = set(680, ['# 求和', 'for i in a:', '  s += i']).map((line) => ({ ...line, isCode: true }));
  const page = [
    ...set(700, ['下面的程序把列表中的数逐个相加，得到它们的总和：']),
    ...code,
    ...set(620, ['# 不是标题']),
  ];
  expect(textOf([page])).toEqual([
    '下面的程序把列表中的数逐个相加，得到它们的总和：\n```\n# 求和\nfor i in a:\n  s += i\n```\n`# 不是标题`',
  ]);
});

test('what only looks like a character becomes it, and what is raised stays so unless it leads to a footnote', () => {
  expect(ordinary('叶⻩素、延⻓、⽣物、⼀ﬁeld、⼾、1〜2、𝑎𝜋')).toBe(
    '叶黄素、延长、生物、一field、户、1～2、aπ',
  );
  const signs = [raised('31', '2'), raised('−3', '10'), raised('–14', '10'), raised('−𝑥', 'e')];
  signs.push(lowered('2'), raised('2+', '氧化成Zn'), raised('2', '单位是m'));
  signs.push(raised('[4-6]', '可以修改'), raised('[2]', '如“张三'));
  expect([...signs, raised('3', '见附录。'), raised('th', '5')]).toEqual([
    ...['³¹', '⁻³', '⁻¹⁴', '⁻ˣ', '₂', '²⁺', '²'],
    ...['', '[2]', '', 'th'],
  ]);
});
