import { expect, test } from 'vitest';
import { ordinary } from './characters';
import { type Line, textOf } from './layout';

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
    '## 第一节 细胞\n一二三四五六七八九十一二三四五六七八九十甲乙丙。\n1. 子丑寅卯辰巳午未申\n2. 酉戌亥\n### 练习\n一二三四五六七八九十',
  ]);
});

test('what only looks like a character becomes it', () => {
  expect(ordinary('叶⻩素、延⻓、⽣物、⼀ﬁeld')).toBe('叶黄素、延长、生物、一field');
});
