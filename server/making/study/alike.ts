import { nameOf } from './headings';
import { CELL } from './told';

/** "× 民主党派是在野党" with what is right, beside it or below: who only reads the first learns what is wrong. */
const MISTAKE =
  /^[^\S\n]*(?:\d+[.、．]?[^\S\n]*)?(?:(?:错误?|误)[^\S\n]*[：:]|[×✗❌])[^\S\n]*(\S.*?)[\s，；]+(?:(?:对|正确?)[^\S\n]*[：:]|[√✓✔✅])[^\S\n]*(\S.*)$/gm;
/** "炽(chì)热", "耄耋（mào dié）", but not "病毒(virus)" */
const SOUNDED =
  /^(\p{Script=Han}+)[^\S\n]?[（(]((?=.*[à-ǜ])[a-zà-ɡ]+(?:[ '’]?[a-zà-ɡ]+)*)[）)](\p{Script=Han}*)$/gmu;
/** How the characters before a sound are read in their word. */
function readAs(_: string, before: string, sound: string, after: string) {
  const read = before.slice(-(sound.match(/[à-ǜ]/g)?.length ?? 0));
  const word = before + after;
  return (word === read ? word : `${word}：${read}`) + CELL + sound;
}

/** "诗人 shīrén — 私人 sīrén": each is read so, and neither is the other. */
const READ = /(\p{Script=Han}+) ((?=\S*[à-ǜ])[a-zà-ɡ]+)/gu;
const ALL_READ = new RegExp(String.raw`^(?:[\s\-–—/、，；]*${READ.source})+\s*$`, 'u');
/** "着 zháo 着火  zhe 看着": what a character is read like in each word. */
const READINGS = /^(\s*\p{Script=Han}) ((?=\S*[à-ǜ])(?:[a-zà-ɡ]+ \p{Script=Han}+[\s，；]*){2,})$/u;
export const withReadings = (text: string) =>
  text.replace(/.+/g, (line) =>
    ALL_READ.test(line)
      ? Array.from(line.matchAll(READ), ([, word, sound]) => word + CELL + sound).join('\n')
      : line.replace(READINGS, (_, word, sounds: string) => word + CELL + sounds.replace(/\s+/g, ' ')),
  );

/** How the names of accounts begin. Each further one has a line of its own, and files lose how far that is set in. */
const ACCOUNTS =
  '银行存款|其他货币资金|交易性金融|应收|应付|预付|预收|合同|坏账|其他应|其他债权|其他权益|其他业务|其他综合|其他收益|在途物资|原材料|发出商品|商品进销|委托|周转材料|包装物|低值易耗|存货|待处理|待摊|长期|债权投资|持有|投资|固定资产|累计|在建工程|工程物资|无形资产|商誉|使用权|租赁|递延|短期借款|应交|预计负债|专项|实收资本|股本|资本公积|盈余公积|本年利润|利润分配|生产成本|制造费用|劳务成本|研发支出|主营业务|营业外|公允价值|税金及附加|销售费用|管理费用|财务费用|资产减值|信用减值|资产处置|所得税费用|以前年度|库存|现金|材料|事业|财政|零余额|业务活动|单位管理|经营';
/** "转入清理：" over "借：固定资产清理", "累计折旧" and "贷：固定资产" */
const ENTRY = new RegExp(
  String.raw`^(?:(?!\s*[借贷]\s*[：:])(.*?[^\s：:])[：:]?\s*)?(借\s*[：:].*(?:\n[^\S\n]*(?:[借贷]\s*[：:].*|(?:${ACCOUNTS})[^。，：:\n]*$(?!\n\s*借)))*)`,
  'gm',
);
/** An entry of a bookkeeper stands as a whole beside what is booked: who learns a part of it learns what is wrong. */
export const withEntries = (text: string, written: (booked: string, entry: string) => string) =>
  text.replace(ENTRY, (_, booked = '', entry: string) =>
    written(
      booked,
      entry.trim().replace(/\s*\n\s*|\s{2,}|\t/g, (gap) => (gap.includes('\n') ? '　' : ' ')),
    ),
  );
const entered = (booked: string, entry: string) =>
  booked && nameOf(booked.replace(/^[#\s]+/, '')) + CELL + entry;

/** "佛教的创始人是（乔达摩）": who covers the bracket is asked for what stands in it. */
const FILLED = /(?<=[是为在于以了由称叫到])（([^（）]+)）/g;
const covered = (line: string) =>
  line.replace(/^\s*\d+\s*[、.．]?\s*/, '').replace(FILLED, '（　　）') +
  CELL +
  Array.from(line.matchAll(FILLED), ([, answer]) => answer).join('；');

/** Words between which only blanks stand, as columns: what comes after the last belongs to that. */
function inColumns(lines: string[]) {
  const rows = lines.map((line) => line.trim().split(' '));
  const width = rows.reduce((least, { length }) => Math.min(least, length), Infinity);
  return rows.map((row) => [...row.slice(0, width - 1), row.slice(width - 1).join(' ')].join('\t'));
}
/** "1识别合同", "2识别履约义务" and "3 确定交易价格" are numbered, and "1月", "2月" and "3月" are not. */
const numbered = (lines: string[]) =>
  lines.every((line, at) => Number.parseInt(line, 10) === at + 1) &&
  new Set(lines.map((line) => /\p{Script=Han}/u.exec(line)?.[0])).size > 1
    ? lines.map((line) => line.replace(/(\d+)\s?/, '$1. '))
    : lines;

/** What a single line wouldn't show, and several do that are written alike. */
const ALIKE = [
  { like: /^\s*\d{1,2}\s?\p{Script=Han}/u, least: 3, write: numbered },
  // "唐 周昉 《簪花仕女图》", also below "朝代 画家 作品"
  {
    like: /^(?!\d\uFE0F)(?=[\p{L}\d]\P{L}*\p{Script=Han}|\p{Script=Han})(?!.*[=＝] )(?:[^\s\p{P}=→|]{1,6} ){2}\S+(?: \S+)?$/u,
    least: 4,
    write: inColumns,
  },
  {
    like: /^\s*\d.*[是为在于以了由称叫到]（[^（）]+）/,
    least: 3,
    write: (lines: string[]) => lines.map(covered),
  },
];

/** Lines that stand together, as what they have in common tells to take them. */
function taken(lines: string[]) {
  for (const { like, least, write } of ALIKE)
    for (let from = 0; from < lines.length; from++) {
      let end = from;
      while (end < lines.length && like.test(lines[end] ?? '')) end++;
      const alike = lines.slice(from, end);
      if (alike.length >= least)
        for (const [place, line] of write(alike).entries()) lines[from + place] = line;
      from = end;
    }
  return lines;
}

/** "担保物权 常考", "抗结核药（必背）": a name, and how often exams ask of it */
const ASKED_OFTEN =
  /^([^，。；：:=→、\n]*[\p{Script=Han}）)])(?:\uFE0F|[^\S\n]|[（(【★⭐⚠])+(?:[常必]考|年年考|考过|高频|[必要]背|重点|简答|多选|大题)(?:简答|[多单]选|大?题|[一两三]次|[!！])*[）)】]?$/gmu;

/** "1776.7.4", "1840年6月", "1861-1865" */
const YEAR = String.raw`(?:公元)?前?(?<!\d)[12]\d{3}(?:\.\d{1,2}){0,2}(?:年(?:\d{1,2}月)?(?:\d{1,2}日)?)?(?:\s?[-—–~～]+\s?[12]\d{3}年?)?(?!\d)`;
const [NEXT_YEAR, YEAR_FIRST] = [
  new RegExp(`(?:^|[\\s；;，,]+)(?=${YEAR})`),
  new RegExp(`^(${YEAR})[\\s，,：:]*(.*?)[\\s；;，,]*$`),
];
/** "二战 1939.9.1德国突袭波兰 1941.12.7 珍珠港": where years follow each other, each is that of what stands behind it. */
function withYears(line: string) {
  if (/[。|\t]|\S\s{2}/.test(line)) return line;
  const parts = line.trim().split(NEXT_YEAR);
  const [name = ''] = YEAR_FIRST.test(parts[0] ?? '') ? [] : parts.splice(0, 1);
  const events = parts.map((part) => YEAR_FIRST.exec(part) ?? []);
  const areAll = events.every(([, , event = '']) => /\p{L}/u.test(event) && !/\d{4}/.test(event));
  if (events.length < 2 || !areAll || !/^[^：:]{0,8}$/.test(name)) return line;
  // What stands behind a semicolon has no year.
  const told = events.flatMap(([, year, event = '']) => (year + CELL + event).split(/\s*[；;]\s*/));
  return (name ? [`${name}：`, ...told, ''] : told).join('\n');
}

/** A text in which signs stand where its writer left them out, since lines alike need none. */
export const withSigns = (text: string) =>
  withEntries(text, entered)
    .replace(ASKED_OFTEN, '$1')
    .replace(MISTAKE, `错：$1${CELL}$2`)
    .replace(SOUNDED, readAs)
    // "问 警察节是哪天" above "答 1月10日"
    .replace(/^([^\S\n]*[问答])[^\S\n]+(?=\S)/gm, '$1：')
    .replace(/.+/g, withYears)
    .replace(/.+(?:\n.+)*/g, (block) => taken(block.split('\n')).join('\n'));
