/*
 * Pairs of typed answers and answer keys pin down when two texts count as the same. Both sides are
 * reduced to one plain form, and where that isn't enough, the question's words around its gaps
 * decide about units, names and order. The rows that expect false matter as much as the others:
 * they keep a looser rule from letting through another number, unit or order. The reduction runs
 * in steps that feed each other, so a change to one pattern can break a row that seems to have
 * nothing to do with it.
 */
import { expect, test } from 'vitest';
import { getQuizCorrectIndex, isNearAnswer, isRightAnswer } from './answers';

test('typed answers are compared without spaces and capitals', () => {
  expect(isRightAnswer(' A b\t\u3000C\n', ['abc'])).toBe(true);
});

// A single letter from A to F is taken as a place before the options' texts are looked at, so the
// options here are F and G: "F" would give 5, while "G" is found as a text at 1. The place isn't
// held against the number of options: " C " gives 2 although there are only two.
test.each([
  [2, 2],
  ['b', 1],
  [' C ', 2],
  ['3', 3],
  ['G', 1],
  ['H', -1],
  [undefined, -1],
])('the answer %s is option %i', (answer, place) => {
  expect(getQuizCorrectIndex({ answer, options: ['F', 'G'] })).toBe(place);
});

test.each([
  '3∶1 3:1 3：1 3比1',
  '2×5 2*5 2x5 2✕5',
  '-5 −5 –5 －5 ‐5',
  '1～2 1~2 1-2 1—2',
  '37℃ 37°C 37度 37˚C',
  '½ 1/2 1∕2 １／２',
  "30°15′ 30°15' 30º15’",
  '卡尔·马克思 卡尔•马克思 卡尔・马克思',
  'x≥2 x>=2 x≧2 X＞＝2',
  'SO₄²⁻ SO42- SO4^2-',
  'CuSO₄·5H₂O CuSO4•5H2O CuSO4.5H2O',
])('as a book prints it, and as it is typed: %s', (written) => {
  const ways = written.split(' ');
  // Each spelling serves once as the key for the whole row, so the rules must work in both
  // directions. Filtering instead of expecting true makes a failure name the spellings that were
  // refused.
  for (const answer of ways) expect(ways.filter((typed) => !isRightAnswer(typed, [answer]))).toEqual([]);
});

/**
 * 和 alone between the gaps would allow either order; 分别 forbids it, which is why "f(2)、f(1)" is
 * refused here.
 */
const RATIOS = '测交后代与自交后代之比分别为____和____。';
/**
 * What stands between these gaps is more than a joining word, so the figures must keep their
 * order, and names typed beside them must fit their own gap.
 */
