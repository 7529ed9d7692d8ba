// @vitest-environment node
import { expect, test } from 'vitest';
import { paperIn } from '../paper';
import { papers } from './learn';
import { partsIn } from './parts';

test.each([
  [
    'options without letters, of which some are ticked',
    `# 茶艺师（中级）理论自测

打勾的是对的。

**被后人尊为“茶圣”、写成《茶经》的是谁？**
- [ ] 卢仝
- [x] 陆羽
- [ ] 皎然
- [ ] 蔡襄

**铁观音属于哪一类茶？**
- [ ] 绿茶
- [ ] 红茶
- [x] 乌龙茶
- [ ] 黑茶

**白毫银针的主要产地在**
- [x] 福建福鼎
- [ ] 浙江安吉
- [ ] 安徽黄山
- [ ] 湖南岳阳`,
    ['陆羽', '乌龙茶', '福建福鼎'],
  ],
  [
    'answers written into the gaps',
    `高考语文 名句名篇默写（教师版，横线上为答案）
1. 落霞与孤鹜齐飞，__秋水共长天一色__。（王勃《滕王阁序》）
2. __无边落木萧萧下__，不尽长江滚滚来。（杜甫《登高》）
3. 同是天涯沦落人，__相逢何必曾相识__！（白居易《琵琶行》）
4. 长太息以掩涕兮，__哀民生之多艰__。（屈原《离骚》）`,
    ['秋水共长天一色', '无边落木萧萧下', '相逢何必曾相识', '哀民生之多艰'],
  ],
  [
    'letters for all questions above them',
    `全国导游基础知识  过关练习

【单选】
1、五岳之中的“西岳”是指
A、泰山 B、华山 C、衡山 D、恒山
2、泼水节是下列哪个民族的传统节日？
A、傣族 B、壮族 C、苗族 D、彝族
3、拙政园位于
A、扬州 B、杭州 C、无锡 D、苏州
答案：BAD`,
    ['华山', '傣族', '苏州'],
  ],
])('a paper with %s is read by what was learnt', (_, paper, answers) => {
  const told = paperIn(paper).questions.map(({ options, answer }) =>
    options.length ? options.find(({ label }) => label === answer)?.text : answer,
  );
  expect(told).toEqual(answers);
});

test('what was learnt fits how papers are looked at: `npm run learn` after a change of either', () => {
  const marked = papers().filter((_, place) => place % 20 === 0);
  const parts = marked.map(({ text, roles }) => {
    const begun = roles.filter((role) => /[QO]/.test(role)).length;
    const taken = partsIn(text);
    const found = taken.filter(({ role }) => /[QO]/.test(role)).length;
    return Math.abs(found - begun) <= begun / 10;
  });
  expect(parts.filter(Boolean).length).toBeGreaterThan(0.8 * parts.length);
});
