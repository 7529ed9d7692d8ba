import { grouped } from '@/lib/grouped';
import { ASPECT, type Definition, isName } from './definitions';
import { asked, type Told } from './fact';
import { leadOf, type Passage } from './sentences';
import { isGuiding, isWhole } from './statements';
import { isEnglish, rarityOf, wordsOf } from './words';

/** Fewer of a kind give nothing to choose from. */
const LEAST = 3;

/** "souvenir n. 纪念品", "长城：the Great Wall" */
const TRANSLATED =
  /^([A-Za-z][a-z '’.-]*?[a-z])(?:\s+(?:n|v[ti]?|adj|adv|prep|conj|pron)\.)?[\s：:,，]+([\p{Script=Han}…][\p{Script=Han}…；;，、（） ]*)$|^(\p{Script=Han}{1,12})[\s：:,，]+([A-Za-z][A-Za-z '’-]+)$/u;
/** "结构性失业：技能和岗位不匹配", "机会成本 = 为了得到一样东西而放弃的最大价值" */
const LABELLED = /^([^，。：=“”]{2,14}?)(?:： ?| ?[=＝] ?)([^：=＝×÷+/ ][^：=＝×÷+/]{3,59}?)[。；]?$/;
/** "数学：把求导的题打乱", "周六：重做错题", "注意：…" */
const ADVICE = /^(?:把|用|先|再|按|每|只看)|见\s?\d/;
const NO_LABEL = /^第|例|注意?$|口诀|记法|提示|陷阱|误区/;
/** More than a row says. */
const LONGEST = 100;
/** A word that only those use who learn the subject. */
const RARE = 7.4;

/** What the lines of a list say, each of its own: of a word, of a term, or of a side of the subject that heads them. */
export function rowsIn(list: Passage[], subject?: string): Told[] {
  const translated = list.flatMap(({ text }) => {
    const [, word, said, chinese, english] = (text.length <= LONGEST && TRANSLATED.exec(text)) || [];
    return word && said
      ? { name: word, meaning: said }
      : chinese && english
        ? { name: chinese, meaning: english }
        : [];
  });
  const labelled = list.flatMap(({ text, below }) => {
    const [, name = '', meaning = ''] =
      (!below.length && text.length <= LONGEST && LABELLED.exec(text)) || [];
    return name && !NO_LABEL.test(name) ? { name, meaning } : [];
  });
  const isAdvice = ({ name, meaning }: Definition) =>
    ADVICE.test(meaning) || isGuiding(meaning) || wordsOf(name).some(({ tag }) => tag === 't');
  const terms = labelled.filter((row) => isTerm(row.name) && !isAdvice(row));
  if (2 * translated.length > list.length) return inTwo(translated).flatMap(defined);
  if (terms.length >= LEAST) return defined(terms);
  // Nobody takes a cause for an effect.
  const areAlike = !labelled.some(({ name }) => ASPECT.test(name));
  const isTable = labelled.length === list.length && list.every(({ isItem }) => isItem);
  return subject && isTable && labelled.length >= LEAST && !labelled.some(isAdvice)
    ? labelled.map(({ name, meaning }) => {
        const text = `${subject}——${name}：${meaning}`;
        const rivals = areAlike
          ? labelled.flatMap((other) => (other.meaning === meaning ? [] : other.meaning))
          : [];
        const answer = { text: meaning, at: text.length - meaning.length, rivals };
        return { text, question: `关于“${subject}”，“${name}”一项说的是？`, answer };
      })
    : [];
}

const isTerm = (name: string) =>
  name.length >= LEAST &&
  !isEnglish(name) &&
  isName(name) &&
  wordsOf(name).some(({ word }) => rarityOf(word) >= RARE) &&
  !wordsOf(name).some(({ tag }) => /^(?:m|nt)$/.test(tag));

/** Words of both languages may stand in front. */
const inTwo = (rows: Definition[]) =>
  [...grouped(rows, ({ name }) => isEnglish(name)).values()].filter(({ length }) => length >= LEAST);

/** What is said of several tells of none which it is. */
const defined = (rows: Definition[]) =>
  rows.flatMap((row) => {
    const others = rows.filter(({ name, meaning }) => name !== row.name && meaning !== row.meaning);
    if (others.length < rows.length - 1) return [];
    return { text: `${row.name}：${row.meaning}`, ...asked(row, 0, others) };
  });

const MOST_ITEMS = 6;
/** "有氧呼吸的全过程分为三个阶段：", "有下列情形之一的，诉讼时效中止：" */
const ANNOUNCES = /[两二三四五六七八九十][大个种类项条点步方]|下列|以下|如下/;

/** Such a line with what stands below it. */
export function announcedBy(passage: Passage): Told[] {
  const [, lead = ''] = /^(.+?)[：:]?$/.exec(leadOf(passage)) ?? [];
  return ANNOUNCES.test(lead) && !/[它其：]/.test(lead) && isWhole(`${lead.replace(/下列|以下|如下/, '')}。`)
    ? itemsOf(lead, passage.below)
    : [];
}

export function itemsOf(text: string, list: Passage[]): Told[] {
  const items = list.map((item) => item.text.replace(/；$/, '。'));
  const isWholeList = list.every(({ isItem, below }) => isItem && !below.length);
  return isWholeList && items.length > 1 && items.length <= MOST_ITEMS
    ? [{ text, question: `${text}：具体有哪些？`, items }]
    : [];
}
