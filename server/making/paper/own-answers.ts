import { countsOf } from '@/lib/counts';
import { grouped } from '@/lib/grouped';
import { fieldsOf } from './fields';
import { isOption, marksOf, type OptionWay, optionsIn } from './options';
import type { Asked } from './sheets';

const isLabelled = (line: string) => !fieldsOf(line).asked;

/** What may be an answer: letters, the signs that stand for them, or a judgement. */
const SIGN =
  /(?<![A-Za-z\d])(?:[A-O](?:\s?[,，、;；]?\s?[A-O])*(?![A-Za-z\d])|[a-h](?![A-Za-z\d])|[①-⑧甲乙丙丁戊]+|[√✓✔×✗✘]|正确|错误|对|错)/g;
/** What a line says in front of an answer, and not in front of what somebody chose. */
const ANSWERS = /答|(?:^|[故应正])选|正[解确]|key|ans|[→☞➜]|=>|参考/i;
const CHOOSES = /我|你|您|考生|学生|本人|错选|误选|易错|your|my/i;
const OPENS = /[（(【[『「_]$/;
const MOST_WORDS = 6;

type Told = { sign: string; from: number; to: number; frames: string[] };

/** Signs that stand alone, each with what stands around it, in one word or more. */
function signsIn(text: string, way: OptionWay): Told[] {
  const marks = new Set(marksOf(text, way));
  return [...text.matchAll(SIGN)].flatMap(({ 0: sign, index }) => {
    const to = index + sign.length;
    const next = /^[^\S\n]*([)）】\]』」_]|[。．.，,;；:：]|\n|$)|^\s/.exec(text.slice(to, to + 9));
    const behind = next?.[1] ?? '';
    const line = text
      .slice(text.lastIndexOf('\n', index - 1) + 1, index)
      .replace(/\s+/g, '')
      .replaceAll('（', '(');
    const words = /[^，。；;,.?？!！)）]*$/.exec(line)?.[0] ?? '';
    const isTold = OPENS.test(line) || !line || /[。.？?!！)）]$/.test(line) || ANSWERS.test(words);
    if (marks.has(index) || !next || !isTold || CHOOSES.test(words)) return [];
    const end = behind === '\n' ? '' : behind.replace('）', ')');
    const around = Array.from({ length: MOST_WORDS }, (_, place) => line.slice(-1 - place));
    const frames = around.flatMap((one) => [one, one + end]);
    return { sign, from: index, to, frames: [...new Set(line ? frames : [`^${end}`])] };
  });
}

/**
 * Every paper answers all its questions in one way: in the brackets of the question, below the options, behind a word of
 * its own. What stands around the answers is alike in most, once in each; there they get the label that others have.
 */
function labelAnswers(asked: Asked[], way: OptionWay) {
  const open = asked.filter(({ lines }) => !fieldsOf(lines.join('\n')).isAnswered);
  if (open.length * 2 < asked.length) return;
  const signs = new Map(open.map((one) => [one, signsIn(one.lines.join('\n'), way)]));
  const counts = new Map<string, number>();
  for (const own of signs.values())
    for (const [frame, count] of countsOf(own.flatMap(({ frames }) => frames)))
      counts.set(frame, (counts.get(frame) ?? 0) + (count === 1 ? 1 : -1));
  const [frame, count] = [...counts].reduce((most, one) => (one[1] >= most[1] ? one : most), ['', 0]);
  if (count < 2 || 2 * count < open.length) return;
  for (const [one, own] of signs) {
    const [told, ...others] = own.filter(({ frames }) => frames.includes(frame));
    if (!told || others.length) continue;
    const text = one.lines.join('\n');
    const before = text.slice(0, told.from).replace(/[^\S\n]+$/, '');
    const isWithin = OPENS.test(before);
    const [label = ''] = /[^\s，。；;,.?？!！)）]*$/.exec(before) ?? [];
    const words = isWithin ? '' : label;
    const rest = text.slice(told.to);
    const asks = before.slice(0, before.length - words.length);
    const lines = isWithin ? [`${asks}　${rest}`, `答案：${told.sign}`] : [asks, `答案：${told.sign}${rest}`];
    one.lines.splice(0, one.lines.length, ...lines.flatMap((line) => line.split('\n')).filter(Boolean));
  }
}

/**
 * What stands below the last option goes on with it only where that fills its line, and what a website prints below most
 * questions belongs to none: "收藏　笔记　纠错".
 */
