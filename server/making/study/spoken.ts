import { grouped } from '@/lib/grouped';
import { ASKS } from './asks';

const TIME =
  '(?:\\d{2,4}[-/.年]\\d{1,2}[-/.月]\\d{1,2}日?\\s+)?(?:[上下]午|晚上)?\\s?\\d{1,2}:\\d{2}(?::\\d{2})?';
/** "小鹿 19:02" above what somebody wrote, and "[20:11] 王一鸣: …" before it. */
const SPEAKER = new RegExp(
  `^(?:\\S.{0,20}?\\s+${TIME}$|${TIME}\\s+\\S{1,8}$|\\[?${TIME}\\]?\\s+[^：:]{1,16}[：:]\\s*|[^：:\\s]{1,16}\\s*[\\[(（]${TIME}[\\])）][：:]?\\s*)`,
);

/** "老姜：…" */
const NAMED =
  /^(?!(?:[问答借贷错对误AQ]|正确|注意?|例[如子]?|解析)\d*[：:])([^\s：:，。]{1,8})[：:]\s*(?=\S)/;
/** Several who each say something again and again have a chat, and no list. */
const [OFTEN, SEVERAL, MOST] = [3, 2, 0.7];
function areNamed(lines: string[]) {
  const said = grouped(
    lines.filter((line) => NAMED.test(line)),
    (line) => NAMED.exec(line)?.[1],
  );
  const often = [...said.values()].filter(({ length }) => length >= OFTEN);
  return often.length >= SEVERAL && often.flat().length > MOST * lines.filter(Boolean).length;
}

/** A chat without who wrote when; an answer stands right below its question. */
export function withoutSpeakers(text: string) {
  const lines = text.split('\n').map((line) => line.trim());
  const speaker = areNamed(lines) ? NAMED : SPEAKER;
  if (lines.filter((line) => speaker.test(line)).length < 2) return text;
  const said: string[] = [];
  for (const line of lines) {
    const words = line
      .replace(speaker, '')
      .replace(/^@\S+\s+/, '')
      .replace(/\[\p{Script=Han}{1,3}\]/gu, '');
    if (words !== line && !ASKS.test(said.at(-1) ?? '')) said.push('');
    if (words) said.push(words);
  }
  return said.join('\n');
}

/** Who lectures speaks to somebody. */
const LECTURES = /同学们?|大家|咱们|(?:那|好)我们|[，。\s](?:嗯|呃|对吧|是吧|好吧)|[吗呢啊]，|听清楚|记住/g;
const LEAST_SPOKEN = 4;
/** "那我们先看第一个呢，" */
const BEGINS =
  /(?<=^|[。？！，；\s])(?:(?:那么?|然后|好的?|嗯|呃|哎|接着|所以|首先|其次|最后|还有|另外|再有?|(?:先|再|接着)?[说讲看](?:一下)?|我们|咱们|第[一二三四五六七八九](?:个|(?=[，呢\s]))|[一另再有]个)(?:呢|啊|是|就)?[，、\s]?)+(?=\p{Script=Han}{2})/gu;
/** "青苗法呢，就是…", "什么叫肾糖阈呢 就是…" */
const TELLS =
  /(?<=^|[。？！，；\s])(?:什么(?:叫|是))?([^，。？！；：\s]{2,12}?)(?:[呢啊嘛]?[，？\s]+(?:它?(?:其实)?就是|指的?是)|是(?:什么|怎么样?的?|谁)[呢啊]?[，？\s]+(?:就?是)?)/gu;

/** What is said in a lecture, as somebody would write it down. */
export function writtenDown(text: string) {
  if ((text.match(LECTURES)?.length ?? 0) < LEAST_SPOKEN) return text;
  return text
    .replace(/^\s*\d{1,2}:\d{2}(?::\d{2})?\s+(?=\S)/gm, '')
    .replace(BEGINS, '')
    .replace(TELLS, '$1：')
    .replace(/(?<=\p{Script=Han}{2})呢(?=[，\s叫是])/gu, '')
    .replace(/(?<=[。！])(?=\S)/g, '\n');
}
