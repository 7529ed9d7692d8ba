// @vitest-environment node
import { expect, test } from 'vitest';
import { pictureOf } from './knowledge-points';

const NOTES = {
  title: '生物讲义',
  text: '# 光合作用\n光反应发生在类囊体薄膜上。\n暗反应发生在叶绿体**基质**中。光合作用释放氧气。',
};

test('each part of a prompt is a point, with a sentence of the learner’s own where one fits', () => {
  expect(pictureOf('光合作用：光反应在哪里，暗反应在哪里，水', [NOTES])).toEqual({
    title: '光合作用',
    points: [
      { heading: '光反应在哪里', words: '光反应发生在类囊体薄膜上。' },
      { heading: '暗反应在哪里', words: '暗反应发生在叶绿体基质中。' },
      { heading: '水', words: '你的资料里还没有讲到' },
    ],
    sources: ['生物讲义'],
  });
});

test('the document or section that a prompt names is shown in its own parts', () => {
  const text = '## 场所\n叶绿体是进行光合作用的场所。\n## 产物\n光合作用释放氧气。';
  expect(pictureOf('把《光合作用讲义》画成一张图', [{ title: '光合作用讲义', text }])).toEqual({
    title: '光合作用讲义',
    points: [
      { heading: '场所', words: '叶绿体是进行光合作用的场所。' },
      { heading: '产物', words: '光合作用释放氧气。' },
    ],
    sources: ['光合作用讲义'],
  });
  const told = pictureOf('光合作用', [NOTES]).points.map(({ words }) => words);
  expect(told).toContain('光反应发生在类囊体薄膜上。');
});

test('a picture shows the steps that a text lists, and both of what is compared', () => {
  const steps = {
    title: '五步法',
    text: '# 五步法\n顺序很要紧。\n1. 确定对象。\n2. 先画重力。\n3. 再找接触面。',
  };
  expect(pictureOf('画一张五步法的图', [steps])).toMatchObject({
    title: '五步法',
    points: ['确定对象。', '先画重力。', '再找接触面。'].map((words) => ({ words })),
  });
  const law = { title: '刑法', text: '正当防卫是制止不法侵害的行为。紧急避险是不得已损害较小利益的行为。' };
  expect(pictureOf('正当防卫和紧急避险的区别', [law])).toMatchObject({
    title: '正当防卫和紧急避险的区别',
    points: [
      { heading: '正当防卫', words: '正当防卫是制止不法侵害的行为。' },
      { heading: '紧急避险', words: '紧急避险是不得已损害较小利益的行为。' },
    ],
  });
});

test('what no text tells of is refused with the reason', () => {
  for (const prompt of ['牛顿第一定律', '水循环：蒸发、输送、降水、径流、下渗、蒸腾、凝结'])
    expect(() => pictureOf(prompt, [NOTES])).toThrow('你的资料里还没有专门讲');
});