function withoutFurniture(asked: Asked[], way: OptionWay) {
  const shapeOf = (line: string) => line.replace(/[\dA-H]+/g, '0');
  const belowOptions = ({ lines }: Asked) => lines.findLastIndex((line) => isOption(line, way)) + 1;
  const below = (one: Asked) => one.lines.slice(belowOptions(one) || 1);
  const counts = countsOf(asked.flatMap((one) => [...new Set(below(one).map(shapeOf))]));
  const widest = asked.flatMap(({ lines }) => lines).reduce((most, { length }) => Math.max(most, length), 0);
  for (const one of asked) {
    const own = below(one);
    const last = one.lines[belowOptions(one) - 1];
    let isOwn = !last || last.length < 3 || last.length > Math.max(MOST_OPEN * widest, LEAST_FULL);
    const left = own.filter((line) => {
      if (isLabelled(line)) isOwn = true;
      else if (2 * (counts.get(shapeOf(line)) ?? 0) > asked.length) isOwn = false;
      return isOwn;
    });
    one.lines.splice(one.lines.length - own.length, own.length, ...left);
  }
}
const [MOST_OPEN, LEAST_FULL] = [0.8, 20];

/** Where each answer is one line, what stands below the last one belongs to no question. */
function withoutRest(asked: Asked[]) {
  const places = asked.map(({ lines }) => lines.findLastIndex((line, at) => at > 0 && isLabelled(line)));
  const isLine = places
    .slice(0, -1)
    .every((place, at) => place > 0 && place === (asked[at]?.lines.length ?? 0) - 1);
  const { lines = [] } = asked.at(-1) ?? {};
  const last = places.at(-1) ?? -1;
  if (asked.length > 2 && isLine && last > 0 && fieldsOf(lines[last] ?? '').answers.length)
    lines.splice(last + 1);
}

/** "在哪里召开？（上海）" */
const BEHIND = /\s*[(（]([^()（）]*\p{L}[^()（）]*)[)）]$/u;
/** What fills a gap: "____（细胞核）", "__细胞核__", words in bold, or what a sentence isn't whole without. */
const FILLED =
  /_{2,}\s*[(（](?![填写选用]|保留|单位|答案)([^()（）]+)[)）]|\u2060([^\u2060]+)\u2060|__+([^_\s][^_]*)__+|(?<=[是为叫作称于在有即])[（(]([^()（）]{2,40})[)）](?=[。.，,；;]|$)/g;
const IN_BRACKETS = /[(（]([^()（）]{1,20})[)）]/g;
/** What a heading has to be done with what stands below it. */
const TASK = /[翻改]|写|填|默|译|回答|要求|连词成句|造句|translate|rewrite|answer/i;
const LEAST_ALIKE = 0.75;

const wordsIn = (text: string, way: RegExp) =>
  Array.from(text.matchAll(way), ([, ...words]) => words.find(Boolean)?.trim() ?? '');

/** Answers in words that nothing names: behind the question, within a statement, or in the line below. */
function labelWords(asked: Asked[]) {
  const open = asked.filter(({ lines }) => !fieldsOf(lines.join('\n')).isAnswered);
  const above = asked.flatMap(({ titles }) => titles).join('\n');
  const isMost = (has: (text: string) => boolean) =>
    open.length > 2 && open.filter(({ lines }) => has(lines.join('\n'))).length > asked.length * LEAST_ALIKE;
  const areBehind = isMost(
    (text) => /[?？]\s*[(（][^()（）]+[)）]$/.test(text) || (TASK.test(above) && BEHIND.test(text)),
  );
  const areInBrackets = /填空/.test(above) && isMost((text) => text.search(IN_BRACKETS) >= 0);
  const areBelow = isMost((text) => /[?？]\n/.test(text) || (TASK.test(above) && text.includes('\n')));
  for (const { lines } of open) {
    const text = lines.join('\n');
    const put = (stem: string, answer: string) =>
      answer && lines.splice(0, lines.length, ...stem.split('\n'), `答案：${answer}`);
    const way = areInBrackets && !/_{2,}/.test(text) ? IN_BRACKETS : FILLED;
    const isStatement = /题|填空/.test(above) && !/[?？]/.test(text);
    if (areBehind) put(text.replace(BEHIND, ''), BEHIND.exec(text)?.[1] ?? '');
    else if (isStatement && text.search(way) >= 0) {
      const left = text.replace(way, '');
      if (!/_{2,}/.test(left)) put(text.replace(way, '____'), wordsIn(text, way).join('；'));
    } else if (areBelow && lines[1]) lines[1] = `答案：${lines[1]}`;
  }
}

/** "✔ 120公里" among lines without any sign. */
function withPoints({ lines }: Asked) {
  if (lines.length > 2 && lines.some((line) => /^- .* √$/.test(line)))
    for (const [place, line] of lines.entries())
      if (place && !line.startsWith('- ')) lines[place] = `- ${line}`;
}

/** The questions of a sheet as all papers would print them, with what answers them below "答案：", unless a key does. */
export function withLabels(asked: Asked[], way: OptionWay, hasKey: boolean) {
  const parts = [...grouped(asked, ({ titles }) => titles.join('\n')).values()];
  for (const own of hasKey ? [] : parts) {
    labelAnswers(own, way);
    labelWords(own.filter(({ lines }) => !optionsIn(lines.join('\n'), way).options.length));
  }
  for (const one of asked) withPoints(one);
  withoutFurniture(asked, way);
  for (const own of parts) withoutRest(own);
}
