/**
 * Learns from the marked papers in `samples/` how papers are printed, and from marked notes what is none: `npm run learn` writes
 * `learnt.txt`.
 *
 * A sample is a paper as somebody has it, with a mark wherever something else begins:
 *
 *   ‹H› a heading         ‹T› a text, or words, that the next questions are about   ‹Q› a question
 *   ‹O› an option         ‹A› the answer to this question                           ‹q› its words go on after that
 *   ‹R› a sign that the option in front of it is right                              ‹E› the reasons for an answer
 *   ‹K› an entry of a key that stands apart   ‹N› notes, which are no paper         ‹X› nothing of this
 */
import { join } from 'node:path';
import { markedIn, marksIn, rolesMarked, writeLikely } from '../../../learnt/learn';
import { alike, asksInMost } from '../lines';
import { looksOf } from './looks';
import { PAPERS } from './parts';
import { piecesOf } from './pieces';

function sampleOf(marked: string) {
  const written = marksIn(marked);
  const text = alike(written.text);
  // Where a mark stands once signs that say the same are written alike.
  const placeOf = (from: number) => {
    const before = alike(written.text.slice(0, from));
    const place = text.startsWith(before)
      ? before.length
      : text.length - alike(written.text.slice(from)).length;
    return place + (/\S/.exec(text.slice(place))?.index ?? 0);
  };
  const marks = written.marks.map(({ from, mark }) => ({ from: placeOf(from), mark }));
  const pieces = piecesOf(text);
  return { text, pieces, roles: rolesMarked(pieces, marks), looks: looksOf(pieces) };
}

const inFolder = (folder: string) => markedIn(join(import.meta.dirname, folder));
export const papers = () => inFolder('samples').map(sampleOf);

/** Notes that ask several times may as well be read as a paper. */
const ASKS_OFTEN = /(?:[?？][\s\S]*){3}/;
const notes = () =>
  inFolder('../../study/learnt/samples')
    .map((marked) => marksIn(marked).text.trim())
    .filter((text) => !ASKS_OFTEN.test(text) && !asksInMost(text))
    .map((text) => `‹N›${text}\n`);

/** Some papers have notes behind them, and fewer in front: what stands there may as well be what they ask about. */
const BESIDE = 6;
function samples() {
  const telling = notes();
  const asking = inFolder('samples').map((paper, place) => {
    const beside = telling[place] ?? '';
    if (place % (3 * BESIDE) === 1 && paper.startsWith('‹H›')) return `${beside}\n${paper}`;
    return place % BESIDE ? paper : `${paper}\n\n${beside}`;
  });
  return [...asking, ...telling.filter((_, place) => place % 2)].map(sampleOf);
}

if (process.argv[1]?.endsWith('learn.ts')) writeLikely(samples(), PAPERS, 6);
