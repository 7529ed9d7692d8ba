import { expect, test } from 'vitest';
import { makeMindmap, makeOutline } from '../study-texts';
import { courseText, shownText } from './course-text';

const titlesOf = (text: string) => [...courseText([text]).sections.values()].map(({ title }) => title);

test('short lines above what they are about head a text that marks no headings', () => {
  const prose = '混沌初开，乾坤始奠，气之轻清上浮者为天，气之重浊下凝者为地。';
  expect(titlesOf(`幼学琼林\n\n天文\n\n${prose}\n${prose}\n\n地舆\n\n${prose}\n${prose}`)).toEqual([
    '幼学琼林',
    '天文',
    '地舆',
  ]);
});

test('a heading in two languages is one', () => {
  const prose = '       这个文档说明文件系统的层次，以及每个目录的用途和内容。';
  expect(
    titlesOf(`文件层次\n\n名称 NAME\n${prose}\n\n${prose}\n\n总览 SYNOPSIS\n${prose}\n${prose}`),
  ).toEqual(['文件层次', '名称 NAME', '总览 SYNOPSIS']);
});

const NOTES = `药二 冲刺笔记（老师划的）

★体温
低热37.3~38.0 高热39.1~41.0
稽留热 体温持续39-40℃

解救（必考！！）
吗啡→纳洛酮
有机磷→阿托品

口诀：他汀晚上吃

糖尿病：
二甲双胍 2型肥胖首选
阿卡波糖 与第一口饭同嚼`;

test('notes are divided by the short lines over others', () =>
  expect(titlesOf(NOTES)).toEqual(['药二 冲刺笔记', '★体温', '解救']));

test('notes without a title begin with their first part, which heads no others', () => {
  const parts = ['洋务运动\n目的：自强求富\n代表：曾国藩', '戊戌变法\n时间：1898年\n代表：康有为'];
  expect(courseText([parts.join('\n\n')]).tree.map(({ title }) => title)).toEqual(['洋务运动', '戊戌变法']);
});

