import { isName } from './naming';
import type { Noun } from './nouns';
import { numbersIn } from './numbers';
import { isPerson, PERSON } from './people';
import type { Statement } from './statements';
import { isEnglish } from './words';

/** Something that a sentence can be asked for. The weight says how well. */
export type Term = {
  text: string;
  at: number;
  tag: string;
  weight: number;
  /** The part of the sentences that name it; none for a number. */
  share?: number;
  times?: number;
  /** The sentence tells what it is. */
  isExplained?: boolean;
};
/** Things of a kind that a sentence names one after the other: "核膜、染色质和核仁". */
export type Row = { text: string; at: number; members: Noun[] };

/** The kind of numbers with their unit. */
export const NUMBER = '#';
const NUMBER_WEIGHT = 10;
/** Whatever weighs less was only said in passing. */
const LEAST_WEIGHT = 12;

/** "当事人", "义务人": what is said of one may hold for the other; and what any law speaks of. */
const VAGUE =
  /^(?:\p{Script=Han}{1,2}[人者员客]|(?:行政|国家|司法|有关)机关|事由|情形|规定|依据|程序|效力|实验室|总和)$/u;

/** The terms that a sentence leaves no doubt about, the best first: what it explains or names before what it mentions. */
export function termsIn({ text, definition }: Pick<Statement, 'text' | 'definition'>, nouns: Noun[]): Term[] {
  const numbers = numbersIn(text)
    .map((number) => ({ text: number, at: text.indexOf(number), tag: NUMBER, weight: NUMBER_WEIGHT }))
    .filter(({ at, text: number }) => !isBound(text.slice(0, at), text.slice(at + number.length)));
  const topics = nouns.filter(
    ({ isTerm, isTopic, ...noun }) =>
      (isTerm && !isInPassing(noun)) || (isTopic && roleOf(text, noun) === EXPLAINED),
  );
  // Where a sentence tells what something is, nothing else in it is worth asking for.
  const own = definition && {
    ...(topics.find((noun) => noun.text === definition.name) ?? { tag: 'n', weight: LEAST_WEIGHT }),
    text: definition.name,
    at: text.indexOf(definition.name),
  };
  return (own ? [own] : [...topics, ...numbers])
    .filter((term) => isClear(text, term))
    .map(({ at, tag, weight, text: name, ...noun }) => {
      const isExplained = name === definition?.name && !isPerson({ text: name, tag });
      const role = isExplained ? EXPLAINED : roleOf(text, { text: name, at, tag });
      return { ...noun, text: name, at, tag, weight: weight + 2 * role, isExplained };
    })
    .filter(
      ({ text: name, at, tag, weight, isExplained }) =>
        weight >= LEAST_WEIGHT &&
        (isExplained ||
          tag === NUMBER ||
          NAMED.test(text.slice(0, at)) ||
          isPerson({ text: name, tag }) ||
          (!VAGUE.test(name) && isName(name))),
    )
    .sort((one, other) => other.weight - one.weight);
}

/** Whoever is under twelve is under fourteen as well: more than one number would be right. */
const isBound = (before: string, after: string) =>
  /(?:[不未已]满|超过|多于|少于|[高低大小]于|至少|最多|不足)$/.test(before) ||
  /^(?:以[上下内]|左右|之[内前后])/.test(after);

/** Short words that a text uses but once, as "硬度" or "考场", are not what it teaches. */
const isInPassing = ({ text, tag, times }: Pick<Noun, 'text' | 'tag' | 'times'>) =>
  times === 1 && text.length < 3 && /^(?:nn?|vn|[lijgx])$/.test(tag);

