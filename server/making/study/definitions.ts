import { isEnglish, leastRarity, rarityOf, wordsOf } from './words';

/** What a text says that something is: "要约是希望与他人订立合同的意思表示。" */
export type Definition = { name: string; meaning: string };

const SAID = /^(?:所谓)?“?([\p{L}\d·]{2,12}?)”?，?(是指|指的是|就是|指|是|：)(.+?)。?$/u;
/** "引起过敏反应的抗原物质叫作过敏原。" */
const CALLED = /^([^，：；]{6,40}?)(?:叫[做作]|称为|称作|称之为)“?([\p{L}\d·]{2,12})”?。?$/u;
/** "发行量超过需要，会引起物价上涨，这就是通货膨胀。" */
const CALLED_THIS =
  /^([^；：]{8,})，这[^，]{0,6}?(?:就是|就?叫[做作]?|称为|称作|史称)“?([\p{L}\d·]{2,12})”?。?$/u;
const SAID_IN_ENGLISH =
  /^(?:(?:An?|The) )?([\w -]{2,40}?) (?:is|are|means|refers to) ((?:an?|the|when) .+?)\.?$/i;

const NO_NAME = /[的是和与及在不也都只就]|^[这那它他她其该此本第前后每各某已未有一二三四五六七八九十\d]/;
/** They tell what something is good for, and not what it is: "实践是检验真理的唯一标准". */
const RELATION =
  /(?:标准|关键|基础|前提|核心|重点|重头|根本|结果|原因|表现|保证|标志|依据|目的|动力|途径|条件|开端|一部分)$/;

export function definitionIn(sentence: string): Definition | undefined {
  if (isEnglish(sentence)) {
    const [, name = '', meaning = ''] = SAID_IN_ENGLISH.exec(sentence) ?? [];
    return meaning ? { name, meaning } : undefined;
  }
  const [, told = '', title = ''] = CALLED_THIS.exec(sentence) ?? [];
  if (title && !NO_NAME.test(title)) return { name: title, meaning: told };
  const [, called = '', given = ''] = CALLED.exec(sentence) ?? [];
  if (given && !NO_NAME.test(given) && isKind(called)) return { name: given, meaning: called };
  const [, name = '', verb = '', said = ''] = SAID.exec(sentence) ?? [];
  if (!name || NO_NAME.test(name)) return;
  if (verb === '：') return isNote(name, said) ? { name, meaning: said } : undefined;
  if (/指/.test(verb)) return { name, meaning: said };
  // "免疫器官是免疫细胞生成的场所，骨髓是其中之一": only the first clause tells what it is.
  const meaning = [said, said.split('，', 1)[0] ?? ''].find(isKind);
  return meaning ? { name, meaning } : undefined;
}

/** "希望与他人订立合同的意思表示": a thing, told by more than the names of others. */
function isKind(words: string) {
  const [, told = '', kind = ''] = /^(.+)的([^的，；]{1,12})$/.exec(words) ?? [];
  if (/，(?:[它其]|[被又也简俗]称)/.test(words)) return false;
  return !!kind && !RELATION.test(kind) && wordsOf(told).some(({ tag }) => /^[vpadi]/.test(tag));
}

const LEAST_NOTE = 8;
const LIST = /^[^，。、]{1,12}(?:(?<!的)、[^，。、]{1,12})+$/;

/** In notes a colon does the same, below a word that has to be learned: "流动性陷阱：利率低到一定程度后…" */
function isNote(name: string, said: string) {
  const words = wordsOf(name);
  const [first, last] = [words[0], words[words.length - 1]];
  // "画出重力：方向竖直向下" is a step.
  const isStep = words.length > 1 && /^[vd]/.test(first?.tag ?? '');
  const isRare = rarityOf(name) >= leastRarity(name, last?.tag ?? '');
  return isRare && !isStep && said.length >= LEAST_NOTE && !LIST.test(said);
}
