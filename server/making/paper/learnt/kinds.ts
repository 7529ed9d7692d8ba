import { type Look, type Roles, rolesIn } from '../../../learnt/roles';
import { alike, HELD } from '../lines';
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
const FAVOURED = { N: Number(process.env.FAV ?? 12) };
const HAS_OPTIONS = /(?:^|[\s；;])[(（]?A[.．、)）].+?[\s；;][(（]?B[.．、)）]/is;
const ASKS =
  /[?？]|_{2,}|[(（][^()（）\n]{0,12}[)）]|答案|解[:：]|题|^\s*[(（【[]?[A-H](?:[.．、)）】\]]|\s)/m;
/** So many lines of notes may stand within a paper, and belong to it. */
const FEW = 3;

/** A text as a paper and the notes beside it; either may be empty. */
export function paperAndNotes(text: string) {
  const written = linesAlike(text);
  const seen = written.split('\n').length === text.split('\n').length ? written : text;
  const pieces = piecesOf(seen);
  const kinds = rolesIn(kindLooksOf(seen, pieces), KINDS, FAVOURED);
  const runs: { kind: string; lines: string[] }[] = [];
  const ends = seen.split('\n').map(({ length }) => length + 1);
  let [from, at] = [0, 0];
  for (const [place, line] of text.split('\n').entries()) {
    from += ends[place] ?? 0;
    const begin = at;
    while (at < pieces.length && (pieces[at]?.from ?? 0) < from) at++;
    const own = kinds.slice(begin, at);
    const kind = own.length ? (2 * own.filter((one) => one === 'P').length > own.length ? 'P' : 'N') : '';
    const last = runs.at(-1);
    if (last && (!kind || last.kind === kind)) last.lines.push(line);
    else runs.push({ kind, lines: [line] });
  }
  for (const run of runs) {
    const own = run.lines.join('\n');
    run.kind = HAS_OPTIONS.test(own) || (run.kind === 'P' && ASKS.test(own)) ? 'P' : 'N';
  }
  const isPaper = runs.some(({ kind }) => kind === 'P');
  const isBeside = ({ kind, lines }: (typeof runs)[number]) =>
    kind === 'N' && (!isPaper || lines.filter((line) => line.trim()).length > FEW);
  const textOf = (some: typeof runs) =>
    some
      .flatMap(({ lines }) => lines)
      .join('\n')
      .trim();
  return { paper: textOf(runs.filter((run) => !isBeside(run))), notes: textOf(runs.filter(isBeside)) };
}
