import type { Section } from './section';
import { nameOf } from './sections';
import { COMMON, isDoing, leastRarity, NOUN, rarityOf, TAIL, wordsOf } from './words';

const LONGEST_NAME = 12;
const LONGEST_LATIN = 24;
export const longestName = (text: string) => (/^\w/.test(text) ? LONGEST_LATIN : LONGEST_NAME);
const FUNCTION = /^(?:[cdpruyeqf]|uj|ul|uz|ug)/;

/** Where a text gives a thing its name. */
const NAMING = new RegExp(
  [
    '(?:叫(?:[做作]|(?![做作]))|称[为作]|称之为|[又也亦俗史世统简]称为?|名为|定义为)([\\p{L}\\d·]{2,8})(?=[，。；、（和]|$)',
    '[“《]([\\p{L}\\d·]{2,12})[”》]',
    '\\*\\*([\\p{L}\\d·]{2,12})\\*\\*',
    '^(?:[-*•]\\s*|\\d+[.、)）]\\s*)?([\\p{Script=Han}\\d·]{2,8}|[\\w-]{2,24})：',
    '^- ([\\p{L}\\d·]{2,12}?)的[\\p{Script=Han}、]{2,8}是',
    '(?<=^|[，。；])([\\p{L}\\d·]{2,10}?)(?:是指|指的是|是一种)',
  ].join('|'),
  'gmu',
);
const NO_NAME = /[的是在和]|[总都也还就只]$|^(?:[这那它第满]|[不已]满)/;
/** "线粒体是…" */
const EXPLAINED = /(?<=^|[。；])([\p{L}\d·]{2,12}?)(?:就是|是|指|叫)/gmu;

/** What a text calls by a name, also where the dictionary would cut it into several words. */
export function namesIn(sections: Section[], whole: string) {
  const named = [...whole.matchAll(NAMING)].map(([, ...names]) => names.find(Boolean) ?? '');
  const explained = [...whole.matchAll(EXPLAINED)].map(([, subject = '']) => subject);
  const titled = sections.flatMap(({ title, isOpening }) =>
    (isOpening ? '' : nameOf(title)).split(/[^\p{L}\d·]+|[的与和及]/u),
  );
  const likely = new Set([...explained, ...titled]);
  return new Set([
    ...named.filter((name) => !NO_NAME.test(name)),
    ...[...likely].filter((name) => isName(name, whole)),
  ]);
}

function isName(text: string, whole: string) {
  if (text.length < 2 || text.length > longestName(text)) return false;
  const words = wordsOf(text);
  const [first, last] = [words[0], words[words.length - 1]];
  if (isDoing(words)) return false;
  if (!first || !last || words.some(({ tag, word }) => FUNCTION.test(tag) && !TAIL.test(word))) return false;
  if (words.length === 1) return NOUN.test(last.tag) && rarityOf(text) >= leastRarity(text, last.tag);
  const says = words.slice(1, -1).some(({ tag, word }) => tag === 'v' && rarityOf(word) < COMMON);
  if (says || !(NOUN.test(last.tag) || last.tag === 'v' || TAIL.test(last.word))) return false;
  // "分泌蛋白" is a name for all its verb, "开通大运河" is none: the text doesn't keep saying it.
  return comes(text, /^[vm]$/.test(first.tag) ? 3 : 2, whole);
}

function comes(text: string, times: number, whole: string) {
  let at = -1;
  for (let time = 0; time < times; time++) {
    at = whole.indexOf(text, at + 1);
    if (at < 0) return false;
  }
  return true;
}
