// @vitest-environment node
import { expect, test } from 'vitest';
import type { QuestionBankQaContext } from '@/lib/question-bank/qa-payload';

import { answersTo, toldOf } from './answers';
import { makeExplanation } from './explanation';
import type { Known } from './known';

const LAW = `# 行为能力与诉讼时效
## 三档行为能力
- **不满八周岁**：无民事行为能力，由法定代理人代理。
- **八周岁以上的未成年人**：限制民事行为能力。
## 诉讼时效
- 一般为 **三年**，从权利人知道权利受到损害之日起计算。
- **中断**：提出履行请求、提起诉讼等。从中断时起重新计算。
## 常见的误会
- 刑法没有诉讼时效。它叫追诉时效。
## 缓刑
适用于同时符合两个条件的人：
1. 有悔罪表现
2. 没有再犯罪的危险
## 刑期
管制的期限是三个月以上二年以下。拘役的期限是一个月以上六个月以下。
多数学校不讲这些。`;
const known: Known[] = [
  { title: '民法总则', text: LAW },
  {
    title: '力学公式',
    text: '',
    asked: [
      { question: '动能', answer: 'Eₖ = ½mv²', why: '' },
      { question: '动能定理', answer: 'W = ½mv² − ½mv₀²', why: '' },
    ],
  },
  {
    title: '常识',
    text: '',
    asked: [
      { question: '联合国总部设在（　　）。', answer: '纽约', why: '日内瓦是联合国欧洲办事处的所在地。' },
      { question: '主持修建都江堰的是（　　）。', answer: '李冰', why: '' },
      { question: '有氧呼吸的主要场所是____，光合作用的场所是____。', answer: '线粒体 叶绿体', why: '' },
      { question: '酵母菌的繁殖方式有____和____。', answer: '出芽、孢子、分裂', why: '' },
      { question: '队列是一种先进后出的线性表。', answer: '错误', why: '队列先进先出，栈才是先进后出。' },
    ],
  },
];

test.each([
  ['什么是动能', 'Eₖ = ½mv²'],
  ['动能怎么算', 'Eₖ = ½mv²'],
  ['什么是缓刑', '两个条件的人：（1）有悔罪表现（2）没有再犯罪的危险'],
  ['讲讲诉讼时效', '一般为三年'],
  ['什么是诉讼时效中断', '提出履行请求'],
  ['联合国总部在哪', '纽约'],
  ['都江堰是谁修的', '李冰'],
  ['光合作用的场所是什么', '场所是线粒体，光合作用的场所是叶绿体。'],
  ['酵母菌怎么繁殖', '方式有____和____：出芽、孢子、分裂。'],

  ['诉讼时效多长', '三年'],
  ['23. 诉讼时效多长', '三年'],
  ['【单选】主持修建都江堰的是（ ）', '李冰'],
  ['管制是多久', '三个月以上二年以下'],
  ['三档行为能力有哪些', '不满八周岁'],
  ['栈和队列有什么区别', '队列先进先出'],
  ['刑法没有诉讼时效吗', '误会'],
  ['三个月以上二年以下是什么', '管制'],
  ['都江堰是哪年修的', undefined],
  ['诉讼时效是谁提出的', undefined],
  ['数学不好怎么办', undefined],
  ['什么是量子纠缠', undefined],
])('%s is answered by %s', (question, told) => {
  const [best] = answersTo(question, known).found;
  if (told) expect(best?.sentence).toContain(told);
  else expect(best).toBeUndefined();
});

test.each([
  ['ATP是什么', '酶和ATP：ATP是直接能源物质'],
  ['DNA里的D是什么', undefined],
  ['光合作用里的暗反应是什么', undefined],
])('%s is answered only by what tells of that: %s', (question, told) => {
  const text =
    '细胞\n\n溶酶体里有多种水解酶\n细胞膜的功能：控制物质进出\n\n一、酶和ATP\n酶是有催化作用的有机物\nATP的结构简式是A-P~P~P，A代表腺苷\nATP是直接能源物质';
  const [best] = answersTo(question, [{ title: '高一生物', text, isOwn: true }]).found;
  if (told) expect(best?.sentence).toContain(told);
  else expect(best).toBeUndefined();
});