/** Nothing else in the sentence says the term, or gives half of it away: "内容与形式：内容决定形式". */
export function isClear(text: string, { at, text: term, tag }: { at: number; text: string; tag: string }) {
  const [before, after] = [text.slice(0, at), text.slice(at + term.length)];
  const parts = term.split(/[与和、]/).filter((part) => part.length > 1);
  // "TCP" in "TCP/IP", "端口" in "443端口"
  const isPart =
    /[\d—–·-]$/.test(before) ||
    /^[—–·-]/.test(after) ||
    (/^\w/.test(term) && /[\w/.-]$/.test(before)) ||
    (/\w$/.test(term) && /^[\w/.-]/.test(after)) ||
    // "James" in "James Watt"
    (/^[A-Z]/.test(term) && /^ [A-Z]/.test(after));
  // "不动产纠纷、继承遗产纠纷": the second is not all of its item.
  if (/、[^，。、的]{1,5}$/.test(before)) return false;
  // "电流的单位是安培": nobody asks for "单位".
  if (
    (/的[^，：是]{0,6}$/.test(before) && /^[是为]/.test(after)) ||
    (/[：:，,]\s?$/.test(before) && /^(?:为|[ \w]*:)/.test(after))
  )
    return false;
  // "安培（A）", "时间标志是yesterday, last week"
  if (
    /^（[A-ZΩ]/.test(after) ||
    (/^, /.test(after) && !isEnglish(text)) ||
    /》《$/.test(before) ||
    /^》《/.test(after)
  )
    return false;
  // "机关报《民报》": the title is what there is to know.
  if (after.startsWith('《') && !isPerson({ text: term, tag })) return false;
  // "自用工之日起", "卫星数（约）", "宋代，南方经济迅速发展"
  if (/^(?:之日|（约)/.test(after) || (tag === 't' && after.startsWith('，'))) return false;
  // "类型是远日行星": only the whole is the answer.
  if (/[是为][^，。的、“《]{1,4}$/.test(before) && /^[。]?$/.test(after) && tag !== NUMBER && tag !== PERSON)
    return false;
  if (/^以[上下]/.test(after)) return false;
  // "行政争议不能仲裁"
  if (/(?:可以|[只不]能|能够|不得|应当|必须)$/.test(before)) return false;
  // "有的放矢地教学"
  if (/^地(?![区方理球带面形质])/.test(after)) return false;
  // "深度越深"
  if (after.startsWith('越') && term.includes(after[1] ?? '')) return false;
  return !isPart && !parts.some((part) => before.includes(part) || after.includes(part));
}

const NAMED =
  /(?:叫[做作]?|称[为作]|称之为|[又也亦俗史世统简]称为?|名为|尊为|誉为|即|\b(?:called|named|known as|termed) )[“《]?$/;
const EXPLAINING = /^(?:是(?!由)|指|：|:| (?:is|are|means|refers to) (?:an?|the|when|how)\b)/;
const EXPLAINED = 6;

function roleOf(text: string, term: { text: string; at: number; tag: string }) {
  const before = text.slice(0, term.at);
  const after = text.slice(term.at + term.text.length);
  const opens = /^(?:an? |the )?$|[，：]$/i.test(before);
  // One of several that the same is said of.
  const isOneOf = /、$/.test(before) || /^、/.test(after);
  if (isOneOf || (opens && /^[和与及]/.test(after)) || /^[^，：是有为由在把被对将到]*[和与及]$/.test(before))
    return -6;
  // "…，主要不良反应是低血糖" tells of what the sentence began with.
  const isSubject = opens && !/是|，.*，/.test(before);
  if ((NAMED.test(before) && !after.startsWith('的')) || (isSubject && EXPLAINING.test(after)))
    return EXPLAINED;
  // "实验表明"
  if (/^(?:表明|说明|显示|证明|发现)/.test(after)) return -4;
  // "法国的官方语言是法语" tells which it is, and not what one calls it.
  if (/的$/.test(before) && /^[是为]/.test(after)) return -10;
  if (/^时/.test(after)) return 0;
  if (opens) return before ? 3 : 4;
  if (term.tag === NUMBER && /[为是约达到满过取占]$/.test(before)) return 3;
  return isPerson(term) ? 3 : /^的/.test(after) ? 0 : 1;
}

const LISTED = /^(?:[”》]?[、和及]|以及)+[“《]?$/;
/** What leads to things, and not to what is done with them: "…履行义务、权利人提起诉讼" is no row. */
const LEADS_TO_ROW = /(?:^|[，：由把被将对从在为是有含到]|包括|[分构]成)[“《]?$/;

export function rowsIn(text: string, nouns: Noun[]): Row[] {
  const rows: Row[] = [];
  for (const noun of nouns) {
    let row = rows.at(-1);
    const isNext = row && LISTED.test(text.slice(row.at + row.text.length, noun.at));
    if (!row || !isNext) {
      row = { text: '', at: noun.at, members: [] };
      rows.push(row);
    }
    row.members.push(noun);
    row.text = text.slice(row.at, noun.at + noun.text.length);
  }
  return rows.filter(({ at, text: row, members }) => {
    const [before, after] = [text.slice(0, at), text.slice(at + row.length)];
    const isWhole = (LEADS_TO_ROW.test(before) || /^等/.test(after)) && !/^[、和与及或]/.test(after);
    const isSure =
      members.every((one) => !one.isPhrase && text.split(one.text).length === 2) &&
      members.filter(({ isTerm }) => isTerm).length * 2 >= members.length;
    return members.length > 1 && isWhole && isSure;
  });
}
