import { type Word, wordsOf } from './words';

/** What a stretch of text speaks of, where it seems to part from what it says. */
type Parted = { name: string; by: By; score: number };

/** What the two are parted by. */
type By = 'colon' | 'sign' | 'word' | 'words' | 'gap' | 'blank' | 'equals' | 'verb' | 'number' | 'date';
/** A place where a text could part: its name ends `at`, and what is said begins at `end`. */
type Border = { by: By; score: number; at: number; end: number };

/** What writers put between a name and what they say of it. Of several in one text the one with the highest score counts. */
const SIGNS: [by: By, score: number, sign: RegExp][] = [
  // "影响：…", but not "3：1"
  ['colon', 10, /\s*(?<!\d)[：:](?!\/\/)\s*|(?<=[\p{L}）)]\d?)\s*[：:](?=\s*\p{L})\s*/gu],
  // "abandon /əˈbændən/ v. 放弃", "die Küche, -n  厨房"
  [
    'word',
    10,
    /(?<=^[^\p{Script=Han}/[]*[\p{L}.)-])\s+(?:(?:\/[^/]+\/|\[[^\]]+\])\s*)?(?=\p{Script=Han}|…|(?:n|v[ti]?|adj?|a|adv|prep|conj|pron|num)\.)/gu,
  ],
  ['sign', 9, /\s+(?:[-–—⸺=＝≈~～┃│]|<?[-=]+>|[→⇒➡]\uFE0F?)\s+/g],
  ['gap', 9, /\t\s*|\s{2,}|(?<=^【[^】]{1,20}】)/g],
  [
    'sign',
    8,
    /(?<!^)(?:——|⸺|(?<=[\p{L}）)])\s*(?:…{1,3}|[.·]{4,})\s*(?=[\p{L}\d≤≥<>＜＞])|[→⇒➡]\uFE0F?|[=-]>|(?<=^[^=]*\p{Script=Han})[-～~](?=[\p{Script=Han}《“]))/gu,
  ],
  [
    'blank',
    7,
    /(?<=[\p{Script=Han}\p{Script=Hiragana}）)》”"]) (?=[^\s÷×+−/])|(?<=[^\s÷×+−/]) (?=[\p{Script=Han}《“"])/gu,
  ],
  // It also joins names: "秦岭—淮河一线是…"
  ['sign', 5.5, /(?<=[^—])—(?=[^—])/g],
  ['equals', 6, /(?<![<>!=≤≥])[=＝](?!=)/g],
];

