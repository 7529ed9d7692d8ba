import type { Fact } from './fact';
import { isName } from './naming';
import type { Noun } from './nouns';
import { numbersLike } from './numbers';
import { isPerson, TITLED } from './people';
import { nameOf } from './sections';
import { NUMBER, type Term } from './terms';
import { isEnglish } from './words';

/** How many characters two texts end alike with. */
export const sharedEnd = (one: string, other: string) => {
  let length = 0;
  while (length < Math.min(one.length, other.length) && one.at(-1 - length) === other.at(-1 - length))
    length++;
  return length;
};

/** Whether one has all characters of the other in their order: "IPv4地址" holds "IP地址". */
function holds(one: string, other: string) {
  let found = 0;
  for (const letter of one.toLowerCase()) if (letter === other[found]?.toLowerCase()) found++;
  return found === other.length;
}

/** A word in the case that it would have in the place of another: only what opens a sentence is written large. */
function placed({ text, at, tag }: Noun, term: Term) {
  if (term.at === 0 && /^[A-Z]/.test(term.text))
    return text.replace(/^[a-z]/, (letter) => letter.toUpperCase());
  return at === 0 && /^nn?$/.test(tag)
    ? text.replace(/^[A-Z](?=[a-z])/, (letter) => letter.toLowerCase())
    : text;
}

/** How a noun ends tells what it names: a person, a town, a place, an organisation, a substance, an amount, a rule, … */
const KINDS = [
  '[人者员家师士客民族帝王皇后将臣徒商兵官吏相侯祖宗]',
  '[省州市县城都镇]',
  '[江河湖海山洲洋岛原漠峡港区寺宫殿带圈]',
  '[国派党军团府局厂院馆社队]|组织',
  '[朝代纪世期年]',
  '[膜体核质液泡器胞壁网孔仁粒酶酸碱糖脂盐醇烃水汽油料物剂蛋白金铁石岩土]|(?<![因要])素|(?<![天语])气',
  '[力量度率值能压流速功热温距差比数频波积重本价]',
  '[法律制令税权则约章典规策责任效]|制度',
  '[理论说学义观律式图书集记史经诗]',
  '[战役变乱盟治盛争命动会世]',
  '[状态象征感]',
  '性',
  '[因要]素|[天语]气',
  '[化裂合解成应换递导射用]',
  '[控节管务理供给求]',
].map((endings) => new RegExp(`(?:${endings})$`));

/** Above 0 for things of a kind, below where they are plainly of two. */
function kinship(one: string, two: string) {
  const [kinds, others] = [one, two].map((text) => KINDS.filter((kind) => kind.test(text)));
  if (!kinds?.length || !others?.length) return 0;
  return kinds.some((kind) => others.includes(kind)) ? 2 : -3;
}

function likeKind(term: Term, other: Noun) {
  const related = kinship(term.text, other.text);
  if (isPerson(term) && isPerson(other))
    // No emperor among writers.
    return TITLED.test(term.text) === TITLED.test(other.text) ? 3 + Math.max(0, related) : -6;
  if (isPerson(term) || isPerson(other)) return -6;
  return isEnglish(term.text) ? 2 : related;
}

const LIKE = 4;

/** Looking through more than these would take long, and the others hardly matter. */
const MOST_NOUNS = 3000;

export type Rivals = {
  /** What could stand in the place of a term and be wrong there: others of its kind from the same text. */
  rivalsOf: (fact: Fact, term: Term, most: number) => string[];
  /** Two names for one thing, or one a kind of the other: neither is wrong where the other is right. */
  isKin: (one: string, other: string) => boolean;
};

