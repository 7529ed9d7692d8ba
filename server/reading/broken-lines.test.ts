// @vitest-environment node
import { expect, test } from 'vitest';
import { withWholeLines } from './broken-lines';

// Each case has a name, the broken text and the whole one. In the first, the chapter's head stays
// without its page number, while the head "88 … 基础护理学" and the last number go, so that "受" and "到"
// meet across the page.
test.each([
  [
    'a photo, over the edge of a page',
    '第二章  护理                     87\n\n压疮的好发部位是骶尾部，预防的关\n键是定时翻身。翻身一般每两小时进\n行一次，必要时用气垫床减轻局部受\n\n88               基础护理学\n\n到的压力。\n1. 一期 皮肤出现红肿热痛，解除压\n力后不能恢复。\n                — 88 —',
    '第二章  护理\n\n压疮的好发部位是骶尾部，预防的关键是定时翻身。翻身一般每两小时进行一次，必要时用气垫床减轻局部受到的压力。\n1. 一期 皮肤出现红肿热痛，解除压力后不能恢复。',
  ],
  [
    'a book whose headings are set wide',
    '第八章  解  表  药                  ·61·\n\n  麻    黄\n【功效】发汗解表，宣肺平喘，利水消\n肿，治风寒表证。\n【用法】生用，也可以蜜炙以后再使\n用，每次不多。',
    '第八章  解表药\n\n  麻黄\n【功效】发汗解表，宣肺平喘，利水消肿，治风寒表证。\n【用法】生用，也可以蜜炙以后再使用，每次不多。',
  ],
  [
    'a narrow column below its heading',
    '细菌\n芽胞对热和干燥抵\n抗力强。外毒素是\n蛋白质，可脱毒制\n成类毒素。',
    '细菌\n芽胞对热和干燥抵抗力强。外毒素是蛋白质，可脱毒制成类毒素。',
  ],
  [
    'a narrow page with many sections',
    '1Z101 时间价值\n利率取决于平均利润率，并\n随之变动，风险越大利率越\n高。\n1Z102 效果评价\n静态分析不考虑时间因\n素。\n1Z103 设备更新',
    '1Z101 时间价值\n利率取决于平均利润率，并随之变动，风险越大利率越高。\n1Z102 效果评价\n静态分析不考虑时间因素。\n1Z103 设备更新',
  ],
])('lines are whole again that were broken by %s', (_, broken, whole) =>
  expect(withWholeLines(broken)).toBe(whole),
);

// Joining needs at least two borders that cut a word or a phrase. In the quiz every line begins
// with a label and a colon, which rules out all its borders, so none is counted.
test.each([
  '心肺复苏先按压后通气\n按压深度五到六厘米\n按压频率每分一百次\n按压通气比三十比二\n除颤后立即继续按压\n肾上腺素每次一毫克',
  '床前明月光\n疑是地上霜\n举头望明月\n低头思故乡',
  '先生\n学生\n老师\n桌子\n椅子\n钥匙\n会议\n议会',
  '题目编号：1\n试题类型：单选\n题干内容：下列属于可回收物的是\nA选项：废报纸\nB选项：果皮\nC选项：电池\n标准答案：A\n\n题目编号：2\n试题类型：多选\n题干内容：下列属于有害垃圾的是\nA选项：过期药品\nB选项：菜叶\nC选项：废灯管\n标准答案：A,C',
  '今天去了\n明天还要背书的\n第三章没看\n老师说要考的\n记住这个公式',
])('what its writer put in lines of their own stays: %s', (text) => expect(withWholeLines(text)).toBe(text));
