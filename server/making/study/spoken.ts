import { countsOf } from '@/lib/counts';
import { sum } from '@/lib/sum';
import { isAside } from './asides';
import { ASKS } from './asks';
import { couplesIn, wordsOf } from './words';

const TIME =
  '(?:(?:\\d{2,4}[-/.年])?\\d{1,2}[-/.月]\\d{1,2}日?\\s+)?(?:[上下]午|晚上)?\\s?\\d{1,2}:\\d{2}(?::\\d{2})?';
/** "小鹿 19:02" above what somebody wrote, and "[20:11] 王一鸣: …" before it. */
const SPEAKER = new RegExp(
  `^(?:\\S.{0,20}?\\s+${TIME}$|${TIME}\\s+\\S{1,8}$|\\[?${TIME}\\]?\\s+[^：:]{1,16}[：:]\\s*|[^：:\\s]{1,16}\\s*[\\[(（]${TIME}[\\])）][：:]?\\s*)`,
);
/** "晚上9:12", "李老师撤回了一条消息", "[语音 12秒]": nobody says it. */
const UNSAID = new RegExp(`^[—\\s-]*${TIME}[—\\s-]*$|(?:撤回了一条消息|加入了?群聊)$`);
const SENT = /\[\p{Script=Han}{1,3}(?: \d+秒)?\]|^@\S+\s+/gu;
/** "老姜：…" */
const NAMED = /^([^\s：:，。]{2,8})[：:]\s*(?=\S)/;
const isPerson = (name: string) => /^[小老阿]/.test(name) || /^(?:nr|x)/.test(wordsOf(name)[0]?.tag ?? '');
/** Chats without hours name several people again and again, and hardly anything else: "卡托普利：…" may stand in notes twice. */
function speakerIn(lines: string[]) {
  const names = lines.flatMap((line) => NAMED.exec(line)?.[1] ?? []);
  const people = [...countsOf(names)].filter(([name, often]) => often > 1 && isPerson(name));
  const areMost = 2 * sum(people.map(([, often]) => often)) > names.length;
  return people.length > 1 && areMost ? NAMED : SPEAKER;
}

/** "不对 1840年", "你确定？" */
const DENIES = /^(?:不(?:[对是]|(?:可以|行|能|会)[！!，,。\s])|错|反了|你?确定)/;
/** "1919！！" behind "五四运动是1921年", and "隋朝，唐朝是完善" behind "科举制是唐朝创立的" */
const putsRight = (words: string, said: string) =>
  DENIES.test(words) ||
  /^\d[^，。]{0,7}$/.test(words) ||
  (words.length < said.length &&
    couplesIn(words).some((two) => /^\p{Script=Han}+$/u.test(two) && said.includes(two)));
/** "对，…" */
const AGREES = /^(?:对[的啊呀]?|是的|没错|嗯+|好[吧的]?)(?:[，。！!\s]+|$)/;
/** "是1842年吧": they aren't sure themselves. */
const GUESSES = /(?:吧|对不|[对是好]吗|是不是)[?？!！。~]*$/;

/** Who types to others leaves out the mark: "醉驾几年不能考". */
const WONDERS =
  /^[^。；：→]{0,30}(?:什么|啥|怎么|哪|几[年月天次个]|谁|多少|多[久长大高远宽深])[^：]*$|[吗呢]$/;
const isQuestion = (words: string) => ASKS.test(words) || WONDERS.test(words);

type Said = { who: string; words: string };

/** What is said in a chat, by whom. Hours stand in a plan, too, where nothing is said below each. */
function saidIn(lines: string[]): Said[] {
  const speaker = speakerIn(lines);
  const all: Said[] = [];
  let [who, speakers] = ['', 0];
  for (const line of lines) {
    const [named = ''] = speaker.exec(line) ?? [];
    if (named) [who, speakers] = [named.replace(new RegExp(TIME), ''), speakers + 1];
    const words =
      !named && UNSAID.test(line)
        ? ''
        : line.slice(named.length).replace(SENT, '').trim().replace(AGREES, '');
    if (words && who) all.push({ who, words });
  }
  return speakers > 1 && 2 * all.length >= speakers ? all : [];
}

/** "02:10 …": beside what is said in a lecture or a video stands when, line by line. */
const WHEN = /^[^\S\n]*[[(（【]?\d{1,2}:\d{2}(?::\d{2})?[\])）】]?\s+(?=\S)/gm;
const withoutClock = (text: string) =>
  2 * (text.match(WHEN)?.length ?? 0) > text.split(/\n+/).length ? text.replace(WHEN, '') : text;

/** A chat without who wrote when, and without guesses and what others put right; an answer stands right below its question. */
export function withoutSpeakers(said: string): string {
  const text = withoutClock(said);
  const lines = text.split('\n').map((line) => line.trim());
  const all = saidIn(lines);
  if (!all.length) return text;
  const isSure = ({ words, who }: Said, at: number) => {
    const [last, next] = [all[at - 1], all[at + 1]].map((one) => (one?.who === who ? undefined : one));
    const answers = !!last && isQuestion(last.words);
    return (
      !GUESSES.test(words) &&
      !DENIES.test(words) &&
      !(isAside(words) && !isQuestion(words)) &&
      !(next && !isQuestion(words) && !isQuestion(next.words) && putsRight(next.words, words)) &&
      (answers || !last || isQuestion(words) || !putsRight(words, last.words))
    );
  };
  const speaker = speakerIn(lines);
  const before = lines.slice(
    0,
    lines.findIndex((line) => speaker.test(line)),
  );
  const told = all.filter(isSure).map(({ words }, at, sure) => {
    if (isQuestion(words)) return `\n${words.replace(/[?？]*$/, '？')}`;
    return isQuestion(sure[at - 1]?.words ?? '') ? words : `\n${words}`;
  });
  return [...before, ...told].join('\n');
}
