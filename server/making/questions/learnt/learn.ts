/** Learns from the options in the marked papers what stands beside what: `npm run learn` writes `beside.txt`. */
import { markedIn } from '../../../learnt/learn';
import { type Choice, writeWeights } from '../../../learnt/weights';
import { BESIDE, looksOf } from '../beside';

/** "‹O›A. 安全需要 ‹O›B. 尊重的需要": those of a question stand in a row. */
const ROW = /(?:‹O›[^‹]+(?:‹R›[^‹]*)?){3,}/g;
const SIGN = /^\s*[(（【[]?\s*[A-O①-⑧]\s*[)）】\].．、:：\s]\s*|[。；;.]?\s*$/g;
const optionsIn = (row: string) =>
  row
    .split('‹O›')
    .flatMap((option) => option.replace(/‹R›.*/s, '').replace(SIGN, '') || [])
    .filter((option) => !option.includes('\n'));

/** Beside the first option of each question stands another of its own, and none of the next but one. */
const choicesIn = (paper: string): Choice[] => {
  const rows = (paper.match(ROW) ?? []).map(optionsIn).filter(({ length }) => length > 2);
  return rows.flatMap(([first = '', ...own], at) => {
    const others = rows[(at + 2) % rows.length] ?? [];
    const isOther = !others.includes(first);
    return [own, isOther ? others : []].flatMap((some, place) =>
      some.slice(0, 3).map((one) => ({ options: looksOf(first, one), isRight: [!place, !!place] })),
    );
  });
};

writeWeights(markedIn('server/making/paper/learnt/samples').flatMap(choicesIn), BESIDE);
