import { ASPECT } from './definitions';

/** Numbers the rows, or tells how far their writer has come with them. */
export const COUNTS = /^(?:序号|编号|no\.?|#|(?:掌握|复习|背诵|完成).{0,3})$/i;
/** What a word means, with its kind, and what only stands beside that. */
export const [MEANS, REMARKS] = [
  /^(?:词性|pos|part of speech|(?:中文|汉语|词)?(?:释义|意思|含义|定义|翻译|义)|中文(?:意思)?|meaning|translation|chinese)$/i,
  /^(?:备注|注|例[句词]|补充|提示|记忆.{0,2}|口诀|notes?|remarks?|examples?|音标|[读发拼]音|[平片]?假名|phonetics?)$/i,
];
/** "作用/备注" */
export const AND_REMARKS = /(?<=.)\s*[/／]\s*备注$/;
/** What is asked of nothing: it stands beside what the row tells. */
export const BESIDE = /^(?:备注|注|补充|提示|notes?|remarks?)$/i;
/** What a comparison tells of things that stand side by side: "颜色", "气味". */
const COMPARED =
  /^\D*(?:颜色|比例|状态|气味|性质|特[性点征]|定义|概念|含义|[起成原]因|条件|作用|功能|意义|影响|结果|时间|地点|场所|范围|对象|目的|方法|形式|期限|机关|主体|分布|表现|后果|标准|效力|内容|产物|过程|实质|联系|[优缺]点|人物|代表|反应|症状|部位|[数用剂]量|年限|频率|措施|要求|说明|处理|指标|名称)$/;
/** Whether a cell surely names its column: "颜色", "释义". */
export const headsColumn = (cell: string) =>
  [ASPECT, COMPARED, COUNTS, MEANS, REMARKS].some((head) => head.test(cell));
export const AMOUNT = /^(?![12]\d{3}年?$).*\d/;
/** "混凝土运输时间" beside "90分钟以内" tells what the others tell, and heads no column. */
export const isRow = ([, value = '', ...more]: string[], others: string[][]) =>
  !more.length &&
  AMOUNT.test(value) &&
  2 * others.filter(([, other = '']) => AMOUNT.test(other)).length > others.length;

/** It says no more of the rows than that they are some. */
export const ANY = /^(?:项目|内容|指标|要素|[类级]别|类型|等级|结构|药[物品]|疾病|激素|剂型|朝代|国家|材料)$/;
/** "药名": it names the rows, wherever it stands. */
export const NAMES = /名称?$/;
