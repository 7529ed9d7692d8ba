import { grouped } from '@/lib/grouped';
import { SIGNED } from './marks';
import type { Asked } from './questions';

const OF_GAPS = /填|默写|写出/;
/** Where papers answer without a word for it; what answers most questions of a chapter, once each, holds for it. */
const PLACES: { way: RegExp; left: string; least?: number; below?: RegExp; among?: RegExp }[] = [
  // "藏象：藏于体内的内脏", or that in the line below
  { way: /(?<=^[^\s:：，。?？]{1,20})(?:[:：\n]|——)\s*(.+)$/gs, left: '', below: /名词|术语/ },
  // "是（B）。", "无证也可以上岗。（×）"
  { way: new RegExp(`[(（【[]\\s*(${SIGNED})\\s*[)）】\\]]`, 'g'), left: '（　）' },
  // "截面不得小于（25mm²）。", but not "f(x)", nor what helps to fill another gap
  {
    way: /【([^【】\n]+)】|(?<![A-Za-z]|_{2}[^\n]*|[(（]\s*[)）][^\n]*)[(（](?!\d+\s*分(?!钟))\s*([^()（）\s][^()（）]*)[)）](?![^\n]*_{2})/g,
    left: '____',
    below: OF_GAPS,
  },
  // "____（细胞核）" but not "____ (be)", "__细胞核__" but not "____和____", words in bold, or what a sentence isn't whole
  // without: "宗旨是（为人民服务）"
  {
    way: /_{2,}\s*[(（](?!选?填)([^()（）]*\p{Script=Han}[^()（）]*)[)）]|(?<=[^\n])\u2060([^\u2060]+)\u2060|(?<!_)__([^_\s，。；、][^_\s，。；]+|\d+)__(?!_)|(?<=[是为叫作称于在有即])[(（]([^()（）]{2,40})[)）](?=[。.，,；;]|$)/gu,
    left: '____',
    // Notes stress words, too.
    below: /题|填|默写/,
  },
  // "三相电怎么分色" above "黄绿红", but not a sentence that goes on, nor what is to be read, translated or chosen from
  {
    way: /(?<=^(?!.*(?:下[面列]|以下|材料|阅读|翻译|[:：]$))(?:.{1,20}|.*[。.？?！!）)])\n)(?![—○□◯☐]|[\w, ]+=)([^?？_]+)$/g,
    left: '',
    least: 3,
    // Notes count their headings, too.
    among: /[?？]|什么|谁|哪|多少|怎|简述|翻译|Translat|译/i,
  },
];

const LONGEST_ANSWERED = 2000;
/** Answers the questions that nothing labelled answers. */
export function answerByPlace(asked: Asked[]) {
  for (const chapter of grouped(asked, ({ titles }) => titles.join('\n')).values()) {
    const open = chapter.filter(
      ({ answers, marked, before, stem }) =>
        !answers.length && !marked && !before && stem.length < LONGEST_ANSWERED,
    );
    for (const { way, left, least = 1, below, among } of PLACES) {
      if (below && !chapter[0]?.titles.some((title) => below.test(title))) continue;
      const textOf = ({ stem, asides }: Asked) => [stem, ...asides].join('\n');
      const found = open.filter((one) => textOf(one).search(way) >= 0);
      const isAsked = !among || chapter.some(({ titles, stem }) => among.test([...titles, stem].join('\n')));
      if (!isAsked || found.length < least || 2 * found.length < open.length) continue;
      for (const one of found) {
        const text = textOf(one);
        const told = Array.from(text.matchAll(way), ([, ...words]) => words.find(Boolean)?.trim() ?? '');
        if (left !== '____' && told.length > 1) continue;
        one.answers = [told.join('；')];
        one.stem = one.stem.replace(way, left).trim();
      }
      break;
    }
  }
}

const ENDS = /[。.！!，,、；;：:]$/;
/** Where each answer is one line, what stands below the last belongs to no question: "抽奖". */
export function lastOf(answers: string[]) {
  const [last = '', ...others] = answers.toReversed();
  const [first = ''] = last.split('\n');
  const isAlike = others.every((one) => !one.includes('\n') && ENDS.test(one) === ENDS.test(first));
  return first && others.length > 1 && isAlike ? first : last;
}
