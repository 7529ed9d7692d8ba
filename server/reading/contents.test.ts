import { expect, test } from 'vitest';
import { withoutContents } from './contents';

test('a list of contents goes, and what it leads to are headings; a list alone stays', () => {
  const list = ['1. 细胞', '1.1. 膜是什么？', '1.2. 核', '2. 组织', '2.1. 器官'];
  const [cell, membrane, nucleus, tissue] = list;
  const text = [cell, '甲。', membrane, '乙。', '丙。', nucleus, '丁。', '戊。', tissue, '己。'].join('\n');
  expect(withoutContents(['目录', ...list, text].join('\n'))).toBe(
    '目录\n# 1. 细胞\n甲。\n## 1.1. 膜是什么？\n乙。\n丙。\n## 1.2. 核\n丁。\n戊。\n# 2. 组织\n己。',
  );
  expect(withoutContents(list.join('\n'))).toBe(list.join('\n'));
  const answers = ['1. A', '2. B', '3. C', '4. D'];
  const key = [...answers, '详细解析', ...answers.flatMap((answer) => [answer, '因为甲。', '所以乙。'])].join(
    '\n',
  );
  expect(withoutContents(key)).toBe(key);
  // The options of a question may be those of the next, too.
  const options = ['A.1分', 'B.3分', 'C.6分', 'D.9分'];
  const paper = ['闯红灯扣几分？', ...options, '逆行扣几分？', ...options].join('\n');
  expect(withoutContents(paper)).toBe(paper);
  // A space that doesn't break is one as well; what has a date tells of a version.
  const history = ['1.0 2019年11月 初版', '1.1 2020年3月 修订'];
  const chapter = ['1.1. 膜', '1.2. 核', '1.3. 液', '1.4. 壁'];
  const body = chapter.flatMap((title) => [title.replace(' ', '\u00a0'), '甲。', '乙。']);
  expect(
    withoutContents([...history, ...chapter, ...body].join('\n'))
      .split('\n')
      .slice(0, 4),
  ).toEqual([...history, '## 1.1.\u00a0膜', '甲。']);
});
