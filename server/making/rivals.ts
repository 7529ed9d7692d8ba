import type { Fact } from './facts';
import { numbersLike } from './numbers';
import { isPerson } from './people';
import type { Row, Term, Vocabulary } from './terms';

const shared = (one: string, other: string) => {
  let length = 0;
  while (length < Math.min(one.length, other.length) && one.at(-1 - length) === other.at(-1 - length))
    length++;
  return length;
};

/** The last character of a noun tells what it names: a person, a place, a substance, an amount, a rule, … */
const ENDINGS = [
  '人者员家师士客民族帝王皇后将臣徒商兵官吏相侯祖宗',
  '国省州市县城都镇江河湖海山洲洋岛原漠峡港区寺宫殿带圈',
  '朝代纪世期年',
  '膜体核质液泡器胞壁网孔仁粒素酶酸糖脂盐醇烃气水油料物蛋白金铁石岩土',
  '力量度率值能压流速功热温距差比数频波积重本价',
  '法律制度令税权则约章典规策责任效',
  '理论说学派义观律式图书集记史经诗',
  '战役变乱盟治盛争命动会世',
  '性状态象征感',
  '化裂合解成应换递导射用',
];

/** Above 0 for things of a kind, below where they are plainly of two. */
function kinship(one: string, two: string) {
  const [kinds, others] = [one, two].map((text) =>
    ENDINGS.filter((ending) => ending.includes(text.at(-1) ?? '')),
  );
  if (!kinds?.length || !others?.length) return 0;
  return kinds.some((kind) => others.includes(kind)) ? 2 : -3;
}

const LIKE = 4;

/** Finds what could stand in the place of a term and be wrong there: others of its kind from the same text. */
export function rivalFinder(facts: Fact[], { terms, rows, countOf }: Vocabulary) {
  const all = new Map<string, Term>();
  for (const term of [...terms.values()].flat()) if (term.tag !== 'm') all.set(term.text, term);
  const siblings = listed([...rows.values()].flat());
  const same = sameThings(facts, terms);

  /** How much alike two terms are; below 0 where one gives the other away. */
  function likeness(term: Term, other: Term) {
    const [one, two] = [term.text, other.text];
    if (one.includes(two) || two.includes(one) || /^\w/.test(one) !== /^\w/.test(two)) return -1;
    if (same.get(one)?.has(two) || one.replace(/[朝代]$/, '') === two.replace(/[朝代]$/, '')) return -1;
    const isQuoted = term.tag.length > 1 && /[“《]/.test(term.tag + other.tag);
    return (
      (siblings.get(one)?.has(two) ? 4 : 0) +
      Math.min(shared(one, two), 2) * 3 +
      (isPerson(term) && isPerson(other) ? 3 : kinship(one, two)) +
      (term.tag === other.tag ? (isQuoted ? 4 : 2) : term.tag[0] === other.tag[0] ? 1 : -2) +
      (Math.abs(one.length - two.length) < 2 ? 1 : 0) +
      Math.min(countOf(two), 3) / 6
    );
  }

  return (fact: Fact, term: Term, most: number): string[] => {
    if (term.tag === 'm') {
      const near = numbersLike(term.text);
      return near.filter((number) => !fact.text.includes(number)).slice(0, most);
    }
    return [...all.values()]
      .filter((other) => !fact.text.includes(other.text))
      .map((other) => ({ text: other.text, like: likeness(term, other) + Math.random() / 4 }))
      .filter(({ like }) => like >= LIKE)
      .sort((one, other) => other.like - one.like)
      .slice(0, most)
      .map(({ text }) => text);
  };
}

const EQUAL = /就是|也叫|又叫|又称|也称|亦称|俗称|简称|即(?!将|使|位|便|可)|是为|同一|一样|等同/;

/** "杨坚就是隋文帝": neither can be wrong where the other is right. */
function sameThings(facts: Fact[], terms: Map<Fact, Term[]>) {
  const same = new Map<string, Set<string>>();
  for (const fact of facts.filter(({ text }) => EQUAL.test(text))) {
    const found = (terms.get(fact) ?? []).map(({ text }) => text);
    for (const one of found) same.set(one, new Set([...(same.get(one) ?? []), ...found]));
  }
  return same;
}

/** Terms that stand beside each other somewhere. */
function listed(rows: Row[]) {
  const siblings = new Map<string, Set<string>>();
  for (const { members } of rows) {
    const row = members.map(({ text }) => text);
    for (const one of row) siblings.set(one, new Set([...(siblings.get(one) ?? []), ...row]));
  }
  return siblings;
}
