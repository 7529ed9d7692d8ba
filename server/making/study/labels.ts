import { grouped } from '@/lib/grouped';
import { ASPECT } from './definitions';
import { areAlike, type Told } from './fact';
import type { Passage } from './sentences';
import { wordsOf } from './words';

/** "结构性失业：技能和岗位不匹配", "机会成本 = 为了得到一样东西而放弃的最大价值", but not "x = 标签" */
const LABELLED =
  /^([^，。：=“”]{2,14}?) ?(?:[：:]|(?<=^\p{Script=Han}+ ?)[=＝]) ?([^：=＝×÷+/ ][^：=＝×÷+/]{3,89}?)[。；]?$/u;
/** "数学：把求导的题打乱", "周六：重做错题", "注意：…" */
const ADVICE = /^(?:把|用|先|再|按|每|只看)|见\s?\d|[您你?？]|^[同与].{0,8}(?:上|相同|一样)$|[，,]\s?[求证]/;
const NO_LABEL =
  /^第|^[若记设求解]\s?[A-Za-z]|[A-Za-z]\(|^证明|^[图表]\s?\d|例|注意?$|口诀|记法|提示|陷阱|误区|问题|作[者业]|译者?|日期|时间|地[点址]|版本|来源|链接|电话|邮箱|老师|活动|摘要|关键[词字]|备注|说明|编号|[曰说道]$/;
/** More than a row says. */
const LONGEST = 100;
/** Fewer of a kind give nothing to choose from. */
const LEAST = 3;

type Labelled = { name: string; meaning: string };

function partsOf({ text, below }: Passage): Labelled[] {
  const [, name = '', meaning = ''] = (!below.length && text.length <= LONGEST && LABELLED.exec(text)) || [];
  if (!name || NO_LABEL.test(name) || ADVICE.test(meaning)) return [];
  // "周六" plans, and "命令有三个" states something.
  return wordsOf(name).some(({ word, tag }) => tag === 't' || /^[有是]$/.test(word))
    ? []
    : [{ name, meaning }];
}

/** What lines say of what stands in front of them: of several in a list others could be taken for each. */
export function labelledIn(list: Passage[], subject: string): Told[] {
  if (!/\p{Script=Han}/u.test(subject)) return [];
  const labelled = [...grouped(list.flatMap(partsOf), ({ name }) => name)].map(([name, alike]) => ({
    name,
    meaning: alike.map(({ meaning }) => meaning).join('；'),
  }));
  // Nobody takes a cause for an effect.
  const areAlone =
    labelled.length < Math.max(LEAST, list.length) || labelled.some(({ name }) => ASPECT.test(name));
  return labelled.map(({ name, meaning }) => {
    const text = `${subject}——${name}：${meaning}`;
    const question = `关于“${subject}”，${name}的要点是？`;
    if (areAlone) return { text, question, items: [meaning] };
    const rivals = labelled
      .filter((other) => other.meaning !== meaning && areAlike(other, { name, meaning }))
      .map((other) => other.meaning);
    return { text, question, answer: { text: meaning, at: text.length - meaning.length, rivals } };
  });
}
