// @vitest-environment node
import { expect, test } from 'vitest';
import { type Picture, pictureOf } from './knowledge-points';

/**
 * The last line holds two sentences and bold marks, so the tests below see that one sentence is
 * quoted alone and without its asterisks.
 */
const NOTES = {
  title: '生物讲义',
  text: '# 光合作用\n光反应发生在类囊体薄膜上。\n暗反应发生在叶绿体**基质**中。光合作用释放氧气。',
};

/** The cards line by line, each as far in as it stands. */
const linesOf = ({ cards }: Picture) =>
  cards.map((card) => card.map(({ text, level }) => '  '.repeat(level) + text));

test('each part of a prompt is a point, with a sentence of the learner’s own where one fits', () => {
  // Two of three parts are told of, which is more than half, so the picture stands and "水" says
  // that nothing was found.
  const picture = pictureOf('光合作用：光反应在哪里，暗反应在哪里，水', [NOTES]);
  expect(picture).toMatchObject({ title: '光合作用', sources: ['生物讲义'] });
  expect(linesOf(picture)).toEqual([
    ['光反应在哪里', '  光反应发生在类囊体薄膜上。'],
    ['暗反应在哪里', '  暗反应发生在叶绿体基质中。'],
    ['水', '  你的资料里还没有讲到'],
  ]);
});

test('the document or section that a prompt names is shown in its own parts', () => {
  const text = '## 场所\n叶绿体是进行光合作用的场所。\n## 产物\n光合作用释放氧气。';
  const picture = pictureOf('把《光合作用讲义》画成一张图', [{ title: '光合作用讲义', text }]);
  expect(picture).toMatchObject({ title: '光合作用讲义', sources: ['光合作用讲义'] });
  expect(linesOf(picture)).toEqual([
    ['场所', '  叶绿体是进行光合作用的场所。'],
    ['产物', '  光合作用释放氧气。'],
  ]);
  expect(linesOf(pictureOf('光合作用', [NOTES])).flat()).toContain('光反应发生在类囊体薄膜上。');
  const book = {
    title: '会计',
    text: '# 第二章 存货\n按成本计量。\n期末盘点。\n# 固定资产\n按年折旧。\n每年复核。',
  };
  // A section is found by its number alone, and by its title even where the prompt gives a number
  // that the text doesn't have.
  for (const [prompt, said] of [
    ['第三章 固定资产', '按年折旧。'],
    ['第二章', '按成本计量。'],
  ] as const)
    expect(linesOf(pictureOf(prompt, [book])).flat()).toContain(said);
});

test('a picture shows the steps that a text lists, and both of what is compared', () => {
  const steps = {
    title: '五步法',
    text: '# 五步法\n顺序很要紧。\n1. 确定对象。\n2. 先画重力。\n3. 再找接触面。',
  };
  expect(linesOf(pictureOf('画一张五步法的图', [steps])).flat()).toEqual([
    '顺序很要紧。',
    '确定对象。',
    '先画重力。',
    '再找接触面。',
  ]);
  const law = { title: '刑法', text: '正当防卫是制止不法侵害的行为。紧急避险是不得已损害较小利益的行为。' };
  const both = pictureOf('正当防卫和紧急避险的区别', [law]);
  // A comparison keeps the whole prompt as its title, while its two sides become the cards.
  expect(both.title).toBe('正当防卫和紧急避险的区别');
  expect(linesOf(both)).toEqual([
    ['正当防卫', '  正当防卫是制止不法侵害的行为。'],
    ['紧急避险', '  紧急避险是不得已损害较小利益的行为。'],
  ]);
});

test('of what is compared, each shows what is said of it alone, and ratios stay whole', () => {
  const rows = '| 植物 | 科 | 花期 |\n|---|---|---|\n| 腊梅 | 蜡梅科 | 冬 |\n| 梅花 | 蔷薇科 | 春 |';
  // The note names both plants, so it may serve neither side; it comes last, as a card without a
  // heading.
  const plants = { title: '植物', text: `${rows}\n\n注意：腊梅和梅花不是一科！` };
  expect(linesOf(pictureOf('腊梅和梅花的区别', [plants]))).toEqual([
    ['腊梅', '  腊梅：科 蜡梅科；花期 冬'],
    ['梅花', '  梅花：科 蔷薇科；花期 春'],
    ['注意：腊梅和梅花不是一科！'],
  ]);
  // The name of one side is part of the other's, so a plain search would give "完全显性" the first
  // line.
  const genes = '不完全显性：F1为双亲的中间型\n完全显性：F1表现与亲本之一相同\n不完全显性的例子：紫茉莉花色';
  expect(linesOf(pictureOf('完全显性和不完全显性的区别', [{ title: '课件', text: genes }]))).toEqual([
    ['完全显性', '  完全显性：F1表现与亲本之一相同'],
    ['不完全显性', '  不完全显性：F1为双亲的中间型'],
  ]);
  // A colon between digits ends no label. If it did, "互补作用 9:7" would be torn into a heading "互补作用
  // 9" and a text "7".
  const ratios = ['互补作用 9:7', '积加作用 9:6:1', '重叠作用 15:1'];
  const text = `基因互作的分离比\n${ratios.map((one) => `- ${one}`).join('\n')}`;
  expect(linesOf(pictureOf('基因互作', [{ title: '课件', text }])).flat()).toEqual(ratios);
});

