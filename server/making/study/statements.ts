import { explainedIn } from './definitions';
import { type Word, wordsOf } from './words';

/** What points to something else, speaks to the reader, or is only supposed. */
const ELSEWHERE = new RegExp(
  [
    '\\p{Script=Han}(?: \\p{Script=Han}|\\.)|[?？＿…!！]|_{2,}|[（(][\\s　]*[）)]|[：:]$',
    '[您你咱]|(?<!自)我(?!国)|这(?!就?[是叫称])|那(?!么)|此(?!外)|本(?=[法章节书课文条例款次])|两者|二者|[前后](?:者|一种)|前款|[上前]述|[上下]面|前面|后面|[下如]列|以下(?=[几两三四])|[如见][图表]|[图表]\\s?\\d',
    '另有规定|其中|再[次度]|默认|假设|假如|假定|比如|例如|譬如|(?:^|，)建议|不妨|注意|记得|别忘|陷阱|误以为|答题|考试|考[点查]|得分|老师',
  ].join('|'),
  'iu',
);
/** What stands before says of what; "也" and "还" say that there is more. */
const GOES_ON =
  /^(?:其|第|期限|如(?!果)|例题|材料(?!力学|科学)|[【(（]?(?:例|解|答|分析|思路)[题\d]*[】)）：: ]|另|同时|同样|因此|所以|于是|但|不过|然而|而|否则|反之|此外|一般|通常|主要|最后|最终|然后|接着|首先|其次|再|先[把将用由]|后来|当时|整个|[前后两三四五六七八九十][两二三四五六种个条项]|大会|会议|条约|双方|作者|文章|实验|结果|多数|少数|有的|有些|有时|一些|许多)|^[^，]*(?:也|还(?!原)|却|仍|又|(?<![原规法细准通])则|[它她]|(?<!其)他(?!人))/;
/** "1972年，…": nothing else tells a year so surely. */
const DATE = /^((?:公元前)?\s?\d{1,4}\s?年(?:\s?\d+\s?月)?(?:\s?\d+\s?日)?)，/;

const isNominal = ({ tag }: Word) => /^(?:n|l$|j|eng|x$|i$|b$|vn|an|s$|g$)/.test(tag);

/** Whether a sentence says something by itself, wherever it is read: of a subject that it names. */
export function isWhole(sentence: string) {
  if (ELSEWHERE.test(sentence) || GOES_ON.test(sentence) || !/^[\p{L}\d“《].{0,88}。$/u.test(sentence))
    return false;
  return !!explainedIn(sentence) || namesSubject(wordsOf(sentence.replace(DATE, '')));
}

/** "细胞膜…", "自权利受到损害之日起…的，人民法院…", "向法院请求保护权利的期间为…" */
function namesSubject(words: Word[]) {
  const [first] = words;
  if (!first || isNominal(first)) return !!first;
  const comma = words.findIndex(({ word }) => word === '，');
  const subject = words[(comma < 0 ? words.findIndex(({ tag }) => tag === 'uj') : comma) + 1];
  return /^[pvcd]/.test(first.tag) && !!subject && isNominal(subject);
}
