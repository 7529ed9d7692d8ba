import type { Asked } from './asked';
import type { Part } from './learnt/parts';
import { type Entry, hasSign, isList, listedIn, oneByOne, SIGN, TOKEN } from './lists';
import { countedOn, labelsIn, type Mark, markOf, pointsIn, told, wordsOf } from './marks';

const ENDS_IN_SIGN = new RegExp(`(?:${SIGN})[^\\p{L}\\p{N}]*$`, 'u');

/** What counts a heading, and what it says without that: "二、", "判断题". */
function partsOf(title: string) {
  const words = wordsOf(title).replace(
    /\s*(?:[：:—]|[（(](?![一二三四五六七八九十\d]+[)）])).*|(?:参考)?答案.*/s,
    '',
  );
  // "选一选" counts nothing.
  const [count = ''] =
    /^(?!(.)一\1)(?:[IVXⅠ-Ⅹ]+[.．、]?|.{0,2}?[一二三四五六七八九十\d]+[^\s\d]?)/.exec(words) ?? [];
  return { count: count.replace(/[^\p{L}\p{N}]/gu, ''), name: words.slice(count.length).trim() };
}
/** Whether a question stands below a heading that the key repeats, or asks about a text that begins so. */
function isBelow({ titles, text }: Asked, title: string) {
  const { count, name } = partsOf(title);
  return [...titles, text].some((one) => {
    const other = partsOf(one.slice(0, 40));
    return count && other.count ? count === other.count : name.length > 1 && other.name.includes(name);
  });
}

/** A key as it has its answers below the headings that it repeats: by number, or one by one. */
type Section = {
  titles: string[];
  entries: Entry[];
  loose: string[];
  arePoints?: boolean;
  /** It only explains what was answered before. */
  areReasons?: boolean;
};

/** "解析：" over what it is about */
const headsReasons = ({ text = '' }: Partial<Part> = {}) =>
  !told(text) && labelsIn(wordsOf(text))[0]?.field === 'explanation';

const NEXT = /(?:\n|\s{2,}|\u3000)(?=[(（]?\d{1,3}[.．、)）](?!\d))/g;
/** "12 立方米   8. 300千米" behind "7." answers the eighth as well. */
function entriesIn({ shape, number, text }: Mark): Entry[] {
  const arePoints = markOf(text)?.shape === shape;
  for (const { 0: blank, index } of arePoints ? [] : text.matchAll(NEXT)) {
    const next = markOf(text.slice(index + blank.length));
    if (next?.shape === shape && next.number === number + 1 && next.text)
      return [{ number, text: text.slice(0, index) }, ...entriesIn(next)];
  }
  return [{ number, text }];
}

/** "二、", "判断：", "积累——" in front of answers */
const HEADED =
  /^(?:[(（]?[一二三四五六七八九十]{1,3}[)）]?[、.．]|[IVXⅠ-Ⅹ]{1,4}[.．、\s]|\p{Script=Han}{2,8}(?:[:：\s]|——))\s*/u;

function sectionsOf(key: Part[], asked: Asked[]) {
  let section: Section = { titles: [], entries: [], loose: [] };
  const sections = [section];
  let list = '';
  let counted = 0;
  let usual: string | undefined;
  function endList() {
    const entries = listedIn(list);
    section.entries.push(...entries);
    const signs = list.match(new RegExp(SIGN, 'gu')) ?? [];
    // "2 3" over "C C AC": a number was lost, and nothing is sure.
    const isOdd = entries.length || (signs.length && /\d/.test(list));
    if (list && !isOdd) section.loose.push(...(signs.length ? signs : [list.trim()]));
    [list, counted] = ['', entries.at(-1)?.number ?? counted];
  }
  function begin(title: string) {
    endList();
    const titles = section.entries.length + section.loose.length ? [] : section.titles;
    section = { titles: [...titles, title], entries: [], loose: [] };
    sections.push(section);
    usual = undefined;
  }
  for (const [at, { role, text, isFirst }] of key.entries()) {
    let words = told(text);
    const [head = ''] = HEADED.exec(words) ?? [];
    if (role === 'H') begin(wordsOf(text));
    else if (head && asked.some((one) => isBelow(one, head))) {
      begin(head);
      words = words.slice(head.length);
    }
    if (role === 'H' || !words) continue;
    const hasSigns = isList(words) && (hasSign(words) || listedIn(words).length > 1);
    // "1.5；皮肤" alone counts nothing.
    const guess = hasSigns || role === 'E' ? undefined : countedOn(words, counted);
    const isAlone = guess?.number === 1 && !/^\d/.test(told(key[at + 1]?.text ?? ''));
    const mark = markOf(words) ?? (isAlone ? undefined : guess);
    const isSingle = hasSigns
      ? mark?.text.match(TOKEN)?.length === 1
      : /[\p{L}\p{N}]/u.test(mark?.text ?? '');
    const isOpen = list !== '' && !ENDS_IN_SIGN.test(list);
    if (role !== 'E' && isList(words) && (!isSingle || isOpen)) {
      list += ` ${words}`;
      continue;
    }
    endList();
    // "解析：" over "2. …" and "4. …", where all answers stand above it
    if (mark && mark.number <= counted && headsReasons(key[at - 1])) {
      section = { titles: section.titles, entries: [], loose: [], areReasons: true };
      sections.push(section);
      usual = undefined;
    }
    const last = section.entries.at(-1);
    section.arePoints ??= mark?.shape.startsWith('(');
    if (role === 'E' && mark?.number)
      section.entries.push({ number: mark.number, text: `解析：${mark.text}` });
    else if (role !== 'E' && mark?.number && mark.shape === (usual ?? mark.shape)) {
      [usual, counted] = [mark.shape, mark.number];
      const label = section.areReasons ? '解析：' : '';
      section.entries.push(...entriesIn(mark).map((one) => ({ ...one, text: label + one.text })));
    } else if (!last) section.loose.push(...(role === 'E' ? [] : [words]));
    else if (role === 'E' && !labelsIn(words).length) last.text += `\n解析：${words}`;
    else last.text += (isFirst ? '\n' : '') + words;
  }
  endList();
  return sections;
}

