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
