import { expect, test } from 'vitest';
import { textOfTable } from './table';

const rowsOf = (text: string) => text.split('\n').map((row) => row.split('|'));

test.each([
  [
    'names what its cells tell, and leaves empty ones out',
    '刑罚一览||\n刑种|期限|执行机关\n无期徒刑||监狱。\n管制|三个月以上；二年以下|社区',
    '刑罚一览\n无期徒刑的执行机关是监狱。\n管制的期限是三个月以上，二年以下。管制的执行机关是社区。',
  ],
  [
    'tells what several rows share apart from what is a row’s own',
    '器官|膜|功能\n线粒体|双层|呼吸\n叶绿体|双层|光合作用',
    '线粒体的功能是呼吸。线粒体：膜为双层。\n叶绿体的功能是光合作用。叶绿体：膜为双层。',
  ],
  [
    'without headings stands as it is',
    'act|v.|行动\nable|adj.|能\nadd|v.|加',
    'act\tv.\t行动\nable\tadj.\t能\nadd\tv.\t加',
  ],
  [
    'that counts its rows is read without the numbers',
    '序号|问题|答案\n1|甲？|乙\n2|丙？|丁',
    '甲？\t乙\n丙？\t丁',
  ],
  [
    'of words says with each how it sounds and what kind it is',
    '单词|音标|词性|释义|例句\nact|/ækt/|v.|行动|We act.\nable||adj.|能|I am able.',
    'act /ækt/ v.：行动。act的例句：We act。\nable adj.：能。able的例句：I am able。',
  ],
  ['of concepts defines them', '概念|解释\n矿物|指天然形成的固体。', '矿物是指天然形成的固体。'],
  ['of two columns has terms and what they mean', '单词|释义\nact|行动', 'act\t行动'],
  [
    'that compares what heads its columns',
    '|盐酸|硫酸\n气味|刺激性|无\n特性|挥发性|吸水性',
    '盐酸的气味是刺激性。盐酸的特性是挥发性。\n硫酸没有气味。硫酸的特性是吸水性。',
  ],
  [
    'that compares things of a kind',
    '项目|冬季风|夏季风\n源地|西伯利亚|太平洋\n温度|寒冷|温暖',
    '冬季风的源地是西伯利亚。冬季风的温度是寒冷。\n夏季风的源地是太平洋。夏季风的温度是温暖。',
  ],
  [
    'that compares what only a number tells apart',
    '|IPv4|IPv6\n地址长度|32位|128位\n广播|有|没有',
    'IPv4的地址长度是32位。IPv4有广播。\nIPv6的地址长度是128位。IPv6没有广播。',
  ],
  [
    'in English',
    'Country|Capital|People\nFrance|Paris|68 million',
    'France: Capital: Paris, People: 68 million.',
  ],
  [
    'below notes, with rows that only a number begins',
    'Flowers|||\nmeasured|by hand||\nWidth|Length|Kind|Leaf\n3.5|1.4|iris|long\n2|1|rose|oval',
    'Flowers\nmeasured\tby hand\nWidth 3.5: Length: 1.4, Kind: iris, Leaf: long.\nWidth 2: Length: 1, Kind: rose, Leaf: oval.',
  ],
  [
    'that answers yes or no',
    '细胞|细胞壁|能否光合作用|形状\n植物细胞|有|能|方\n动物细胞|无|不能|圆',
    '植物细胞有细胞壁。植物细胞能光合作用。植物细胞的形状是方。\n动物细胞没有细胞壁。动物细胞不能光合作用。动物细胞的形状是圆。',
  ],
  [
    'that tells what holds when',
    '指示剂|酸性|碱性\n石蕊|红色|蓝色\n酚酞|无色|红色',
    '石蕊：酸性时为红色，碱性时为蓝色。\n酚酞：酸性时为无色，碱性时为红色。',
  ],
  [
    'that tells in Chinese what stands below other letters',
    '病|CT|MRI\n硬膜下血肿|新月形|高信号\n脑梗死|低密度|异常',
    '硬膜下血肿：CT：新月形，MRI：高信号。\n脑梗死：CT：低密度，MRI：异常。',
  ],
  [
    'of many codes tells each row at once',
    '区域|年|月|日|时|周|纪元\n英语|Y|M|D|H|A|G\n德语|J||T|||',
    '英语，年为Y，月为M，日为D，时为H，周为A，纪元为G。\n德语，年为J，日为T。',
  ],
  [
    'whose first row is like the others has no heading',
    '甲液|5mL|红\n乙液|20mL|蓝\n丙液|12mL|绿',
    '甲液\t5mL\t红\n乙液\t20mL\t蓝\n丙液\t12mL\t绿',
  ],
])('a table %s', (_, table, text) => {
  expect(textOfTable(rowsOf(table))).toBe(text);
});

test('a table of two columns with a heading says of what its cells tell', () => {
  expect(textOfTable(rowsOf('病|CT\n硬膜下血肿|新月形。'), true)).toBe('硬膜下血肿的CT是新月形。');
});