/** Parts a list wherever it counts anew. */
function runsOf<One>(list: One[], numberOf: (one: One) => number) {
  const runs: One[][] = [];
  for (const one of list) {
    const last = runs.at(-1)?.at(-1);
    if (last && numberOf(one) >= numberOf(last)) runs.at(-1)?.push(one);
    else runs.push([one]);
  }
  return runs;
}

/**
 * "16.1:29:300 17.60" over "18. …" answers the seventeenth, too: a number that a key leaves out may look like a part of
 * another.
 */
function withSkipped(entries: Entry[], last: number): Entry[] {
  return entries.flatMap((one, at) => {
    const next = entries[at + 1]?.number ?? last + 1;
    const parts = [one];
    for (let number = one.number + 1; number < next; number++) {
      const { text } = parts.at(-1) ?? one;
      const [sign = '', before = '', after = ''] =
        new RegExp(`^(.*\\S)[^\\S\\n]+${number}[.．](\\d.*)$`, 's').exec(text) ?? [];
      if (!sign) return one;
      parts.splice(-1, 1, { number: number - 1, text: before }, { number, text: after });
    }
    return parts;
  });
}

/** What a key tells of each question. Where it doesn't count as the questions do, nothing is sure. */
export function answersIn(key: Part[], asked: Asked[]) {
  const answers = new Map<Asked, string[]>();
  const tell = (one: Asked | undefined, text: string) =>
    one && answers.set(one, [...(answers.get(one) ?? []), text]);
  const isCountedOnce = new Set(asked.map(({ number }) => number)).size === asked.length;
  for (const { titles, entries: counted, loose, arePoints } of sectionsOf(key, asked)) {
    const own = titles.reduce((some, title) => {
      const below = some.filter((one) => isBelow(one, title));
      return below.length ? below : some;
    }, asked);
    // "（1）…" answers a point, and "5.（1）…（2）…" all of the fifth text.
    const countOf = ({ of, number }: Asked) => (arePoints ? number : (of ?? number));
    for (const [at, text] of oneByOne(loose, own.length).entries()) tell(own[at], text);
    const entries = withSkipped(counted, Math.max(...own.map(countOf)));
    const [asking, told] = [
      runsOf(
        own.filter(({ number }) => number),
        countOf,
      ),
      runsOf(entries, ({ number }) => number),
    ];
    for (const [place, run] of told.entries()) {
      const shareIn = (some: Asked[] = []) =>
        run.filter(({ number }) => some.some((one) => countOf(one) === number)).length / run.length;
      // Where it doesn't count anew as often as they do, only one run of them may have its numbers, or most of them.
      const whole = asking.filter((some) => shareIn(some) === 1);
      const fitting = whole.length ? whole : asking.filter((some) => shareIn(some) > 0.5);
      const here = asking.length === told.length ? asking[place] : fitting.length === 1 ? fitting[0] : [];
      for (const { number, text } of run) {
        const meantIn = (some: Asked[] = []) => some.filter((one) => countOf(one) === number);
        // It may go on without the next heading.
        const meant = meantIn(here).length || !isCountedOnce ? meantIn(here) : meantIn(asked);
        // "5.（1）…（2）…" answers what "（1）…" and "（2）…" ask about the fifth text.
        const points = meant.length > 1 ? pointsIn(text) : [text];
        if (points.length === meant.length)
          for (const [at, one] of meant.entries()) tell(one, points[at] ?? '');
      }
    }
  }
  return answers;
}
