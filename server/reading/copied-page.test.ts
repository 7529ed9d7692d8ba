/*
 * Checks withoutPage with a text that has lines of its page above and below it, and with two texts
 * that must come back unchanged.
 */
import { expect, test } from 'vitest';
import { withoutPage } from './copied-page';

const TEXT =
  '一、背景\n1901年，清政府签订《辛丑条约》。\n\n二、过程\n1911年10月10日，武昌起义爆发，各省纷纷响应。';
const ABOVE = '首页 > 高中 > 历史 > 正文';
const BELOW = '上一篇：洋务运动\n相关推荐\n高考历史必背时间轴汇总\n分享到：微信 微博 QQ空间';

test('what a web page tells of itself is no part of a text that was copied from it', () => {
  const page = `${ABOVE}\n历史必修一：辛亥革命\n发布时间：2022-11-03　来源：网络\n${TEXT}\n${BELOW}`;
  // A space replaces the colon of the title, and an empty line sets it apart.
  expect(withoutPage(page)).toBe(`历史必修一 辛亥革命\n\n${TEXT}`);
  // Notes that lead to a page and a chat are left whole.
  const chat = ['甲', '乙', '丙', '丁', '戊', '己', '庚', '辛', '壬', '癸', '子', '丑'].map(
    (name) => `${name} 2024/6/12 19:03\n第3题选什么？`,
  );
  for (const text of [`${TEXT}\n参考 https://a.cn/1`, chat.join('\n')]) expect(withoutPage(text)).toBe(text);
});
