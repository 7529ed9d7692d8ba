import type { Definition } from './study/definitions';
import type { Fact } from './study/fact';
import { isPerson } from './study/people';
import { NUMBER, type Term } from './study/terms';
import { isEnglish, wordsOf } from './study/words';

function questionWord(term: Term, before: string) {
  const { text, tag } = term;
  const isUnit = /单位[是为]$/.test(before);
  if (!isUnit && (isPerson(term) || /(?:[人者军]|单位|机关|法院|政府|公司)$/.test(text))) return '谁';
  if (/[朝代]$/.test(text) && tag === 't') return '哪个朝代';
  if (tag !== NUMBER) return '什么';
  if (/年.*日$/.test(text)) return '哪一天';
  if (/年.*月$/.test(text)) return '哪年哪月';
  const unit = text.replace(/^(?:公元前)?[\d.,一二三四五六七八九十百千]+\s?/, '');
  if (unit === '%') return '百分之几';
  if (unit === '世纪') return '哪个世纪';
  return unit.startsWith('年') && /^\D*\d{3}/.test(text) ? '哪一年' : `多少${unit}`;
}

/**
 * Asks for a term as one says it: "谁废除九品中正制？", "哪一年，变法开始？" Only who did something, and what a sentence
 * ends with, can be asked for so.
 */
export function asQuestion({ text, definition }: Fact, term: Term) {
  if (definition?.name === term.text) return askedFor(definition);
  const said = text.replace(/[。.！]$/, '');
  const before = said.slice(0, term.at).replace(/[“《]$/, '');
  const after = said.slice(term.at + term.text.length).replace(/^[”》]/, '');
  if (isEnglish(text))
    return !before && /^ (?:is|are|was|were) (?!.* and )/.test(after) ? `What${after}?` : undefined;
  const word = questionWord(term, before);
  if (term.tag === NUMBER) {
    const [, what = ''] = /^，(.{4,})/.exec(after) ?? [];
    return !before && what && !/[他她它]/.test(what) && word.startsWith('哪')
      ? `${word}，${what}？`
      : undefined;
  }
  if (
    !before &&
    word === '谁' &&
    !/^(?:(?:可以|应当)?由|[^，]*时，|.{0,4}(?:是|期|年间)|[的，：、和与及\s])|：/.test(after)
  )
    return `${word}${after}？`;
  // "为什么" would ask for a reason, and "1973年什么" for nothing.
  const isObject = NAMES.test(before) || !/[，：]|[为、和与及的年最]$/.test(before);
  if (!after && isObject) return `${before}${word}？`;
}

const NAMES = /(?:叫[做作]?|称[为作]|称之为|名为)$/;

export const isTranslated = ({ name, meaning }: Definition) => isEnglish(name) !== isEnglish(meaning);

export function askedFor(definition: Definition) {
  const { name, meaning } = definition;
  if (isTranslated(definition)) return isEnglish(name) ? `“${name}”是什么意思？` : `“${name}”用英语怎么说？`;
  return isEnglish(meaning) ? `What does “${name}” mean?` : `什么是${name}？`;
}

/** How the second half of a rule begins. */
const FOLLOWS = /^(?:应当?(?!自)|不|可以|由|按|依|构成|为|视为|负|处|无效|适用)/;

/** "格式条款和非格式条款不一致的，应当采用非格式条款。" tells what follows from a case. */
export function caseIn({ text }: Fact) {
  const [, met = '', follows = ''] = /^([^是：；]{6,}的)，([^；]+?)。?$/.exec(text) ?? [];
  // "明显超过限度的" leaves open what does.
  if (!met || !FOLLOWS.test(follows) || /^[ad]/.test(wordsOf(met)[0]?.tag ?? '')) return;
  const question = /^(?:应|不得|可以|由|按|依)/.test(follows) ? '应当怎样处理？' : '法律后果是什么？';
  return { question: `${met}，${question}`, answer: follows };
}
