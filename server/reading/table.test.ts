import { expect, test } from 'vitest';
import { textOfSheet, textOfTable } from './table';

const rowsOf = (text: string) => text.split('\n').map((row) => row.split('|'));

test.each([
  [
    'has a heading below notes',
    '刑罚一览||\n刑种|期限|执行机关\n无期徒刑||监狱。\n管制|三个月以上；二年以下|社区',
    '刑罚一览\n| 刑种 | 期限 | 执行机关 |\n| --- | --- | --- |\n| 无期徒刑 |  | 监狱。 |\n| 管制 | 三个月以上；二年以下 | 社区 |',
  ],
  [
    'may compare below an empty corner',
    '|盐酸|硫酸\n气味|刺激性|无',
    '|  | 盐酸 | 硫酸 |\n| --- | --- | --- |\n| 气味 | 刺激性 | 无 |',
  ],
  [
    'of terms has a heading, also of two columns',
    '单词|释义\nact|行动',
    '| 单词 | 释义 |\n| --- | --- |\n| act | 行动 |',
  ],
  [
    'without headings stands as it is',
    'act|v.|行动\nable|adj.|能\nadd|v.|加',
    'act\tv.\t行动\nable\tadj.\t能\nadd\tv.\t加',
  ],
  [
    'has one heading where a cell reaches over several and others over two rows',
    '反应|时间|时间|处理\n反应|开始|结束|处理\n发热|1小时内|2小时后|减慢滴速\n溶血|输入10ml时|不定|立即停止',
    '| 反应 | 时间开始 | 时间结束 | 处理 |\n| --- | --- | --- | --- |\n| 发热 | 1小时内 | 2小时后 | 减慢滴速 |\n| 溶血 | 输入10ml时 | 不定 | 立即停止 |',
  ],
  [
    'that counts its rows is read without the numbers',
    '序号|问题|答案\n1|甲？|乙\n2|丙？|丁',
    '| 问题 | 答案 |\n| --- | --- |\n| 甲？ | 乙 |\n| 丙？ | 丁 |',
  ],
  [
    'whose first row is like the others has no heading',
    '甲液|5mL|红\n乙液|20mL|蓝\n丙液|12mL|绿',
    '甲液\t5mL\t红\n乙液\t20mL\t蓝\n丙液\t12mL\t绿',
  ],
  [
    'of words in groups has no heading in two languages, and keeps its columns',
    '转折|however|然而\n|whereas|而\n因果|therefore|因此',
    '转折\thowever\t然而\n\twhereas\t而\n因果\ttherefore\t因此',
  ],
])('a table %s', (_, table, text) => {
  expect(textOfTable(rowsOf(table))).toBe(text);
});

test.each([
  [
    'begins anew below an empty row, with a heading and columns of its own',
    '线|颜色\nL1相|黄\nL2相|绿\n\n安全色|意思|例子\n红|禁止|禁止合闸\n黄|警告|当心触电',
    '线\t颜色\nL1相\t黄\nL2相\t绿\n\n| 安全色 | 意思 | 例子 |\n| --- | --- | --- |\n| 红 | 禁止 | 禁止合闸 |\n| 黄 | 警告 | 当心触电 |',
  ],
  [
    'goes on below one without these, and keeps what stands beside its last column',
    '药|作用|吃法\n甲|退热|饭后|吃三天\n\n乙|降压作用|早上',
    '| 药 | 作用 | 吃法 |  |\n| --- | --- | --- | --- |\n| 甲 | 退热 | 饭后 | 吃三天 |\n| 乙 | 降压作用 | 早上 |  |',
  ],
])('a table in a sheet %s', (_, sheet, text) => {
  const rows = rowsOf(sheet).map((cells, place) => ({ number: place + 1, cells }));
  expect(textOfSheet(rows.filter(({ cells }) => cells.some(Boolean)))).toBe(text);
});