export function rivalsIn(sentences: Fact[]): Rivals {
  const all = new Map(sentences.flatMap(({ nouns }) => nouns).map((noun) => [noun.text, noun]));
  const nouns = [...all.values()]
    .filter(({ text, isTerm }) => isTerm || !isEnglish(text))
    .sort((one, other) => other.weight - one.weight)
    .slice(0, MOST_NOUNS)
    .filter((noun) => isPerson(noun) || isName(noun.text));
  const beside = groupsOf(sentences.flatMap(({ rows }) => rows.map(({ members }) => members)));
  const same = groupsOf(sentences.filter(({ text }) => SAME.test(text)).map((fact) => fact.nouns));
  const kinds = new Set(sentences.flatMap(kindsIn));
  /** "过敏原" is of the kind "抗原物质". */
  const explained = new Map(
    sentences.flatMap(({ definition }) =>
      definition ? [[definition.name, /[^的]*$/.exec(definition.meaning)?.[0] ?? ''] as const] : [],
    ),
  );
  const isKin = (one: string, two: string) =>
    !!same.get(one)?.has(two) || !!explained.get(one)?.includes(two) || !!explained.get(two)?.includes(one);

  /** Two options that say the same, or half the same, give each other away. */
  const isSame = (one: string, two: string) =>
    isKin(one, two) ||
    one.replace(/[朝代]$/, '') === two.replace(/[朝代]$/, '') ||
    holds(one, two) ||
    holds(two, one);

  function likeness(term: Term, other: Noun) {
    const [one, two] = [term.text, other.text];
    if (/^\w/.test(one) !== /^\w/.test(two) || isSame(one, two)) return -1;
    if (kinds.has(two) && sharedEnd(one, two)) return -1;
    const isQuoted = term.tag.length > 1 && /[“《]/.test(term.tag + other.tag);
    return (
      (beside.get(one)?.has(two) ? 4 : 0) +
      Math.min(sharedEnd(one, two), 2) * 3 +
      likeKind(term, other) +
      (term.isExplained && explained.has(two) ? 4 : 0) +
      (term.tag === other.tag
        ? isQuoted
          ? 4
          : 2
        : term.tag[0] === other.tag[0] && !isEnglish(one)
          ? 1
          : -2) +
      (isEnglish(one) ? 1 : 1 - Math.max(0, Math.min(Math.abs(one.length - two.length) - 1, 2))) +
      other.weight / 50 -
      (other.isPhrase ? 4 : other.isTopic ? 0 : 2)
    );
  }

  function rivalsOf({ text, section }: Fact, term: Term, most: number) {
    if (term.tag === NUMBER)
      return numbersLike(term.text)
        .filter((number) => !text.includes(number))
        .slice(0, most);
    // What the heading names holds the others: no hormone among "植物激素".
    const whole = nameOf(section.title);
    const likely = nouns
      .filter((other) => other.text !== whole)
      .map((other) => ({ other, like: likeness(term, other) + Math.random() / 4 }))
      .filter(({ other, like }) => like >= LIKE && !text.toLowerCase().includes(other.text.toLowerCase()))
      .sort((one, other) => other.like - one.like);
    const chosen: Noun[] = [];
    for (const { other } of likely) {
      if (chosen.length === most) break;
      if (!chosen.some((one) => isSame(one.text, other.text))) chosen.push(other);
    }
    return chosen.map((other) => placed(other, term));
  }
  return { rivalsOf, isKin };
}

/** "杨坚就是隋文帝": neither can be wrong where the other is right. */
const SAME =
  /就是|原名|本名|笔名|全称|也叫|又叫|又称|也称|亦称|俗称|简称|即(?!将|使|位|便|可)|是为|同一|一样|等同|的代表/;

/** What others are: "与电源负极相连的电极是阴极", "对流层是大气圈的最底层". Any of them could be meant by it. */
const kindsIn = ({ text, nouns }: Fact) =>
  nouns.flatMap((noun) => {
    const after = text.slice(noun.at + noun.text.length);
    return /的$/.test(text.slice(0, noun.at)) && /^(?:，?(?:是|叫|称|统称)|。?$)/.test(after)
      ? noun.text
      : [];
  });

/** For each noun those that stand in a group with it. */
function groupsOf(groups: Noun[][]) {
  const found = new Map<string, Set<string>>();
  for (const group of groups) {
    const texts = group.map(({ text }) => text);
    for (const one of texts) found.set(one, new Set([...(found.get(one) ?? []), ...texts]));
  }
  return found;
}
