// @vitest-environment node
import { expect, test } from 'vitest';
import { textOf } from './layout';
import { linesOf } from './picture-lines';

test.each([
  ['①麻黄 ②桂枝 ③紫苏 ④荆芥 ③白芷 ③细辛 ①薄荷 ③柴胡', '①②③④⑤⑥⑦⑧'],
  ['①北京 ②上海 ③广州 ①长江 ②黄河', '①②③①②'],
  ['③北京 ②上海 ③广州', '③②③'],
])('circled numbers of a picture count on: %s', (text, numbers) => {
  const words = text.split(' ').map((text, at) => ({
    text,
    x: 100,
    y: 40 * at,
    width: 90,
    height: 20,
    turn: 0,
    sure: 1,
  }));
  expect(
    linesOf(words)
      .map((line) => line.text[0])
      .join(''),
  ).toBe(numbers);
});

test('what closes a bracket belongs to it, however much room there is to write in', () => {
  const line = { y: 40, height: 20, turn: 0, sure: 1 };
  const words = [
    { ...line, text: '1. 法定年龄是（ ）', x: 80, width: 160 },
    { ...line, text: '）周岁。', x: 265, width: 70 },
  ];
  expect(linesOf(words).map(({ text }) => text)).toEqual(['1. 法定年龄是（ ）周岁。']);
});

test('a page on a dark table is read column by column, and whatever marks a line begins one', () => {
  const frame = { x: 400, y: 200, width: 820, height: 420, turn: 0 };
  const left = [
    '（√）1、水在零度时结成冰，这是物理变化。',
    '（×）2、铁在干燥的空气里很快就会生锈了。',
    '3、食盐的化学式',
  ];
  const right = ['4、下面的物质里，哪一种能够导电呢？', 'A. 木头', 'B. 铜线', 'C. 玻璃', '【答案】B'];
  const words = [left, right].flatMap((column, side) =>
    column.map((text, row) => {
      const width = 18 * text.length;
      return {
        text,
        x: 20 + 400 * side + width / 2,
        y: 40 + 30 * row,
        width,
        height: 20,
        turn: 0,
        sure: 1,
        frame,
      };
    }),
  );
  expect(textOf([linesOf(words)])).toEqual([[...left, ...right].join('\n')]);
});

test('the columns of a page begin at their edge, where only the ends of paragraphs may stand', () => {
  const left = ['　　判断意识时，轻拍患者双肩并', '大声呼唤，同时观察胸廓的起伏', '时间不超过十秒。'];
  const right = [
    '　　人工呼吸每次吹气约一秒钟，',
    '避免过度通气。',
    '　　除颤越早越好，每延迟一分钟',
    '存活率下降。',
  ];
  const words = [left, right].flatMap((column, side) =>
    column.map((line, row) => {
      const [text, indent] = [line.trim(), line.startsWith('　') ? 40 : 0];
      const width = 20 * text.length;
      return {
        text,
        x: 20 + 330 * side + indent + width / 2,
        y: 40 + 30 * row,
        width,
        height: 20,
        turn: 0,
        sure: 1,
      };
    }),
  );
  expect(linesOf(words).map(({ text }) => text)).toEqual([...left, ...right].map((line) => line.trim()));
});