/**
 * Each cause has a label. Where they are the whole topic, the labels become headings of cards;
 * where they stand below other headings, the lines stay whole.
 */
const CAUSES = [
  '消退说：痕迹逐渐减弱。',
  '干扰说：分为两种。',
  '压抑说：由情绪引起。',
  '提取失败说：找不到线索。',
];
const MEMORY = {
  title: '记忆提纲',
  text: `# 记忆\n## 一、遗忘\n### 原因\n${CAUSES.map((cause) => `- ${cause}`).join('\n')}\n### 规律\n遗忘先快后慢。\n## 二、复习\n复习是对学过的内容再次学习。\n复习要及时。`,
};

test('all that stands under a topic is shown, once and in its order, or the weightiest under every heading', () => {
  expect(linesOf(pictureOf('遗忘的原因', [MEMORY]))).toEqual(
    CAUSES.map((cause) => [cause.replace(/：.*/, ''), `  ${cause.replace(/.*：/, '')}`]),
  );
  expect(linesOf(pictureOf('把《记忆提纲》画成一张图', [MEMORY]))).toEqual([
    ['遗忘', '  原因', ...CAUSES.map((cause) => `    ${cause}`), '  规律', '    遗忘先快后慢。'],
    ['复习', '  复习是对学过的内容再次学习。', '  复习要及时。'],
  ]);
  // The room is for fewer than eight lines. Two points below each heading make nine lines and one
  // makes seven, so a single point is left below each.
  const brief = pictureOf('记忆提纲', [MEMORY], ({ cards }) => cards.flat().length < 8);
  expect(linesOf(brief)).toEqual([
    ['遗忘', '  原因', `    ${CAUSES[0]}`, '  规律', '    遗忘先快后慢。'],
    ['复习', '  复习是对学过的内容再次学习。'],
  ]);
  expect(brief.isBrief).toBe(true);
});

test('short notes tell of a topic, too, under their headings and before the cards that repeat them', () => {
  const notes = {
    title: '护理笔记',
    text: '一、循环\n左心衰 → 肺淤血\n左心衰最早：劳力性呼吸困难\n右心衰 → 水肿\n二、急症\n左心衰可致 心源性休克',
  };
  // This repeats a fact of the notes as a question with its answer, and must not show up beside
  // it.
  const cards = { title: '记忆卡', text: '', asked: [{ question: '左心衰', answer: '肺淤血', why: '' }] };
  expect(linesOf(pictureOf('左心衰', [notes, cards])).flat()).toEqual([
    '循环：左心衰 → 肺淤血',
    '循环：左心衰最早：劳力性呼吸困难',
    '急症：左心衰可致 心源性休克',
  ]);
  // With several parts, the heading over a sentence is left out; for the single topic above, it
  // stands before the sentence.
  expect(linesOf(pictureOf('左心衰、右心衰', [notes]))).toEqual([
    ['左心衰', '  左心衰 → 肺淤血'],
    ['右心衰', '  右心衰 → 水肿'],
  ]);
});

test('a line that leads to a list is a topic, too, and is shown where it says of what', () => {
  // The second topic occurs only within a long sentence that leads to a list, which is no heading;
  // the list's items must come along with it.
  const text = `| 疾病 | 病原体 | 传播 |
|---|---|---|
| 疟疾 | 疟原虫 | 蚊子 |
| 霍乱 | 霍乱弧菌 | 水 |

消费者有权自收到商品之日起七日内退货，并且不需要说明理由，但是下列几类商品除外：
（一）定作的；
（二）易腐的。`;
  const said = (prompt: string) =>
    linesOf(pictureOf(prompt, [{ title: '笔记', text }]))
      .flat()
      .join('');
  expect(said('疟疾')).toMatch(/病原体.*疟原虫.*传播.*蚊子/);
  expect(said('七日内退货')).toMatch(/除外.*定作的.*易腐的/);
});

test('what no text tells of is refused with the reason', () => {
  // The second prompt has a title and seven parts, of which the notes know too few. It has to be
  // refused, not drawn as cards that say nothing was found.
  for (const prompt of ['牛顿第一定律', '水循环：蒸发、输送、降水、径流、下渗、蒸腾、凝结'])
    expect(() => pictureOf(prompt, [NOTES])).toThrow('你的资料里还没有专门讲');
});
