import { ASKS } from './asks';

const TIME =
  '(?:\\d{2,4}[-/.年]\\d{1,2}[-/.月]\\d{1,2}日?\\s+)?(?:[上下]午|晚上)?\\s?\\d{1,2}:\\d{2}(?::\\d{2})?';
/** "小鹿 19:02" above what somebody wrote, and "[20:11] 王一鸣: …" before it. */
const SPEAKER = new RegExp(
  `^(?:\\S.{0,20}?\\s+${TIME}$|\\[?${TIME}\\]?\\s+[^：:]{1,16}[：:]\\s*|[^：:\\s]{1,16}\\s*[\\[(（]${TIME}[\\])）][：:]?\\s*)`,
);

/** A chat without who wrote when; an answer stands right below its question. */
export function withoutSpeakers(text: string) {
  const lines = text.split('\n');
  if (lines.filter((line) => SPEAKER.test(line.trim())).length < 2) return text;
  const said: string[] = [];
  for (const raw of lines) {
    const line = raw.trim();
    const words = line
      .replace(SPEAKER, '')
      .replace(/^@\S+\s+/, '')
      .replace(/\[\p{Script=Han}{1,3}\]/gu, '');
    if (words !== line && !ASKS.test(said.at(-1) ?? '')) said.push('');
    if (words) said.push(words);
  }
  return said.join('\n');
}
