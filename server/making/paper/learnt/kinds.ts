import { type Look, type Roles, rolesIn } from '../../../learnt/roles';
import { ANSWERED, ASKING } from '../../study/asks';
import { alike, HELD } from '../lines';
import { FIGURE, type Mark, markOf } from '../marks';
import { looksOf } from './looks';
import { type Piece, piecesOf } from './pieces';

/** Papers ask, and notes tell. */
export const KINDS: Roles = {
  roles: ['P', 'N'],
  within: [],
  file: 'server/making/paper/learnt/kinds.txt',
};

const OF_PAPERS = [/^\s*[(（]?[A-D][.．、)）]/gm, /答案|解析/g, /_{2,}|[(（]\s*[)）]/g, /[?？]/g, /[:：]/g];
const SHARES = [0, 0.03, 0.1, 0.2, 0.4, 0.7, Number.POSITIVE_INFINITY];
export const linesAlike = (text: string) => alike(text).replaceAll(HELD, '\n');
/** What can be seen of each piece, and of the whole text. */
export function kindLooksOf(text: string, pieces: Piece[]): Look[] {
  const lines = text.split('\n').filter((line) => line.trim()).length;
  const signs = OF_PAPERS.map((sign, at) => {
    const share = (text.match(sign)?.length ?? 0) / lines;
    return `%${at}${SHARES.findIndex((most) => share <= most)}`;
  });
  const whole = [...signs, `%${signs.slice(0, 3).join('')}`, `%${signs.slice(1, 4).join('')}`];
  return looksOf(pieces).map((look) => ({ ...look, words: [...look.words, ...whole] }));
}

/** Of the two, notes are taken for a paper more easily. */
const FAVOURED = { N: 10 };
const NUMBERED = /^(\d{1,3})[.．、](?!\d)/gm;
const HAS_OPTIONS = /(?:^|[\s；;])[(（]?A[.．、)）].+?[\s；;][(（]?B[.．、)）]/is;
/** Options belong to what stands over them. */
const GOES_ON = /^\s*[(（]?A[.．、)）]/;
const ANSWERS = /^\s*答案?\s*[:：]/gm;
/** Without any of these, "1. 先画重力：方向竖直向下。" asks nothing, whatever else speaks of a “题”. */
const SIGNS = /[?？(（_＿√✓✔☑答解选]|\[x\]|下列|[A-Da-d][.．、)）\s\p{Script=Han}]/u;
/** So many lines of notes may stand within a paper, and belong to it. */
const FEW = 3;

type Run = { lines: string[]; kinds: string[]; mark?: Mark };
/** Lines that are taken alike; a list is one, whatever its lines are taken for. */
function runsOf(text: string, seen: string) {
  const pieces = piecesOf(seen);
  const kinds = rolesIn(kindLooksOf(seen, pieces), KINDS, FAVOURED);
  const ends = seen.split('\n').map(({ length }) => length + 1);
  const runs: Run[] = [];
  let [from, at] = [0, 0];
  for (const [place, line] of text.split('\n').entries()) {
    from += ends[place] ?? 0;
    const begin = at;
    while (at < pieces.length && (pieces[at]?.from ?? 0) < from) at++;
    const own = kinds.slice(begin, at);
    const mark = markOf(line.trim());
    // "Where is the bank? 银行在哪里？" needs no answer.
    const isPaper =
      2 * own.filter((one) => one === 'P').length > own.length && (mark || !ANSWERED.test(line));
    const kind = own.length ? (isPaper ? 'P' : 'N') : '';
    let run = runs.at(-1);
    // "5. …" goes on where "4. …" stood, and "问：…" with another.
    const goesOn =
      mark && mark.shape === run?.mark?.shape && (!mark.number || mark.number === run.mark.number + 1);
    if (!run || (kind && run.kinds.at(-1) !== kind && !goesOn)) {
      run = { lines: [], kinds: [] };
      runs.push(run);
    }
    run.lines.push(line);
    if (kind) run.kinds.push(kind);
    run.mark = mark ?? run.mark;
  }
  return runs;
}

const FIGURES = new RegExp(FIGURE, 'gu');
/** Takes what belongs to the questions of a paper along with them. */
function takeAlong(runs: { own: string; numbers: number[]; isOfPaper: boolean }[]) {
  for (const [at, run] of runs.entries())
    run.isOfPaper ||= !!runs[at + 1]?.isOfPaper && GOES_ON.test(runs[at + 1]?.own ?? '');
  // "5. …" between "4. …" and "7. …" of a paper asks as they do.
  const numbersIn = (areOfPaper: boolean) =>
    runs.flatMap(({ isOfPaper, numbers }) => (isOfPaper === areOfPaper ? numbers : []));
  const [asked, others] = [numbersIn(true), numbersIn(false)];
  const all = new Set([...asked, ...others]);
  if (2 * asked.length >= others.length && all.size === asked.length + others.length && all.has(all.size))
    for (const run of runs) run.isOfPaper ||= run.numbers.length > 0;
}

/** A text as a paper and the notes beside it; either may be empty. */
export function paperAndNotes(text: string) {
  if (!ASKING.test(text) || !SIGNS.test(text)) return { paper: '', notes: text };
  const written = linesAlike(text);
  const seen = written.split('\n').length === text.split('\n').length ? written : text;
  const runs = runsOf(text, seen.replace(FIGURES, '  ')).map(({ lines, kinds }) => {
    const own = lines.join('\n');
    const isTaken = 2 * kinds.filter((one) => one === 'P').length > kinds.length;
    const isAnswered = (own.match(ANSWERS)?.length ?? 0) > 1;
    return {
      own,
      numbers: Array.from(own.matchAll(NUMBERED), ([, number]) => Number(number)),
      isLong: kinds.length > FEW,
      isOfPaper: isAnswered || (ASKING.test(own) && (isTaken || HAS_OPTIONS.test(own))),
    };
  });
  takeAlong(runs);
  const hasPaper = runs.some(({ isOfPaper }) => isOfPaper);
  const textOf = (areNotes: boolean) =>
    runs
      .filter(({ isLong, isOfPaper }) => (!isOfPaper && (isLong || !hasPaper)) === areNotes)
      .map(({ own }) => own)
      .join('\n')
      .trim();
  return { paper: textOf(false), notes: textOf(true) };
}