/** "27年8月1日", "1921.7", "18世纪60年代" */
const DATE =
  /^(?:公元前?|前)?(?:\d{1,2}世纪(?:\d0年代)?[初中末后]?[期叶]?|\d{2,4}(?:[.．]\d{1,2}(?:[.．]\d{1,2})?|年(?:\d{1,2}月(?:\d{1,2}日)?)?)?(?:\s*[-–—~～至]\s*\d{2,4}(?:年|[.．]\d{1,2})*)?年?代?)(?=\s*[：:，]?\s*[\p{Script=Han}《“"])(?!\s?[年月日个元人分秒倍条度米词])/u;
/** With these begins what is said of something. */
const SAYS =
  /^(?:[要应须需先无没有用会能可多主不均]|应当|必须|不[得能可准宜应会超低高少]|可以|只[能有要]|严?禁止?|首[先选次]|最.|[具含]?有|没有|包括|包含|分[为成]?|起源|位于|需要|表示|说明|取决|导致|引起|表现|提出|[^的]*于)$/;
/** They belong to what is said: "细胞膜|主要由脂质组成", "行驶里程|达到60万千米". */
const PREPARES = /^(?:主要|一般|通常|大约|约占?|大多|每.|达到?|超过|至)$/;
/** What things are called by, as the dictionary tags it. */
const NOUN = /^(?:[nljxst]|vn|eng)/;
/** Ends so, and isn't over: "和", "of the". */
const OPEN =
  /[和与或及、对把被将向于以而且并若，]$|(?:^|\s)(?:of|the|an?|and|or|in|on|to|with|for|by|from|that|which|v\.|it)$/i;
/** Begins as nothing that has a name: "它", "但", "第一". */
const NO_NAME =
  /^(?:[，、的了是为]|指(?=.{4})|(?:它|其(?!他|中)|这|那|该|此|同[年月时]|但|而|所以|因此|如果|因为|于是|并|且|也|还|又|再|就|都|则|却|以及|或|由|把|被|将|从而|位于)(?!\p{Script=Han}{0,2}[论法律说]))|^(?:第[一二三四五六七八九十]+|[两三四五六七八九十]大|一共|另外|综上|因此|首先|其次|最后|总之)$/u;

/** A text of the same length in which nothing is found that stands in brackets or quotes. */
const masked = (text: string) =>
  text.replace(
    /（[^（）]*）|\([^()]*\)|《[^《》]*》|“[^“”]*”|"[^"]*"|「[^「」]*」/g,
    (part) => `“${'＿'.repeat(part.length - 2)}”`,
  );

/** No name is as long as this. */
const REACH = 80;

/** Where a stretch parts best, and how sure that is: no more than a hint to whoever has learnt how notes are written. */
export const partedIn = (text: string) =>
  readingsOf(text).reduce<Parted | undefined>(
    (best, one) => (one.score > (best?.score ?? 0) ? one : best),
    undefined,
  );

/** Each way in which a stretch could part. */
function readingsOf(text: string): Parted[] {
  const mask = masked(text).slice(0, REACH);
  return [...signsIn(mask), ...dateIn(text), ...wordsIn(text, mask)].flatMap(({ by, score, at, end }) => {
    const name = text
      .slice(0, at)
      .replace(/[，,\s]+$/, '')
      .replace(/^【([^】]+)】$/, '$1');
    if (!/[\p{L}\d]/u.test(text.slice(end)) || !/[\p{L}\d]/u.test(name)) return [];
    return { name, by, score: score - faultsOf(name, mask.slice(0, at).trim(), by) };
  });
}

/** "由双方"" and "每次" speak of nothing new. */
export const namesThing = (name: string) => !/^(?:[pdrcmu]|v(?!n))/.test(wordsOf(name)[0]?.tag ?? '');

/** How much speaks against a name that ends here. */
function faultsOf(name: string, seen: string, by: By) {
  const isSign = by === 'colon' || by === 'sign';
  const inner = (seen.match(/[\s=→：是]/g)?.length ?? 0) + 3 * (seen.match(/[，；]/g)?.length ?? 0);
  return (
    0.12 * Math.max(0, name.length - 8) +
    (by === 'word' ? 0 : isSign ? 0.5 : 1.5) * inner +
    (NO_NAME.test(name) || OPEN.test(seen) ? 5 : 0) +
    // "疑|是地上霜"
    (!isSign && /^\p{Script=Han}$/u.test(name) ? 2 : 0)
  );
}

const signsIn = (text: string): Border[] =>
  SIGNS.flatMap(([by, score, sign]) =>
    [...text.matchAll(sign)].map(({ 0: found, index }) => ({
      by,
      score,
      at: index,
      end: index + found.length,
    })),
  );

function dateIn(text: string): Border[] {
  const { length = 0 } = DATE.exec(text)?.[0] ?? '';
  return length > 2 ? [{ by: 'date', score: 9, at: length, end: length }] : [];
}

/** Where a name ends because a verb or a number follows: "高血压危象|首选硝普钠", "食品经营许可证有效期|5年". */
function wordsIn(text: string, mask: string): Border[] {
  const borders: Border[] = [];
  const words = wordsOf(text.slice(0, REACH));
  let at = 0;
  /** Where the words began that only prepare what is said, and what stands before them. */
  let from = 0;
  let name: Word | undefined;
  for (const [place, { word, tag }] of words.entries()) {
    const [before, next] = [words[place - 1], words[place + 1]];
    if (!PREPARES.test(before?.word ?? '') && !SAYS.test(before?.word ?? '') && before?.tag !== 'd')
      [from, name] = [at, before];
    const isNumber = /^\d/.test(word);
    const isHidden = mask[at] === '＿' || /(?:[\d±:：.~～/^-]|\d[年月到至])$/.test(text.slice(0, at));
    const isAfterName = NOUN.test(name?.tag ?? '');
    // But "外部招募|带来新思想"
    const isVerb = isAfterName && /^(?:v(?!n)|[dp])/.test(tag) && words[0]?.tag !== 'v';
    if (!isHidden && next?.word !== '的') {
      if (isNumber || SAYS.test(word) || next?.word === '了')
        borders.push({ by: isNumber ? 'number' : 'verb', score: 5, at: from, end: from });
      else if (isVerb) borders.push({ by: 'verb', score: 4, at: from, end: from });
      // "乙烯|平面型": hardly more than a guess.
      else if (isAfterName) borders.push({ by: 'words', score: 1, at, end: at });
    }
    at += word.length;
  }
  return borders;
}