const TOPICS = [
  '分散系:溶液<1nm 胶体1~100nm 浊液>100nm\n丁达尔效应→区分胶体和溶液\n电解质:水溶液或熔融状态下能导电的化合物',
  'Na:银白色 质软 存煤油里\n钠着火→干沙土灭,不能用水\n2Na+2H2O=2NaOH+H2↑',
  '标况(0℃ 101kPa) Vm=22.4L/mol 只对气体\n稀释 c1V1=c2V2\n配溶液:计算→称量→溶解→转移→洗涤→定容',
  '这块老是忘\n热力环流:受热→上升→近地面低压\n海陆风:白天吹海风 晚上吹陆风\n等压线越密→风越大',
  '监事会成员为三人以上。监事的任期每届为三年。\n董事、高级管理人员不得兼任监事。监事任期届满，连选可以连任。',
  'look forward to 期待\ngive up 放弃\nput off 推迟\ncarry out 执行',
];
test('topics that only gaps part go by what they begin with, and where they are many, neighbours share a heading', () => {
  const names = ['分散系', 'Na', '标况', '热力环流', '监事会成员', 'look forward to'];
  expect(titlesOf(TOPICS.join('\n\n'))).toEqual(names);
  expect(makeMindmap('', [TOPICS.join('\n\n')], 1, 3).match(/^## .*/gm)).toEqual(
    names.map((name) => `## ${name}`),
  );
  const many = titlesOf([...TOPICS, ...TOPICS, ...TOPICS].join('\n\n'));
  expect(many.length).toBeLessThanOrEqual(12);
  expect(many[0]).toMatch(/^分散系/);
});

test('what is marked as most headings are is one, too, without the remark behind it', () => {
  const text =
    '护理笔记\n\n【内科】\n高血压 限盐\n\n【外科】\n休克 中凹卧位\n\n【妇产】这块最差。。。\n胎心 110~160次/min\n\n【儿科】（必考）\n脱水 补液';
  expect(titlesOf(text)).toEqual(['护理笔记', '内科', '外科', '妇产', '儿科']);
  expect(makeMindmap('', [text], 1, 3)).toContain('## 妇产\n### 胎心');
  expect(titlesOf('【麻黄】\n【功效】发汗解表\n【性味】辛温')).not.toContain('功效');
});

const HEADED_ANYHOW = `内科（夜班后整理）

1.心衰 HF
左心衰 肺淤血
前24h 绝对卧床（也有说12h的?）
右心衰 体循环淤血

2. 高血压  BP≥140/90mmHg
急症首选硝普钠
限盐 <6g/d

--- 呼吸 ---
哮喘 呼气性呼吸困难
大咯血 患侧卧位

正常值（背！）
项目\t正常值\t备注
血钾\t3.5-5.5\t低钾有U波
血钠\t135-145\t`;

test('headings divide notes, however each is written, and a remark that asks heads nothing', () =>
  expect(titlesOf(HEADED_ANYHOW)).toEqual([
    '内科',
    '1.心衰 HF',
    '2. 高血压  BP≥140/90mmHg',
    '正常值（背！）',
  ]));

test('a page is known by its heading, without its number, and goes on under what is open', () => {
  const text =
    '第七章 泌尿系统 213\n第二节 肾小球肾炎\n多见于儿童。\n一、表现\n1. 水肿\n— 213 —\n214 第七章 泌尿系统\n2. 血尿';
  expect(titlesOf(text)).toEqual(['第七章 泌尿系统', '第二节 肾小球肾炎', '一、表现']);
  expect(makeOutline('', [text], 1)).toContain('### 一、表现\n- 水肿\n- 血尿');
});

test.each([
  [
    'a poem below its title',
    '静夜思\n\n床前明月光\n疑是地上霜\n\n举头望明月\n低头思故乡\n\n白日依山尽\n黄河入海流',
  ],
  [
    'words with what they mean',
    '諦める　放弃\n預ける　寄存\n\n慌てる　慌张\n祈る　祈祷\n\n疑う　怀疑\n断る　拒绝',
  ],
  [
    'rows',
    '普利类 干咳\n地平类 踝部水肿\n\n阿卡波糖 与第一口饭同嚼\n胰岛素 冷藏\n\n螺内酯 高钾\n呋塞米 低钾',
  ],
  [
    'what leads on',
    '但是有两个例外：\n甲能这样做，乙不能。\n\n然后还要注意：\n甲和乙都不能这样做。\n丙。丁。',
  ],
])('%s has no headings', (_, text) =>
  expect(titlesOf(text).filter((title) => title !== '静夜思')).toEqual([]),
);

test('the last line of a part heads no marked heading', () => {
  const text =
    '# 三、中国现代史\n香港回归 1997.7.1\n2001年12月加入世贸组织\n# 四、世界史\n工业革命:18世纪60年代 英国';
  expect(titlesOf(text)).toEqual(['三、中国现代史', '四、世界史']);
});

test('decimals head sections, and the last words of a guide none', () => {
  const text = '9.1 小数\n甲。\n9.2 分数\n乙。\n** End of the guide **';
  expect(titlesOf(text)).toEqual(['9.1 小数', '9.2 分数']);
});

test('an item that is set in keeps its place below another, and a paragraph begins at the edge', () => {
  const text = courseText(['- 膜\n  - 磷脂\n   细胞膜很薄。']);
  expect(shownText(text, 0, 3, [])).toBe('- 膜\n  - 磷脂\n细胞膜很薄。');
  const phases = courseText(['一、增殖\n有丝分裂\n 间期：DNA复制\n 末期：两消两现\n减数分裂：分裂2次']);
  expect(shownText(phases, 0, 5, [])).toContain('有丝分裂\n- 间期：DNA复制\n- 末期：两消两现\n减数分裂：');
});
