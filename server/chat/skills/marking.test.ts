// @vitest-environment node
import { expect, test } from 'vitest';
import type { Files } from '../../files';
import { marking } from './marking';
import { turnAfter } from './test';

const ASKED = `**1.** “1900”对应的是（　　）。
- A. 虎门销烟
- B. 八国联军侵华

**2.** 戊戌变法又叫百日维新
- A. 正确
- B. 错误

**3.** “三民主义”对应的是什么？

**4.** 1933＿＿＿＿（5 个字，以“罗”开头）

做完把答案告诉我，比如“1B 2错”。`;
const ANSWERS = `**1.** B 八国联军侵华

依据：“1900 八国联军侵华”

**2.** A 正确

**3.** 民族、民权、民生

**4.** 罗斯福新政`;

const skill = marking({ files: { has: () => true, read: () => Buffer.from(ANSWERS) } as unknown as Files });
const after = (message: string, asked = ASKED) => {
  const files = [{ filename: '历史 答案.md', cos_key: '', cos_url: `/uploads/${'0'.repeat(32)}.md` }];
  const talk = [{ role: 'assistant' as const, content: asked, files }];
  return turnAfter(undefined, { message, talk, before: [] });
};
const reply = async (message: string, asked?: string) => {
  const turn = after(message, asked);
  return skill.fits(turn) ? JSON.stringify(await skill.reply(turn)) : '';
};

test.each([
  ['1B 2错', /2 题对了 1 题.*1\.\*\* 对了.*2\.\*\* 不对，答案是 A 正确/],
  ['1b2a', /2 题对了 2 题/],
  ['B对', /2 题对了 2 题/],
  ['B对AA', /\*\*2\.\*\* 对了/],
  ['ABC', /^$/],
  ['1A 2对 3民生、民族、民权 4 罗斯福新政', /4 题对了 3 题/],
  ['第一题 八国联军侵华 第四题 杜鲁门主义', /2 题对了 1 题.*4\.\*\* 不对，答案是 罗斯福新政/],
  // Whether that says as much, only its learner can tell.
  ['3. 孙中山的主张', /"\*\*3\.\*\* 参考答案：民族、民权、民生.*由你自己判断/],
  ['3. 不知道', /1 题对了 0 题.*民族、民权、民生/],
  ['第3题为什么是这个', /^\[\{"say":"\*\*3\.\*\* 参考答案/],
  ['1. 什么是动能 2. 怎么算', /^$/],
  ['民族、民权、民生', /^$/],
  ['明天3点提醒我开会', /^$/],
])('“%s” is held against the answers, or says something else', async (said, told) => {
  expect(await reply(said)).toMatch(told);
});

test('a single question is answered without its number', async () => {
  const one = '**1.** 1900 年谁侵华？\n\n做完把答案告诉我。';
  expect(await reply('八国联军侵华', one)).toContain('1 题对了 1 题');
  for (const other of ['谢谢', '再来一道', '洋务运动是谁搞的', '讲讲洋务运动'])
    expect(await reply(other, one)).toBe('');
});