test.each([
  ['冷锋过境后天气怎么样', '过境后：冷、晴'],
  ['暖锋过境后天气怎么样', undefined],
  ['暖锋过境时会怎样', undefined],
  ['静脉补钾要注意什么', '静脉补钾必须稀释后慢滴'],
  ['5%葡萄糖是什么溶液', '5%葡萄糖也是等渗溶液'],
])('%s is answered by nothing that is told of another, nor with it: %s', (question, told) => {
  const text =
    '冷锋过境前：暖、晴；过境时：刮风、下雨；过境后：冷、晴\n\n静脉补钾必须稀释后慢滴\n5%葡萄糖也是等渗溶液\n高血压病人每天吃盐不超过6克';
  const [best] = answersTo(question, [{ title: '易错', text, isOwn: true }]).found;
  if (told) expect(best?.sentence).toMatch(new RegExp(`${told}$`));
  else expect(best).toBeUndefined();
});

test('a question in everyday words comes close to what shares most letters with it', () => {
  const first = {
    title: '急救',
    text: '油锅着火要盖上锅盖，隔绝氧气。\n流鼻血时低头捏住鼻翼，不要仰头。\n按压频率每分钟一百次以上。',
  };
  const closest = (asked: string) => {
    const { found, close } = answersTo(asked, [...known, first]);
    return [...found, ...close][0]?.sentence;
  };
  expect(closest('锅里油烧着了咋办')).toContain('盖上锅盖');
  expect(closest('鼻子出血了要不要把头仰起来')).toContain('不要仰头');
  expect(answersTo('手机屏幕碎了怎么修', [...known, first]).found).toEqual([]);
});

test('what is asked for a reason is answered by one', () => {
  const brushes = {
    title: '文房',
    text: `毛笔按笔毫分三大类。
软毫柔软吸墨，名品有长锋羊毫，产在湖州。
硬毫挺健，名品有宣城紫毫，产在宣城。
兼毫软硬适中。
新笔开锋：用温水泡开笔头。
为什么不能用开水：避免笔头的胶化开脱毛。`,
  };
  const told = (...said: string[]) =>
    answersTo(said.at(-1) ?? '', [...known, brushes], said.slice(0, -1))
      .found.map(({ sentence }) => sentence)
      .join('\n');
  expect(told('为啥不能用开水泡')).toContain('脱毛');
});

test('a message may lean on those before it', () => {
  const last = (...said: string[]) =>
    answersTo(said.at(-1) ?? '', known, said.slice(0, -1)).found.map(({ sentence }) => sentence);
  expect(last('管制是多久', '那拘役呢？')).toEqual(['刑期：拘役的期限是一个月以上六个月以下。']);
  expect(last('什么是动能', '什么是动能定理', '它们有什么区别')).toHaveLength(2);
  expect(last('管制和动能有什么区别', '那拘役呢')).toEqual(['刑期：拘役的期限是一个月以上六个月以下。']);
  expect(last('管制是多久', '举个例子')).toEqual([]);
});

const explained = (context_text: string, user_question = '') =>
  makeExplanation({ source: 'ai_tab', context_text, user_question }, known);

test.each([
  ['过失犯罪都要负刑事责任。（ ）参考答案：错', '**错**'],
  [
    '下列属于物权的有 A.所有权 B.抵押权 C.用益物权 D.财产权 【答案】ABC',
    '**A. 所有权；B. 抵押权；C. 用益物权**',
  ],
  ['已知f(x)=2x+1，求f(3)。答案是7', '**7**'],
  ['求加速度。答案5m/s²', '**5m/s²**'],
  ['属于附加刑的是 A.管制 B.罚金\n故选B。', '**B. 罚金**'],
  ['属于附加刑的是 A.管制 B.罚金\n答案：B 罚金是附加刑。', '**B. 罚金**\n\n罚金是附加刑。'],
  [
    '点A到B的路上，场所是？A 线粒体 B 叶绿体 答案：B 解析：叶绿体含有叶绿素。',
    '**B. 叶绿体**\n\n叶绿体含有叶绿素。',
  ],
])('the answer that was pasted along with “%s” is used', (text, right) => {
  expect(explained(text)).toContain(`答案\n\n${right}`);
});

test('a question without its answer is looked up by its stem, and one without a reason, too', () => {
  const options = '\nA. 一个月以上六个月以下\nB. 三个月以上二年以下';
  expect(explained(`拘役的期限是（　）${options}`)).toContain(
    '- 刑期：拘役的期限是一个月以上六个月以下。（《民法总则》）',
  );
  expect(explained(`管制的期限是（　）${options}\n答案：B`)).toContain(
    '管制的期限是三个月以上二年以下。（《',
  );
  const context_text = '根部吸收水分最活跃的是（ ）A.根冠 B.根毛区 答案：B';
  const explain = (known: Known[]) => makeExplanation({ source: 'ai_tab', context_text }, known);
  expect(explain([])).toContain('无从核对');
});