const HYDRANTS = '消火栓的半径不应大于____m，间距不应大于____m。';
// "340米/分钟" becomes "340m/min" and so differs from "340m/s"; "40万" becomes 400000 and is no 40
// with a unit. "12月4日" loses the 月 and 日 that follow the gaps and is left as "12,4", just like its
// key. Genes are checked before capitals are dropped, or "aabb" would equal "AaBb".
test.each([
  ['40至60滴', '40-60', '成人输液每分钟多少滴？', true],
  ['7天', '七日', '听证的几日前通知当事人？', true],
  ['40万', '40', '有多少人？', false],
  ['0.750', '0.75', '', true],
  ['两', '二', '不超过＿＿＿＿年', true],
  ['3千元', '三千元', '', true],
  ['百分之二十', '20%', '', true],
  ['30公里/小时', '30km/h', '', true],
  ['340米/分钟', '340m/s', '', false],
  ['费用偏差', '费用偏差CV', '', true],
  ['1.96', 'z=1.96', '', true],
  ['一千二百', '1200', '', true],
  ['一九四九年', '1949', '', true],
  ['三四百', '四百', '', false],
  ['a*b', 'a×b', '', true],
  ['H₂O', 'H2O', '', true],
  ['足球 篮球 排球', '篮球、足球、排球', '三大球是____。', true],
  ['B、A', 'A、B', '按先后顺序排列：____', false],
  ['脱氧核糖、磷酸', '磷酸、脱氧核糖', '由____和____交替连接构成', true],
  ['运算器和控制器', '运算器、控制器', 'CPU包括____。', true],
  ['ctrl C', 'Ctrl+C', '复制用____。', true],
  ['1024字节', '1024', '1KB等于____B。', true],
  ['唐朝 陆羽', '唐;陆羽', '《茶经》的作者是____代的____。', true],
  ['唐代,陆羽', '唐;陆羽', '《茶经》的作者是____代的____。', true],
  ['陆羽 唐', '唐;陆羽', '《茶经》的作者是____代的____。', false],
  ['3克', '3', '称取茶样____克。', true],
  ['13克', '3', '称取茶样____克。', false],
  ['审评顺序', '审评顺序为', '____：先看汤色。', true],
  ['等长', '等长（静力性）', '平板支撑时腹部肌肉做的是____收缩。', true],
  ['当期损益（管理费用）', '管理费用', '中介费用应计入____。', true],
  ['管理费用（当期损益）', '管理费用', '中介费用应计入____。', true],
  ['销售费用（不是管理费用）', '管理费用', '中介费用应计入____。', false],
  ['静力性收缩', '等长（静力性）', '平板支撑时腹部肌肉做的是____收缩。', true],
  ['一年', '1（一）', '仲裁时效为____年。', true],
  ['1', '1（一）', '仲裁时效为____年。', true],
  ['11', '1（一）', '仲裁时效为____年。', false],
  ['1', '1年（一年）', '仲裁时效为____年。', true],
  ['脱氧核糖核酸', 'DNA（脱氧核糖核酸）', '细胞的遗传物质是____。', true],
  ['半个波长', 'λ/2(半个波长)', '相邻两个波节的距离是____。', true],
  ['λ/2', 'λ/2(半个波长)', '相邻两个波节的距离是____。', true],
  ['不是匀速', '加速（不是匀速）', '物体做____运动。', false],
  ['广州、北京', '北京、广州', '珠江和北海分别在____和____', false],
  ['to seeing', 'seeing', "I'm looking forward to ____ you.", false],
  ['mbarrassed', 'embarrassed', 'He felt e________.', true],
  ['took', 'took / should take', 'I suggested that he ____ a rest.', true],
  ['take', 'took / should take', 'I suggested that he ____ a rest.', false],
  ['km', 'km/h', '速度的单位是____。', false],
  ['0.5mol 1mol', '0.5　1', '含____ mol，即____ mol', true],
  ['0.5mol 2mol', '0.5　1', '含____ mol，即____ mol', false],
  ['12月4日', '12　4', '每年的____月____日是国家宪法日。', true],
  ['4月12日', '12　4', '每年的____月____日是国家宪法日。', false],
  ['150和120', '150、120', HYDRANTS, true],
  ['150米和120米', '150、120', HYDRANTS, true],
  ['半径150,间距120', '150、120', HYDRANTS, true],
  ['半径 150，间距 120', '150、120', HYDRANTS, true],
  ['120和150', '150、120', HYDRANTS, false],
  ['间距150，半径120', '150、120', HYDRANTS, false],
  ['150', '150、120', HYDRANTS, false],
  ['15和20', '15、20', '半径和间距各是多少？', true],
  ['不150', '150', '半径不应大于____m', false],
  ['电流2', '2', '电流是3A，电压是____V', false],
  ['DNA和RNA', 'RNA、DNA', '核酸包括____。', true],
  ['14天', '14', '拆模不少于____d', true],
  ['28d', '28日', '', true],
  ['2个小时', '两小时', '', true],
  ['1×10^-14', '1.0×10-14', '', true],
  ['1×10^-14', '1.0×10^{-14}', '', true],
  ['1×10^-13', '1.0×10-14', '', false],
  ['明成祖', '后来明成祖', '', true],
  ['25℃', '25 °C', '', true],
  ['2小时', '两小时', '', true],
  ['100平方米', '100 m²', '', true],
  ['2.5米', '2.5m²', '', false],
  ['3×10^8m/s', '3×10⁸ m/s', '光速是____', true],
  ['10⁸', '108', '', false],
  ['1.2万元', '12,000 元', '', true],
  ['1,000元，3,000元', '1000元、3000元', '处____以上____以下罚款', true],
  ['1000 3000', '1,000；3,000', '处____元以上____元以下罚款', true],
  ['3000', '3000元', '最高罚款多少元？', true],
  ['100㎡', '100', '面积是多少？', true],
  ['5m', '5', '长几厘米？', false],
  ['3：1，1：1', '3∶1　1∶1', RATIOS, true],
  ['3:1/1:1', '3∶1　1∶1', RATIOS, true],
  ['3 : 1 1 : 1', '3∶1　1∶1', '', true],
  ['3:1 1:1', '①3∶1②1∶1', RATIOS, true],
  ['(1)3:1 (2)1:1', '3∶1　1∶1', RATIOS, true],
  ['1:1 3:1', '3∶1　1∶1', RATIOS, false],
  ['f(2)、f(1)', 'f(1)、f(2)', RATIOS, false],
  ['②③', '①③', '正确的是____和____。', false],
  ['31 11', '3∶1　1∶1', RATIOS, false],
  ['aabb', 'AaBb', '双杂合子的基因型是____。', false],
  ['XBXB', 'XᴮXᵇ', '携带者的基因型是____。', false],
  ['f(x)', "f'(x)", '', false],
])('%s for %s', (typed, answer, question, isRight) => {
  expect(isRightAnswer(typed, [answer], question)).toBe(isRight);
});

// The shorter text must be found in the longer one, sign by sign and in order, whichever of the
// two was typed. What is left over decides: "19" does no harm, but 非 turns the meaning round. "10"
// is refused beside "100" because it holds no letter.
test.each([
  ['高斯-克吕格投影', '高斯投影', true],
  ['1980西安坐标系', '80西安坐标系', true],
  ['扁率', '椭球扁率', true],
  ['非金属', '金属', false],
  ['静脉', '动脉', false],
  ['10', '100', false],
])('whether %s means %s, its learner may tell: %s', (typed, answer, mayBe) => {
  expect(isNearAnswer(typed, [answer])).toBe(mayBe);
});
