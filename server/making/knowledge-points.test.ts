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
      { heading: '水', words: '' },
    ],
    sources: ['生物讲义'],
  });
});

test('one subject is told by sentences, and asks for them where there are none', () => {
  expect(pictureOf('光合作用', [NOTES]).points).toEqual([{ heading: '', words: '光合作用释放氧气。' }]);
  expect(pictureOf('牛顿第一定律', [NOTES])).toMatchObject({ points: { length: 3 }, sources: [] });
});

test('nothing of a long list is left out without a sign', () => {
  const { points } = pictureOf('水循环：蒸发、输送、降水、径流、下渗、蒸腾、凝结', []);
  expect(points.map(({ heading }) => heading).join('、')).toBe('蒸发、输送、降水、径流、下渗、蒸腾、凝结');
});
