/** A sentence can do without these; between figures they count: "3.14". */
const MARKS = /[\s;?、。…"'“”‘’《》〈〉「」『』【】·]|!(?!=)|(?<!\d)[,.:]|[,.:](?!\d)/g;
/** Beside words, these are no more than that: "线粒体/叶绿体". Elsewhere they make a formula. */
const BESIDE_WORDS = /(?<=\p{Script=Han})[-/()[\]](?!\d)|[-/()[\]](?=\p{Script=Han})/gu;

/** "30公里/小时" is as much as "30km/h". */
const MEASURES: Record<string, string> = Object.fromEntries(
  `公里=km 千米=km 厘米=cm 毫米=mm 米=m 天=d 日=d 小时=h 分钟=min 分=min 秒=s 吨=t 千克=kg 公斤=kg 毫克=mg 克=g 毫升=ml 升=l
   兆帕=mpa 千帕=kpa 帕=pa 千瓦=kw 瓦=w 千伏=kv 伏=v 毫安=ma 安=a 摄氏度=° 度=° 字节=b`
    .split(/\s+/)
    .map((pair) => pair.split('=')),
);
const POWERS: Record<string, string> = { 平方: '2', 立方: '3' };
const MEASURED = new RegExp(`(?<=[\\d/万亿]\\s*)(平方|立方)?(${Object.keys(MEASURES).join('|')})`, 'g');
const inLetters = (text: string) =>
  text.replace(MEASURED, (_, power, unit) => `${MEASURES[unit]}${POWERS[power] ?? ''}`);

/** Words that only join others: "氧气的密度", "后来明成祖", "呈碱性", "1842年", "唐朝". But "我的" is not "我". */
const JOINING =
  /(?<![我你您他她它们谁目有])的|^(?:后来|随后|于是|因此|所以|其中)(?=..)|^[呈显](?=..)|(?<=..)[为是]$|(?<=\d{3})年(?!\d)|(?<=[夏商周秦汉晋隋唐宋元明清])[朝代]/g;
const DIGITS = '零一二三四五六七八九';
const UNITS: Record<string, number> = { 十: 10, 百: 100, 千: 1000, 万: 1e4, 亿: 1e8 };
/** "一百零五" and "二十", but of "一九四九" each digit alone */
const NUMERAL = /(?:[一二三四五六七八九]?[十百千]零?)+[一二三四五六七八九]?|[零一二三四五六七八九]/g;
function figuresOf(numeral: string) {
  let value = 0;
  for (const [, digit = '', unit = ''] of numeral.matchAll(/([一二三四五六七八九]?)([十百千]?)/g))
    value += (digit ? DIGITS.indexOf(digit) : Number(!!unit)) * (UNITS[unit] ?? 1);
  return String(value);
}

/** "三年" as "3年" */
export const inFigures = (text: string) => text.replaceAll('两', '二').replace(NUMERAL, figuresOf);

/** "1.2万" is as much as "12000". */
const multiplied = (text: string) =>
  text.replace(/(\d+(?:\.\d+)?)([百千万亿])(?!\d)/g, (_, count, unit) =>
    String(Math.round(count * (UNITS[unit] ?? 1))),
  );

/** A number that is written in groups: "30,000". */
const GROUPED = /(?<!\d,?)\d{1,3}(?:,\d{3})+(?!,?\d)/g;
const inOne = (text: string) => text.replace(GROUPED, (number) => number.replaceAll(',', ''));

/** What a keyboard writes for signs that a book prints otherwise. */
const TYPED: [RegExp, string][] = [
  [/[∶꞉ː]/g, ':'],
  [/[∕⁄]/g, '/'],
  [/[‐‒–—―−]+|(?<=.)[~〜∼]/g, '-'],
  [/[✕✖╳⨯∗*]|(?<=\d\s*)x(?=\s*\d)/g, '×'],
  [/[•・‧⋅∙]/g, '·'],
  // Those of "f'(x)" and "y'" are no quotation marks.
  [/′/g, "'"],
  [/(?<![\w'"])([a-z])'(?![a-z])/g, '$1′'],
  // "CuSO4.5H2O"
  [/[.·](?=\d*h2o)/g, ''],
  [/≦|⩽|<=/g, '≤'],
  [/≧|⩾|>=/g, '≥'],
  [/!=/g, '≠'],
  [/[∆△]/g, 'δ'],
  // Nobody takes "37度" for an angle where degrees of warmth are asked for.
  [/°\s*c(?![a-z])/g, '°'],
];
const asTyped = (text: string) => TYPED.reduce((rest, [signs, one]) => rest.replace(signs, one), text);

/**
 * A typed answer without what tells nothing: how wide its signs are, capitals, blanks, punctuation, which figures it
 * writes, and words that only join others.
 */
function compared(text: string) {
  const small = text
    .replace(/[º˚]/g, '°')
    // "O(n²)" is typed as "O(n^2)", but "10²" is no 102.
    .replace(/(?<=\d)(?=[⁰¹²³⁴-⁹⁻])/g, '^')
    .normalize('NFKC')
    // Only now: "℃" holds a capital.
    .toLowerCase();
  const narrow = asTyped(small)
    .replace(/\^[({](-?\w+)[)}]/g, '^$1')
    // Only a number's power changes what it is: "SO4^2-" is typed as "SO42-".
    .replace(/(?<!\d)\^|(?<=[a-z]\d)\^/g, '')
    .replace(/(?<=\d)[至到](?=\d)/g, '-')
    // "0.750" is as much as "0.75".
    .replace(/(?<=\d)(?:\.0+|(\.\d*[1-9])0+)(?!\d)/g, '$1')
    .replace(/(?<=\d)\s*:\s*(?=\d)/g, ':')
    .replace(/(?<=\b(?:ctrl|alt|shift|win))[\s+-]+(?=\w)/g, '+')
    .replace(/[×÷]/g, (sign) => (sign === '×' ? '*' : '/'))
    // "1.0×10-14" is a power that lost its height when it was copied.
    .replace(/(?<=\d\s*\*\s*10)(?=-?\d)/g, '^');
  // Two numbers stay apart, "1895 2亿", and the groups of one may have blanks between them.
  const grouped = inOne(inOne(inLetters(narrow)).replace(/(?<=\d)[\s,;、和与及]+(?=\d)/g, ','));
  const told = grouped
    .replace(MARKS, '')
    .replace(BESIDE_WORDS, '')
    .replaceAll('〇', '零')
    .replace(/百分之([\d.零一二两三四五六七八九十百]+)/g, '$1%');
  // "2个小时" is as much as "2小时".
  const words = multiplied(inFigures(multiplied(told)))
    .replace(/(?<=\d)个(?=[月小])/g, '')
    .replace(/(?<=\d)比(?=\d)/g, ':');
  return inLetters(words).replace(JOINING, '') || words || narrow;
}

/** "费用偏差CV" is called either, and "z=1.96" is told by its amount. */
const PARTS = /^(\p{Script=Han}{2,})([a-z]{2,})$|^[a-z]=(.+)$/u;
const GAP = /[_＿]{2,}|[(（]\s*[)）]/;
/** "滴" behind "40-60"; "万" would be another number. */
const UNIT = /^(?![十百千万亿])(?:\p{Script=Han}{1,2}|°?[a-z]{0,3}[23]?(?:\/[a-z]+)?)$/u;
/** "cm" for "长几厘米？" */
const askedIn = (sentence: string) => compared(`1${sentence.split(/多少|几/)[1] ?? ''}`).slice(1);
const IN_ORDER = /顺序|依次|先后|排[列序]|分别/;
/** "等长（静力性）" is called either, but "加速（不是匀速）" isn't. */
const CALLED_ALSO = /^([^（(]*\p{Script=Han})[（(](?![不非除注如例]|\d)([^（()）]{2,})[）)]$/u;
/** "DNA（脱氧核糖核酸）", "Ca（钙）", "λ/2（半个波长）" */
const SIGNED = /^([A-Z]\w*|[a-z]\w+|[a-zα-ω][*/^\dα-ω]+)[（(](?![不非除注如例])(\p{Script=Han}+)[）)]$/u;
/** "1（一）", "三十（30）日" */
const NUMBER = '[\\d零〇一二两三四五六七八九十百千万亿]+\\p{Script=Han}?';
const TWICE = new RegExp(`(${NUMBER})[（(](${NUMBER})[）)]`, 'gu');
const withoutRepeats = (text: string) =>
  text.replace(TWICE, (whole, one, other) =>
    one !== other && compared(one) === compared(other) ? one : whole,
  );
/** "由____和____交替连接构成" */
const JOINED = /^\s*[和与及、]\s*$/;
const BETWEEN =
  /[、，,；;\s]+|(?<=\p{Script=Han}{2}|[\da-z]\p{Script=Han}?)[和与及](?=\p{Script=Han}{2}|[\da-z])/iu;
/** "①3:1 ②1:1" */
const NUMBERED = /[①-⑳⑴-⒇]|(?<![\p{L}\d])[(（]\d{1,2}[)）]|(?<!\S)\d{1,2}[.．、](?!\d)/u;
/** "took / should take": either will do. "km/h" and "TCP/IP" are one, and "氢 / 氧" may be two things. */
const EITHER = /(?<=[a-z)])\s+\/\s+(?=[a-z(])/i;
/** What parts several answers, the surest first */
const PARTING = [NUMBERED, BETWEEN, /[、，,；;]+/, /[/|。\n]+/];
/** What stands beside each other, in whatever order. */
const listed = (text: string) => text.split(BETWEEN).map(compared).filter(Boolean).sort();

/** What a number is of */
const NAME = /^\p{Script=Han}{2,}$/u;
/** What stands in one of two answers, and in the same order in the other, makes another of it: "非金属". */
const OTHERWISE = /[不非无未反负逆异]/;

/** Genes, which are told apart by their capitals alone: "AaBb", "XᴮXᵇ" */
const GENES = /(?<![a-z]|\d\s*)(?:(?:([a-z])\1)+|x[a-z](?:x[a-z]|y))(?![a-z])/gi;
const genesOf = (text: string) => text.normalize('NFKC').match(GENES)?.join() ?? '';
const haveOtherCapitals = (one: string, other: string) =>
  one !== other && one.toLowerCase() === other.toLowerCase();

/** What is longer is no answer to a gap, and takes long to compare. */
const LONGEST = 1000;
/** Several answers are typed in the order of their gaps. Beside one gap, its `sentence` may be repeated: "206块". */
export function isRightAnswer(typed: string, answers: (string | number)[], sentence = ''): boolean {
  if (Math.max(typed.length, answers.join().length, sentence.length) > LONGEST)
    return typed.trim() === answers.join().trim();
  const key = withoutRepeats(answers.join());
  if (haveOtherCapitals(genesOf(typed), genesOf(key))) return false;
  const [given, right] = [compared(withoutRepeats(typed)), compared(key)];
  if (given === right || PARTS.exec(right)?.slice(1).includes(given)) return true;
  const names = (CALLED_ALSO.exec(key) ?? SIGNED.exec(key))?.slice(1) ?? [];
  if (names.some((name) => isRightAnswer(typed, [name], sentence))) return true;
  // "当期损益（管理费用）" for "管理费用"
  const said = CALLED_ALSO.exec(typed.trim())?.slice(1) ?? [];
  if (said.some((name) => isRightAnswer(name, answers, sentence))) return true;
  // "0.5mol，1mol", where "mol" stands behind each gap
  const [before = '', ...behind] = sentence.split(GAP);
  const bare = behind.reduce((rest, part) => {
    const words = /^\s*[\p{L}%℃Ω]+(?:\/\p{L}+)?/u.exec(part)?.[0].trim() ?? '';
    // "12月4日" for "__月__日是国家宪法日"
    const unit = [words, words.slice(0, 2), words.slice(0, 1)].find((one) => one && rest.includes(one));
    return unit ? rest.replace(unit, ' ') : rest;
  }, typed);
  if (behind.length > 1 && /^\d/.test(right) && compared(bare.trim()) === right) return true;
  const [after, ...others] = behind;
  // "唐代 陆羽" for "____代的____": each as if it stood alone
  const [each, own] = [typed, key].map((text) =>
    // "半径 150，间距 120"
    PARTING.map((sign) => text.split(sign).filter((one) => one.trim())).find(
      ({ length }) => length === behind.length,
    ),
  );
  const isEachRight = (one: string, at: number) =>
    isRightAnswer(one, [own?.[at] ?? ''], `${behind[at - 1] ?? before}__${behind[at]}`);
  if (others.length && own && each?.every(isEachRight)) return true;
  const ways = others.length ? [] : key.split(EITHER);
  if (ways.length > 1 && ways.some((way) => isRightAnswer(typed, [way], sentence))) return true;
  // "3克" for "____克", and "3" where the key says "3克"
  const isGoneOnWith = (words: string) =>
    given === compared(key + words) || compared(typed + words) === right;
  if ([1, 2, 3].some((count) => isGoneOnWith((after ?? '').trim().slice(0, count)))) return true;
  // "e______" begins the word already.
  const [begun = ''] = /[a-z]+$/i.exec(before) ?? [];
  if (begun && compared(begun + typed) === right) return true;
  const areAlike = others.length
    ? [after ?? '', ...others].slice(0, -1).every((part) => JOINED.test(part))
    : answers.length < 2;
  if (areAlike && !IN_ORDER.test(sentence)) {
    const [own, all] = [listed(typed), listed(key)];
    if (all.length > 1 && all.every((one) => !/^\d/.test(one)) && own.join() === all.join()) return true;
  }
  const asked = askedIn(sentence);
  const [, amount, unit = ''] = /^([\d.-]+)(.*)$/.exec(right) ?? [];
  if (unit && given === amount && asked.startsWith(unit)) return true;
  const more = given.startsWith(right) ? given.slice(right.length) : '';
  // "5m" is no answer to "长几厘米？".
  const isOther = /^[a-z]/.test(more) && /^[a-z]/.test(asked) && !asked.startsWith(more);
  const isMeasured = amount && !unit && !isOther && !/^\s*[\p{L}%℃]/u.test(after ?? '');
  if (isMeasured && more && UNIT.test(more)) return true;
  const place = right ? given.indexOf(right) : -1;
  if (place < 0 || after === undefined || others.length) return false;
  const lead = given.slice(0, place);
  // Who writes "to seeing" behind "to" hasn't seen it.
  if (/[a-z]/.test(lead)) return false;
  // "半径150" for "半径不应大于____米"
  const isNamed = /^\d/.test(right) && NAME.test(lead) && !OTHERWISE.test(lead);
  const clause = before.split(/[，,。；;]/).at(-1) ?? '';
  return (
    (compared(before).endsWith(lead) || (isNamed && compared(clause).includes(compared(lead)))) &&
    compared(after).startsWith(given.slice(place + right.length))
  );
}

/** "高斯-克吕格投影" for "高斯投影": whether it may mean the same, which only its learner can tell. */
export function isNearAnswer(typed: string, answers: (string | number)[]) {
  const [short = '', long = ''] = [compared(typed), compared(answers.join())].sort(
    (one, other) => one.length - other.length,
  );
  let more = '';
  let at = 0;
  for (const sign of long)
    if (sign === short[at]) at++;
    else more += sign;
  return short.length > 1 && /\p{L}/u.test(short) && at === short.length && !OTHERWISE.test(more);
}

type QuizQuestion = { answer?: string | number | null; options: string[] };

/** Where the right option stands, or -1. An answer is a letter, a place from 0, or the option's own text. */
export function getQuizCorrectIndex({ answer, options }: QuizQuestion) {
  if (typeof answer === 'number') return answer;
  const text = answer?.trim() ?? '';
  if (/^[a-f]$/i.test(text)) return 'ABCDEF'.indexOf(text.toUpperCase());
  return text && Number.isFinite(Number(text)) ? Number(text) : options.indexOf(text);
}
