const words = new Intl.Segmenter('zh', { granularity: 'word' });
/** A year, an amount, a larger number; a single digit alone says nothing. */
const NUMBER =
  /\d[\d.,]*\s?(?:%|‰|℃|年|月|日|世纪|个|种|次|人|米|千米|公里|千克|克|岁|元|万|亿|倍|度|小时|分钟|秒)|\d{2,}/g;
/** Words that every text has, and that no question should turn on. */
const COMMON = new Set(
  `我们 你们 他们 它们 自己 可以 进行 通过 以及 因此 所以 因为 如果 但是 一个 一种 一些 这个 那个 这些 那些 这种 其中 其他 其它
  主要 需要 能够 不同 没有 不是 就是 由于 对于 关于 之间 并且 或者 而且 然后 同时 可能 应当 应该 必须 已经 还是 什么 怎么 如何
  下列 以下 以上 使用 利用 具有 包括 属于 称为 叫做 表示 根据 按照 为了 从而 以便 例如 比如 各种 所有 任何 每个 非常 十分 起来
  影响 全部 来自 参与 产生 释放 吸收 组成 形成 发生 增加 减少 提高 降低 引起 导致 决定 存在 得到 成为 采用 实现 完成 证明 认为 指出
  情况 就有 说明 要求 规定 出现 变化 一定 范围 多种 中的 上的 出来 下来 之后 之前 时候 第一 第二 第三 the and for that this with from are was were has have not which their its can will`.split(
    /\s+/,
  ),
);

/** The sentences of a text without its headings and marks. Lines that a page broke are put together again. */
export function sentencesOf(text: string): string[] {
  const plain = text
    .replace(/!\[[^\]]*\]\([^)]*\)|^\s*[-=*_]{3,}\s*$|^\s*\|.*$/gm, '')
    .replace(/\[([^\]]*)\]\([^)]*\)/g, '$1')
    .replace(/^[ \t]*#{1,6}[ \t].*$/gm, '')
    .replace(/^[ \t]*(?:>|[-*+]|\d+[.、)）])[ \t]+/gm, '\n')
    .replace(/[*`~]+/g, '')
    .replace(/([^\n。！？.!?；;：:]{18,})\n(?=\S)/g, '$1 ');
  const found = plain
    .split(/(?<=[。！？!?；;])|(?<=\.)\s+|\n/)
    .map((sentence) =>
      sentence
        .replace(/\s+/g, ' ')
        .replace(/(?<=\p{Script=Han}) (?=\p{Script=Han})/gu, '')
        .trim()
        .replace(/[；;]$/, '。'),
    )
    // A formula alone is no sentence.
    .filter((sentence) => sentence.length <= 160 && sentence.replace(/[^\p{L}]/gu, '').length >= 8);
  return [...new Set(found)];
}

/** Says something by itself, as the items of a list may not. */
export const isStatement = (sentence: string) => /[。！？.!?]$/.test(sentence);

export const isNumber = (term: string) => /^\d/.test(term);

function countOf(all: string[]) {
  const counts = new Map<string, number>();
  for (const one of all) counts.set(one, (counts.get(one) ?? 0) + 1);
  return counts;
}

/** Two characters are a word in Chinese, and hardly one in English. */
const isLong = (word: string) => word.length > (/^[a-z]/i.test(word) ? 3 : 1);
/** The words of a sentence in their order, with '' for each that says little. */
const wordsOf = (sentence: string) =>
  [...words.segment(sentence)].map(({ segment, isWordLike }) =>
    isWordLike && isLong(segment) && !COMMON.has(segment.toLowerCase()) && !/\d/.test(segment) ? segment : '',
  );
const pairAt = (parts: string[], place: number) =>
  parts[place] && parts[place + 1] ? `${parts[place]}${parts[place + 1]}` : '';

/** Gives the terms of a sentence, with those that the whole text turns on first. */
export function termFinder(sentences: string[]) {
  const pairs = countOf(
    sentences.map(wordsOf).flatMap((parts) => parts.map((_, place) => pairAt(parts, place))),
  );

  function termsIn(sentence: string) {
    const parts = wordsOf(sentence);
    const terms: string[] = sentence.match(NUMBER) ?? [];
    for (let place = 0; place < parts.length; place++) {
      // "操作" and "系统" are one term where a text keeps putting them together.
      const pair = pairAt(parts, place);
      const together = pair && (pairs.get(pair) ?? 0) > 1;
      terms.push(together ? pair : (parts[place] ?? ''));
      if (together) place++;
    }
    return [...new Set(terms.filter(Boolean))];
  }

  const counts = countOf(sentences.flatMap(termsIn));
  const weight = (term: string) => (counts.get(term) ?? 0) + (term.length > 2 ? 2 : 0);
  return (sentence: string) => termsIn(sentence).sort((one, other) => weight(other) - weight(one));
}
