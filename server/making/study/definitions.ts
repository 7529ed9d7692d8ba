import { type IsTerm, isSaidOf } from './labels';
import { isName } from './naming';
import { isEnglish, wordsOf } from './words';

/** What a text says that something is: "要约是希望与他人订立合同的意思表示。" */
export type Definition = { name: string; meaning: string };

const SAID =
  /^(?:所谓)?“?([\p{L}\d·-]{2,14}?)”?(?:（[^（）]{1,30}）)?(?:主要|通常|一般)?(，即|，?(?:是指|指的是|就是|(?<![能以既只都])指(?![挥导数标定出向令示责针南明引])|是|：))(.+?)。?$/u;
/** "引起过敏反应的抗原物质叫作过敏原。", "人们把…叫作…" */
const CALLED =
  /^(?:(?:[人我]们|通常|一般|[^，]{1,6}[中上里])?把)?([^：；]{6,90}?)，?(?:叫[做作]?|称为|称作|称之为)“?([\p{L}\d·]{2,12})”?(?:，.+)?。?$/u;
/** "发行量超过需要，会引起物价上涨，这就是通货膨胀。" */
const CALLED_THIS =
  /^([^；：]{8,})，这(?:[种一个].{0,2}(?:现象|过程|方法|性质|行为|规律|作用|情况))?(?:就是|就?叫[做作]?|称为|称作|史称)“?([\p{L}\d·]{2,12})”?。?$/u;
const SAID_IN_ENGLISH =
  /^(?:(?:An?|The) )?([\w -]{2,40}?)(?: (?:is|are|means|refers to) |[：:] ?)((?:an?|the|when) (?:\S+ ){2,}.+?)\.?$/i;

/** "The content of this directory is …" names nothing that is known elsewhere. */
const POINTER = /\b(?:this|that|these|those|it|he|she|they|there|here|what|who|which)\b/i;

/** "abandon：放弃", "长城：the Great Wall", but not "时间：when, while, until" */
const TRANSLATED = /^([^，。：,]{1,30})：([^，：,→=]{1,40}?)。?$/u;

/** A story of how something was found is no meaning. */
const TELLS_WHEN = /\d年|年代|世纪/;
/** They tell what something is good for, and not what it is: "实践是检验真理的唯一标准". */
const RELATION =
  /(?:标准|原料|来源|热源|关键|基础|前提|核心|重点|重头|根本|结果|原因|表现|保证|标志|依据|目的|动力|途径|条件|开端|一部分)$/;
/** What holds, what is to be done or how good it is tells nothing of what it is. */
const JUDGES = /^最|应当|必须|不得|不能|只能|可以|不负|需要|最[佳好重]|效果|重要/;

export function definitionIn(sentence: string, isTerm: IsTerm): Definition | undefined {
  if (isEnglish(sentence)) {
    const [, name = '', meaning = ''] = SAID_IN_ENGLISH.exec(sentence) ?? [];
    return meaning && !POINTER.test(name) ? { name, meaning } : undefined;
  }
  const [, word = '', translation = ''] = TRANSLATED.exec(sentence) ?? [];
  if (word && isEnglish(word) !== isEnglish(translation)) return { name: word, meaning: translation };
  const [, told = '', title = ''] = CALLED_THIS.exec(sentence) ?? [];
  if (isGiven(title) && !TELLS_WHEN.test(told)) return { name: title, meaning: told };
  const [, called = '', given = ''] = CALLED.exec(sentence) ?? [];
  if (isGiven(given) && isKind(called) && !called.includes('，这')) {
    return { name: given, meaning: called };
  }
  const [, name = '', verb = '', said = ''] = SAID.exec(sentence) ?? [];
  if (/是/.test(verb) && /指/.test(verb) && !/^[这那它本该其]|时$/.test(name)) return { name, meaning: said };
  if (!isName(name)) return;
  // "生长激素的主要作用是…"
  if (name.includes('的')) return;
  if (verb === '指') return { name, meaning: said };
  if (verb.endsWith('：') && (ACTS.test(said) || said.includes('《') || FIELD.test(name))) return;
  if (LAW.test(name) && !/[：、]|的$/.test(said)) return { name, meaning: said };
  // "免疫器官是免疫细胞生成的场所，骨髓是其中之一": only the first clause tells what it is.
  const meaning = [said.replace(/（[^（）]*）$/, ''), said.split('，', 1)[0] ?? ''].find(isKind);
  if (meaning) return { name, meaning };
  return verb.endsWith('：') && isNote(name, said, isTerm) ? { name, meaning: said } : undefined;
}

/** Where a text says how something is called, hardly anything is no name. */
const isGiven = (name: string) => !!name && !/[的是在]|^[这那它]/.test(name);

/** "希望与他人订立合同的意思表示": a thing, told by more than the names of others. */
function isKind(words: string) {
  if (/之[比和差积]$/.test(words)) return true;
  const [, told = '', kind = ''] = /^(.+)的([^的，；是]{1,12})$/.exec(words) ?? [];
  if (!kind || RELATION.test(kind) || JUDGES.test(words) || /，(?:[它其]|[被又也简俗]称)|的，/.test(words))
    return false;
  const cut = wordsOf(kind.replace(/^.+等/, ''));
  return (
    (cut.length === 1 || !cut.some(({ tag }) => /^[pdu]/.test(tag))) &&
    wordsOf(told).some(({ tag }) => /^[vpadil]/.test(tag))
  );
}

/** "周日：用半小时写提纲", "正当防卫：针对不法侵害" say what to do, and "农学：《齐民要术》" what there is. */
const ACTS = /^(?:针?对|把|将|向|用(?![来于以])|先|再|按|看|找|从)|^[^，]{2,6}为/;
/** In notes on a land or a time they head what is said of it: "经济：以加工贸易为主" */
const FIELD = /^(?:经济|政治|文化|社会|军事|外交|思想|科技|气候|地形|人口|交通|农业|工业|资源)$/;
const LAW = /(?:定律|定理|定则|原理|法则|规律|效应)$/;
/** More than a row of traits: "敏感，寄人篱下" */
const TELLS = /[^，]{5}/;
/** In notes a colon does the same: "流动性陷阱：利率低到一定程度后，货币需求无限大" */
const isNote = (name: string, said: string, isTerm: IsTerm) =>
  isTerm(name) && said.includes('，') && TELLS.test(said) && !JUDGES.test(said) && isSaidOf(name, said);