const NURSING = `压疮
分期：
1. 淤血红润期：红肿热痛，皮肤没破
2. 炎性浸润期：紫红、硬结、有水疱
3. 浅度溃疡期：水疱破了，有渗出液
预防：2h翻身一次

发热程度（口温）
低热 37.3~38.0
中等热 38.1~39.0
高热 39.1~41.0

刑法
主刑：管制 拘役 有期 无期 死刑
附加刑：罚金 剥夺政治权利 没收财产

保修期
防水：5年
装修：2年`;
test.each([
  ['压疮分几期', /（3）浅度溃疡期/],
  ['附加刑有哪些', /附加刑：罚金 剥夺政治权利 没收财产$/],
  ['口温39.5是什么热', /高热 39.1~41.0$/],
])('%s is answered by the list or the line that it names: %s', (asked, told) => {
  const [best] = answersTo(asked, [{ title: '笔记', text: NURSING, isOwn: true }]).found;
  expect(best?.sentence).toMatch(told);
});

test.each([
  [
    '骶尾部皮肤呈紫红色，触之有硬结，属于 A.淤血红润期 B.炎性浸润期 C.浅度溃疡期 答案：B',
    '炎性浸润期：紫红、硬结、有水疱（《',
    '- **A. 淤血红润期**：红肿热痛，皮肤没破',
  ],
  ['屋面防水工程的最低保修期限是 A.2年 B.5年 答案：B', '防水：5年', '装修：2年'],
  ['每隔____小时协助病人翻身 答案：2', '2h翻身一次（《', ''],
  ['没收财产属于 A.主刑 B.附加刑 答案：B', '附加刑：罚金', '- **A. 主刑**：管制 拘役'],
  ['劳动仲裁的时效是 A.1年 B.2年 答案：B', '无从核对', ''],
])('notes tell why the answer to “%s” is right, and what the others are', (context_text, why, other) => {
  const notes = [{ title: '笔记', text: NURSING, isOwn: true }];
  const told = makeExplanation({ source: 'ai_tab', context_text }, notes);
  expect(told).toContain(why);
  expect(told).toContain(other);
});

const PERIOD = '管制的期限是（　）A.三个月以上二年以下 B.一个月以上六个月以下 C.五年';
test.each([
  [`${PERIOD} 答案：A`, '## 正确答案'],
  [`${PERIOD} 答案：B`, '请和题目给的答案对照'],
  ['鲸是 A.鱼 B.哺乳动物 答案：A 解析：鲸用肺呼吸，故选B。', '## 题目给的答案'],

  ['管制的期限是多久 答案：五年', '请和题目给的答案对照：\n\n刑期：管制的期限是三个月以上二年以下'],
  ['1+1等于几 A.1 B.2 C.3 答案：C', '无从核对'],
])('an answer isn’t defended where nothing speaks for it: %s', (text, told) => {
  expect(explained(text)).toContain(told);
});

test('a wrong answer that somebody typed is held against what notes say of the question', () => {
  const notes = [
    { title: '地理', text: '# 地理\n最大的盆地是塔里木盆地，海拔最高的盆地是柴达木盆地', isOwn: true },
  ];
  const explained = (answer: string) =>
    makeExplanation(
      { source: 'ai_tab', context_text: `我国海拔最高的盆地是 A.塔里木盆地 B.柴达木盆地 答案：${answer}` },
      notes,
    );
  expect(explained('A')).toContain('请和题目给的答案对照');
  expect(explained('B')).toContain('## 正确答案');
});

test('notes that rule out another answer speak for none', () => {
  const notes = [{ title: '存货', text: '一般纳税人的增值税不得计入存货成本。' }];
  const context_text = '应计入存货成本的是 A.增值税 B.运输费 答案：B';
  expect(makeExplanation({ source: 'ai_tab', context_text }, notes)).not.toContain('对不上');
});

test('an option that is an amount is told of only by that amount', () => {
  const told = explained('成本是多少 A.600 B.1 600 C.20 答案：B 解析：料120元，工1 480元，共1 600元。');
  expect(told).not.toContain('错在哪里');
});

