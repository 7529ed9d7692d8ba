import { grouped } from '@/lib/grouped';
import { ASPECT } from './definitions';
import { areAlike, type Told } from './fact';
import { numbersLike } from './numbers';
import { isHeadline, type Passage } from './sentences';
import { isEnglish, wordsOf } from './words';

/**
 * A line of notes: a label with what is said of it, or a year with what happened. A label is sure before a colon; other
 * signs have to stand in several lines.
 */
type Line = { kind: 'label' | 'pair' | 'date'; name: string; meaning: string; place: number };

/** "结构性失业：技能和岗位不匹配", "“四书”：…", "机会成本 = 为了得到一样东西而放弃的最大价值", but not "x = 标签" */
const LABEL =
  /^“?((?!https?:)\p{L}[^，。：:=＝“”（）(、,.[\]{}]{0,13}?)”?(?:[（(][^（）()]{1,20}[）)])? ?(?:[：:]|(?<=^\p{Script=Han}+ ?)[=＝]) ?(.*[\p{L}\d].*)$/u;
/** "承诺 受要约人同意要约", "巴甫洛夫 — 经典性条件反射", "不规则热 → 流感"; "使用 Git" is written so anywhere. */
const PAIR =
  /^(\p{Script=Han}[^\s，。：:；→—–]{0,9})(?:\s*(?:→|⇒|—+|–)\s*|\s{2,}|\s(?=[\p{Script=Han}《“]))(.+)$/u;
/** "1901 辛丑条约", "1921.7 中共一大" */
const DATE = /^(\d{3,4})年?(?:[.．\d月日]*)[\s：:—-]+(?=[\p{Script=Han}《“])(.+)$/u;
const LONGEST = 160;
/** Fewer of a kind may be so by chance, or give nothing to choose from. */
const LEAST = 3;

/** What learners write to themselves: "必考！！", "（老师划的）", "★" */
const REMARK = /[（(][^（）()]*(?:考|老师|重点|没|不懂|待补|背)[^（）()]*[）)]|[★☆※!！]+|必考|重点$/g;
export const withoutRemarks = (line: string) => line.replace(REMARK, '').trim();
const OPEN_END = /[?？]|还?没[看懂背]|不懂|老是|搞混|疑问|待办|作业|自己|[您你咱]|我(?!国)|见.{0,3}[P\d]/;
/** "数学：把求导的题打乱", "周六：重做错题" */
const ADVICE =
  /^(?:把|用|先|再|按|每|只看).*(?:题|背|练|刷|复习|做|记)|^[同与].{0,8}(?:上|相同|一样)$|[，,]\s?[求证]/;
const NO_LABEL =
  /^第|^[若记设求解]\s?[A-Za-z]|[A-Za-z]\(|^证明|^[图表]\s?\d|例|注意?$|口诀|记法|提示|陷阱|误区|问题|作者|译者?|日期|时间|地[点址]|版本|来源|链接|电话|邮箱|老师|活动|答案|摘要|关键[词字]|备注|说明|编号|[曰说道]$/;

function lineIn({ text, below }: Passage, place: number): Line[] {
  if (below.length || text.length > LONGEST || OPEN_END.test(text) || isEnglish(text)) return [];
  const said = withoutRemarks(text).replace(/[。；;]$/, '');
  const [, year = '', event = ''] = DATE.exec(said) ?? [];
  if (year) return [{ kind: 'date', name: year, meaning: event, place }];
  const label = LABEL.exec(said);
  const [, name = '', meaning = ''] = label ?? PAIR.exec(said) ?? [];
  if (!name || NO_LABEL.test(name) || ADVICE.test(meaning)) return [];
  // "周六" plans, and "命令有三个" or "每个单位都有" states something.
  if (wordsOf(name).some(({ word, tag }) => /^[tr]$/.test(tag) || /^[有是都]$/.test(word))) return [];
  return [{ kind: label ? 'label' : 'pair', name: name.trim(), meaning, place }];
}

/** Pairs and dates count where several follow each other. */
function sureOf(lines: Line[]) {
  const runs: Line[][] = [];
  for (const line of lines) {
    const run = runs.at(-1);
    const last = run?.at(-1);
    if (run && last?.kind === line.kind && last.place === line.place - 1) run.push(line);
    else runs.push([line]);
  }
  return runs.flatMap((run) => (run[0]?.kind === 'label' || run.length >= LEAST ? run : []));
}

/** "分封制" above "目的：…" */
const headBefore = (list: Passage[], place: number) =>
  list.slice(0, place).findLast(({ text, below }) => !below.length && isHeadline(text) && !/\s/.test(text))
    ?.text;

/** What lines say of what stands in front of them: of several in a list others could be taken for each. */
export function labelledIn(list: Passage[], title: string): Told[] {
  const subject = withoutRemarks(title);
  const lines = sureOf(list.flatMap(lineIn));
  const labelled = lines.filter(({ kind, name }) => kind !== 'date' && !ASPECT.test(name));
  return [...grouped(lines, ({ name, kind, place }) => (kind === 'date' ? place : name)).values()].flatMap(
    (alike): Told[] => {
      // "题目：…" in each of many entries
      if (alike.length > LEAST) return [];
      const [{ kind, name, place } = lines[0] as Line] = alike;
      const meaning = alike.map((line) => line.meaning).join('；');
      if (kind === 'date') return dated(name, meaning);
      const head = (ASPECT.test(name) && headBefore(list, place)) || subject;
      const text = `${head && `${head}——`}${name}：${meaning}`;
      if (ASPECT.test(name))
        return head ? [{ text, question: `简述“${head}”的${name}。`, items: [meaning] }] : [];
      const about = head && `关于“${head}”，`;
      const rivals = labelled
        .filter((other) => other.name !== name && areAlike(other, { name, meaning }))
        .map((other) => other.meaning);
      if (rivals.length < LEAST - 1) return [{ text, question: `${about}简述“${name}”。`, items: [meaning] }];
      const answer = { text: meaning, at: text.length - meaning.length, rivals };
      return [{ text, question: `${about}与“${name}”对应的是？`, answer }];
    },
  );
}

/** "《南京条约》 割香港岛" */
function dated(year: string, said: string): Told[] {
  const [event = ''] = said.split(/[\s，,；;]/, 1);
  const text = `${year}年，${event}`;
  const rivals = numbersLike(`${year}年`);
  return event.length > 2
    ? [{ text, question: `${event}是哪一年？`, answer: { text: `${year}年`, at: 0, rivals } }]
    : [];
}