test('each question of a photo is looked up by itself', () => {
  const photo =
    '12. 拘役的期限是（ ）\nA. 一个月以上六个月以下\nB. 两年\n13. 管制的期限是（ ）\nA. 两年\nB. 三个月以上二年以下';
  expect(explained(photo)).toMatch(
    /第 1 题[^#]+## 你的资料里这样说\n\n- 刑期：拘役[^#]+## 第 2 题[^#]+## 你的资料里这样说\n\n- 刑期：管制/,
  );
});

const OXYGEN = '患者，男，68岁，慢性阻塞性肺疾病15年。适宜的吸氧方式是';
test.each([
  ['为什么要低流量', '靠低氧刺激呼吸'],
  ['为什么不能用', '**B'],
])('“%s” goes on about the question that is explained', (user_question, told) => {
  const question_bank_context = {
    question: OXYGEN,
    options: ['高流量吸氧', '低流量持续吸氧'].map((text, at) => ({
      label: 'AB'[at] ?? '',
      text,
      image_url: null,
    })),
    answer: 'B',
    explanation: '',
  } as QuestionBankQaContext;
  const notes = 'COPD：低流量 持续吸氧 1-2L/min（CO2潴留，靠低氧刺激呼吸）\n洋地黄：不能与钙剂同用';
  const known = [
    { title: '内科', text: notes },
    {
      title: '同一张卷子',
      text: `1. ${OXYGEN}\nA. 高流量吸氧\nB. 低流量持续吸氧\n答案：B\n2. 肝性脑病禁用\nA. 肥皂水\nB. 盐水\n答案：A`,
    },
  ];
  const text = makeExplanation({ source: 'question_bank', question_bank_context, user_question }, known);
  expect(text.split('## 你的提问')[1]).toContain(told);
  expect(text).not.toContain('同一张卷子');
});

test('what alone speaks of somebody answers what is asked of them', () => {
  const text = '# 学习理论\n苛勒 顿悟说\n裴斯泰洛齐：最早提出“教育心理学化”\n洛克：白板说，《教育漫话》';
  const ask = (asked: string) => answersTo(asked, [{ title: '笔记', text, isOwn: true }]).found[0]?.sentence;
  expect(ask('苛勒提出了哪些理论')).toContain('顿悟说');
  expect(ask('谁提出的白板说')).toContain('洛克');
});

test('what has points below it is answered, and told apart, with these', () => {
  const text =
    '# 近代史\n1842.8 《南京条约》 = 第一个不平等条约\n- 割香港岛\n- 赔款 2100万银元\n\n1895.4《马关条约》 李鸿章\n- 割台湾\n- 赔 2亿两白银';
  const found = answersTo('南京条约和马关条约有啥不一样', [{ title: '笔记', text, isOwn: true }]).found;
  expect(found.map(({ sentence }) => sentence)).toEqual([
    expect.stringMatching(/南京条约.*割香港岛/),
    expect.stringMatching(/马关条约.*割台湾/),
  ]);
});

test('a worked example answers whoever asks for its amounts', () => {
  const text = '每分钟滴数=液体总量×点滴系数÷分钟数\n例：1000ml液体，点滴系数20，8小时输完，每分钟约42滴。';
  const [found] = answersTo('1000ml液体8小时输完滴速多少', [{ title: '输液', text }]).found;
  expect(found?.sentence).toContain('42滴');
});

test('a question about one option isn’t answered by what is said of another, nor without any source', () => {
  const text =
    '对于没有造成损害的中止犯，（　）A.可以从轻处罚 B.应当减轻处罚 C.应当免除处罚 答案：C 解析：第二十四条。造成损害的，应当减轻处罚。';
  expect(explained(text, '为什么不是可以从轻处罚？')).toMatch(/”\n\n\*\*C\. 应当免除处罚\*\*/);
  expect(() => explained('解方程 x²-5x+6=0')).toThrow('没有能回答这道题的内容');
});

test('a card on a gap tells its sentence once', () => {
  const sentence = '对处分决定不服的，申诉期限为三十日。';
  const asked = [
    { question: sentence.replace('三十日', '＿＿＿＿'), answer: `三十日\n\n${sentence}`, why: '' },
  ];
  expect(answersTo('申诉期限是多久', [{ title: '卡片', text: '', asked }]).found).toEqual([
    { title: '卡片', sentence },
  ]);
});

const NOTES = `洋务运动
军事工业：江南制造总局、福州船政局
口号前期是“自强”。
结果：甲午战争中全军覆没，标志着洋务运动破产。
根本原因是没有触动封建制度。
局限：只学技术，不学制度。`;
const KINDS = `记忆分三种
感觉记忆：时间极短
短时记忆：一分钟以内
长时记忆：一分钟以上
云层有保温作用
所以阴天的晚上更暖和`;
test.each([
  ['洋务运动为什么失败', '没有触动封建制度'],
  ['洋务运动有什么不足', '只学技术'],
  ['记忆有哪几种', '（3）长时记忆'],
  ['感觉记忆和短时记忆的区别', '时间极短'],
])('%s is answered by what notes head so, list or stand before it: %s', (question, told) => {
  const known = [
    { title: '近代史', text: NOTES },
    { title: '杂记', text: KINDS },
  ];
  expect(answersTo(question, known).found[0]?.sentence).toContain(told);
});

const UNMARKED = `白粉病：叶子上一层白粉。
症状：先是小白点，后来叶子卷起来。
防治：剪掉病叶，喷三唑酮。
介壳虫：一粒一粒趴在茎上。
症状：叶子发黄，摸着黏手。
防治：用牙签刮掉。

【洋务运动】1861年开始
军事工业：江南制造总局
失败的原因：只学技术
【戊戌变法】1898年
光绪帝支持，想学西方的制度

遗忘的原因有三种说法。
衰退说，痕迹慢慢变弱。
干扰说，先学的和后学的互相干扰。
压抑说，痛苦的经历被压下去。
艾宾浩斯发现遗忘先快后慢。

管理有两个职能。计划，定目标。控制，有偏差就改。`;
test.each([
  ['介壳虫怎么防治', /^介壳虫：防治：用牙签刮掉。$/],
  ['白粉病有什么症状', /^白粉病：症状：先是小白点/],
  ['洋务运动和戊戌变法差在哪', /只学技术.*\n.*西方的制度/],
  ['遗忘的原因有哪几种说法', /（1）衰退说.*（3）压抑说[^（]*$/],
  ['管理有哪两个职能', /计划.*控制/],
])('%s is answered by all that stands behind that without a mark: %s', (asked, told) => {
  const { found } = answersTo(asked, [{ title: '笔记', text: UNMARKED, isOwn: true }]);
  expect(found.map(({ sentence }) => sentence).join('\n')).toMatch(told);
});

const RULES = {
  title: '处方药',
  text: `处方管理
一般处方不超过7日用量
急诊处方不超过3日用量
普通处方 白色
急诊处方 淡黄色
哥伦布 1492年到美洲 西班牙王室出钱
联合游戏：一起玩，但是没有分工。
合作游戏：有共同目标，有分工。
支票：见票即付，提示付款期10天。
签发空头支票，罚票面金额5%。
肾上腺素：过敏性休克首选
氨氯地平半衰期为35～50小时。
左氨氯地平是氨氯地平的左旋体，常用剂量为2.5mg。`,
};
test.each([
  ['急诊处方最多开几天', '不超过3日', true],
  ['急诊处方最多开几天 / 那一般的呢', '不超过7日', true],
  ['哥伦布是哪年到的美洲 / 谁给他出的钱', '西班牙王室', false],
  ['联合游戏跟合作游戏差在哪', '没有分工', true],
  ['处方能涂改吗', '处方', false],
  ['去甲肾上腺素什么时候用', '', false],

  ['左氨氯地平常用剂量是多少', '2.5mg', true],
  ['急诊处方最多开几天 / 什么是红处方', '处方', false],
])('“%s” finds “%s”, and says whether that surely answers it', (asked, told, isSure) => {
  const said = asked.split(' / ');
  const { found, close } = answersTo(said.at(-1) ?? '', [RULES], said.slice(0, -1));
  expect(found.length > 0).toBe(isSure);
  expect((isSure ? found : close).map(({ sentence }) => sentence).join('\n')).toContain(told);
});

test.each([
  ['备孕什么时候开始吃叶酸', '孕前3个月'],
  ['听证谁出钱', '行政机关'],
  ['应县木塔什么时候建的', '辽代'],
  ['健康证多久办一次', '每年'],
  ['痛风病人什么时候吃药', undefined],
])(
  '%s is surely answered by %s, though no number, no name or not its first word stands there',
  (asked, told) => {
    const text =
      '杂记\n\n叶酸：预防胎儿畸形，孕前3个月就要开始补\n听证费用由行政机关承担，当事人不交钱\n应县木塔建于辽代，是现存最高的木塔\n健康证每年体检后换发';
    const [best] = answersTo(asked, [{ title: '杂记', text, isOwn: true }]).found;
    if (told) expect(best?.sentence).toContain(told);
    else expect(best).toBeUndefined();
  },
);

test('a chat answers with what is sure in it, and never with what others put right', () => {
  const text =
    '小胖 21:03\n本初子午线是180度\n\n周婷 21:04\n不对 0度\n\n小胖 21:05\n哦哦\n\n周婷 21:06\n赤道是最长的纬线';
  const told = (question: string) =>
    answersTo(question, [{ title: '群聊', text }]).found.map(({ sentence }) => sentence);
  expect(told('本初子午线是多少度')).toEqual([]);
  expect(told('最长的纬线是什么')).toEqual(['赤道是最长的纬线']);
});

const ALIKE = {
  title: '分类分级',
  text: `| 类别 | 燃烧物 | 举例 |
| --- | --- | --- |
| B类火灾 | 液体 | 汽油 |
| D类火灾 | 金属 | 钾、钠 |
| F类火灾 | 烹饪物 | 动植物油 |

Ⅰ型超敏反应：速发型，IgE介导
Ⅱ型超敏反应：细胞毒型，IgG介导

甲级防火门：耐火时间不少于1.5小时
乙级防火门：耐火时间不少于1小时

第37条 劳动者提前三十日书面通知，可以解除合同。
第38条 单位没发工资的，劳动者可以马上解除合同。`,
};
test.each([
  ['F类火灾是什么', /^F类[^A-E]+$/],
  ['D类火灾有哪些', /^D类[^A-CEF]+$/],
  ['G类火灾是什么', undefined],
  ['二型超敏反应是什么', /^Ⅱ型.+$/],
  ['Ⅲ型超敏反应是什么', undefined],
  ['乙级防火门耐火多久', /^乙级.+$/],
  ['丙级防火门耐火多久', undefined],
  ['38条讲的是什么', /^第38条.+$/],
  ['39条讲的是什么', undefined],
])('“%s” asks for one of several that are called alike', (asked, told) => {
  const found = answersTo(asked, [ALIKE]).found.map(({ sentence }) => sentence);
  if (told) expect(found.join('\n')).toMatch(told);
  else expect(found).toEqual([]);
});

const SAFETY = {
  title: '电工安全',
  isOwn: true,
  text: `事故等级（按死亡人数）
- 特别重大：30人以上
- 重大：10人以上30人以下
- 较大：3人以上10人以下
- 一般：3人以下

急救
- 没呼吸没心跳：心肺复苏，按30下吹2口
- 触电：先断电，再用干木棍挑开电线

漏电保护器动作电流：30mA
10kV安全距离：0.7m
35kV安全距离：1m
i++先用后加
安全色里黄色表示警告`,
};
const CHAT = {
  title: '群聊',
  text: `小雨 21:03
阿司匹林肠溶片要饭前吃，这个老师讲了三遍
大刘 21:12
青霉素过敏休克呢
小雨 21:12
首选肾上腺素
大刘 21:13
记住了
小雨 21:14
8岁以下不能用四环素，牙会黄`,
};
const PAPER = {
  title: '化学卷',
  text: `1．下列做法不正确的是（ ）
A．稀释浓硫酸时把水倒入浓硫酸中
B．用灯帽盖灭酒精灯
2．空气中体积分数最大的气体是（ ）
A．氧气
B．氮气
3．煤气泄漏时应立即打开排气扇。（ ）
参考答案
1．A 2．B 3．×`,
};
test.each([
  ['35千伏安全距离是多少', /1m$/],

  ['漏电保护器动作电流是多少 / 安全色里黄色表示什么', /警告$/],
  ['触电了第一步干嘛 / 头孢和酒隔多久', undefined],

  ['青霉素过敏休克先打什么', /首选肾上腺素$/],
  ['小孩几岁前不能吃四环素 / 吃了头孢多久能喝酒', undefined],
  ['怎么稀释浓硫酸', undefined],
  ['煤气泄漏能开排气扇吗', /是错误的说法/],
])('“%s” is told only what surely answers it', (asked, told) => {
  const said = asked.split(' / ');
  const { found } = answersTo(said.at(-1) ?? '', [SAFETY, CHAT, PAPER], said.slice(0, -1));
  if (told) expect(found[0]?.sentence).toMatch(told);
  else expect(found).toEqual([]);
});

const TERSE = {
  title: '随手记',
  isOwn: true,
  text: `【内科】
GU：餐后0.5~1h痛
DU：空腹痛、夜间痛
AMI：最突出的症状是疼痛
【妇产】这块最差
产后出血：24h内>500ml
硫酸镁中毒最先出现膝反射消失。用药前：尿量≥25ml/h。解药10%葡萄糖酸钙
【儿科】
前囟 1~1.5岁闭合(新书说最晚2岁?? 问老师)
【化学】
八大行星 水金地火木土天海
太阳大气 光球层(黑子) 色球层(耀斑)
2Na2O2+2H2O=4NaOH+O2↑
Na2O2 1mol和水反应转移1mol电子
Fe3+检验 KSCN→变红   Fe2+检验：先加KSCN不变色 再加氯水变红
胰岛素由两条肽链组成
端口 HTTP 80
SSH 22
 | 项目 | Na2CO3 | NaHCO3 |
 | 俗名 | 纯碱 | 小苏打 |
 | 热稳定性 | 稳定 | 受热易分解 |
 | 与盐酸 | 慢 | 快 |`,
};
test.each([
  ['GU和DU疼痛的区别', /GU：餐后.*\n.*DU：空腹痛[^\n]*$/],
  ['碳酸钠和碳酸氢钠有什么区别', /Na2CO3：.*热稳定性 稳定.*\n.*NaHCO3：.*受热易分解/],
  ['硫酸镁的解药是什么', /葡萄糖酸钙/],
  ['前囟什么时候闭合', /1~1\.5岁闭合.*2岁\?\?/],
  ['怎么检验Fe2+', /Fe2\+检验：先加/],
  ['过氧化钠和水反应的方程式', /4NaOH/],
  ['太阳大气有哪几层', /^(?!.*行星).*光球层/],
  ['ssh端口是多少', /^(?!.*HTTP)/],
  ['血红蛋白由几条肽链组成', /^$/],
])('%s is answered from terse notes by %s', (asked, told) => {
  const { found } = answersTo(asked, [TERSE]);
  expect(found.map(({ sentence }) => sentence).join('\n')).toMatch(told);
});

test('all below a heading tells of its subject, whatever it says', () => {
  const told = toldOf('妇产科', [TERSE]).map(({ sentence }) => sentence);
  expect(told.join()).toMatch(/产后出血.*硫酸镁/);
  expect(told.join()).not.toMatch(/空腹痛|前囟/);
});

test('whoever asks why an option is wrong is told what it is, and what is right', () => {
  const context_text = '太阳黑子出现在 A.光球层 B.色球层 答案：A';
  const user_question = '色球层为什么不对？耀斑在哪一层？';
  const text = makeExplanation({ source: 'ai_tab', context_text, user_question }, [TERSE]);
  expect(text.split('## 你的提问')[1]).toMatch(
    /色球层\(耀斑\)\n\n对的是 \*\*A\. 光球层\*\*（光球层\(黑子\)）/,
  );
});

const RULES_OF_BUILDING: Known[] = [
  {
    title: '法规笔记',
    isOwn: true,
    text: `法规笔记
一、施工许可
3个月内开工 延期2次 每次≤3个月
二、劳动
试用期 合同3月~不满1年≤1个月 1年~不满3年≤2个月 3年以上≤6个月
试用期工资≥约定工资80%`,
  },
  {
    title: '模拟卷',
    text: '',
    asked: [
      { question: '建设单位应当自领取施工许可证之日起（ ）内开工。', answer: '3个月', why: '' },
      { question: '自招标文件发出之日起至投标文件截止之日止，最短（ ）。', answer: '20日', why: '' },
    ],
  },
];
test('notes explain an answer before other questions do, and what only has a word of an option in it explains none', () => {
  const explained = (question: string, options: string[], answer: string) => {
    const labels = options.map((text, at) => ({ label: 'ABCD'[at] ?? '', text }));
    const question_bank_context = { question, options: labels, answer, explanation: '' };
    return makeExplanation(
      { source: 'question_bank', question_bank_context } as Parameters<typeof makeExplanation>[0],
      RULES_OF_BUILDING,
    );
  };
  const trial = explained(
    '某劳动合同期限为2年，试用期最长不得超过（ ）。',
    ['1个月', '2个月', '3个月', '6个月'],
    'B',
  );
  expect(trial).toMatch(/1年~不满3年≤2个月.*《法规笔记》/);
  expect(trial).toContain('**D. 6个月**：3年以上≤6个月');
  expect(trial).not.toContain('施工许可证');
  const offer = explained('下列文书中，属于要约的是（ ）。', ['招标公告', '投标文件'], 'B');
  expect(offer).not.toContain('20日');
});

const OF_MANY: Known[] = [
  {
    title: '生理学笔记',
    isOwn: true,
    text: `# 生理学 期末复习
考试：2027.1.14 重点 2、4章
## 尿
肾糖阈：180 mg/100ml
葡萄糖重吸收部位：近端小管
糖尿病多尿的机制 = 渗透性利尿
还没背：尿浓缩机制，周末补`,
  },
  {
    title: '民法笔记',
    isOwn: true,
    text: `第四章 诉讼时效
普通3年，自权利人知道权利受到损害之日起计算
最长20年，自权利受到损害之日起
中止：最后6个月内，不可抗力→原因消除之日起满6个月，时效期间届满
第六章 合同
保证期间没约定或约定不明→主债务履行期限届满之日起6个月
租赁期限不得超过20年，超过部分无效
第七章 继承
受遗赠人知道受遗赠后60日内表示接受，到期没表示→视为放弃
第八章 自然人
民事行为能力
完全：18周岁以上的成年人
限制：8周岁以上的未成年人
无：不满8周岁`,
  },
  {
    title: '安全师笔记',
    isOwn: true,
    text: `事故等级(死/重伤/钱)
重大 10 50 5000万
较大 3 10 1000万
特种作业证 6年 3年一审
问一下老李 罐车的检验几年`,
  },
  {
    title: '历史和药理',
    isOwn: true,
    text: `别嘌醇急性期不要刚开始用
第二次鸦片战争 1856-1860 英法联军,1860年火烧圆明园
《马关条约》1895
1936.12.12 西安事变`,
  },
  {
    title: '练习卷',
    text: '',
    asked: [
      { question: '某运输公司发生事故，造成5人死亡，该事故属于（ ）。', answer: '较大事故', why: '' },
      { question: '存货成本200万元，可变现净值180万元，应计提跌价准备（ ）。', answer: '20万元', why: '' },
    ],
  },
];
test.each([
  ['我哪天考生理', '2027.1.14'],
  ['我哪天考生化', undefined],
  ['租房合同能签30年吗', '不得超过20年'],
  ['受遗赠人没表示是不是放弃', '视为放弃'],
  ['继承人没表示是不是放弃', undefined],
  ['某运输公司造成5人死亡属于什么事故', '属于较大事故'],
  ['死10个人是重大还是较大', undefined],
  ['死亡3人是什么事故', undefined],
  ['存货成本500万，可变现净值430万，要计提多少跌价准备', undefined],
  ['第二次鸦片战争烧圆明园的是谁', '英法联军'],
  ['西安事变是谁发动的', undefined],
  ['马关条约赔了多少钱', undefined],
  ['急性期用什么药', undefined],
  // What is still to be learnt comes close, and answers nothing.
  ['尿浓缩机制是什么', undefined],
  ['罐车检验几年一次', undefined],
])('“%s” is answered by what holds for that, and by no other case: %s', (asked, told) => {
  const [best] = answersTo(asked, OF_MANY).found;
  if (told) expect(best?.sentence).toContain(told);
  else expect(best).toBeUndefined();
});

test.each([
  [
    '甲向乙借款10万元,约定2022年3月1日还款。乙一直没有催要,诉讼时效期间何时届满? A.2024年3月1日 B.2025年3月1日 C.2042年3月1日 答案：B',
    /对照：\n\n诉讼时效：普通3年/,
  ],
  [
    '下列哪一主体属于限制民事行为能力人? A.7岁的小明 B.10岁的小红 C.不能辨认自己行为的老王 答案：B',
    /限制：8周岁以上的未成年人（/,
  ],
  ['特种作业操作证有效期为( )年。 A.2 B.3 C.6 答案：C', /特种作业证 6年/],
  ['拘役的期限为____以上____以下。 答案：1个月；6个月', /无从核对/],
  ['诉讼时效期间为____年。 答案：三', /正确答案[^普]*三[^普]*普通3年/],
  // Another rule with the same amount tells nothing of it.
  ['有权在判决书送达之日起（ ）年内申请再审。 A.5 B.6 答案：B', /无从核对/],
])('a case is explained by the rule for what it asks in the end: %s', (context_text, why) => {
  expect(makeExplanation({ source: 'ai_tab', context_text }, OF_MANY)).toMatch(why);
});
