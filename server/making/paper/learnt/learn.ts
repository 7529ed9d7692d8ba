/**
 * Learns from the marked papers in `samples/` how papers are printed: `npm run learn` writes `learnt.txt`.
 *
 * A sample is a paper as somebody has it, with a mark wherever something else begins:
 *
 *   ‹H› a heading         ‹T› a text, or words, that the next questions are about   ‹Q› a question
 *   ‹O› an option         ‹A› the answer to this question                           ‹q› its words go on after that
 *   ‹R› a sign that the option in front of it is right                              ‹E› the reasons for an answer
 *   ‹K› an entry of a key that stands apart                                         ‹X› nothing of this
 */
import { join } from 'node:path';
import { markedIn, marksIn, rolesMarked, writeLikely } from '../../../learnt/learn';
import { alike } from '../lines';
import { looksOf } from './looks';
import { PAPERS } from './parts';
import { piecesOf } from './pieces';

/** "‹Q›（‹A›C‹q›）1．": what stands in front of a number is one with it. */
const FRONT =
  /^(\s*‹Q›\s*[(（【[]\s*)‹A›(\s*[A-O√×对错]+\s*)(?:‹q›)?(\s*[)）】\]]\s*)(?:‹[qQ]›)?(?=\s*\d{1,3}[.．、])/gm;

function sampleOf(sample: string) {
  const marked = sample.replace(FRONT, '$1$2$3');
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

export const papers = () => markedIn(join(import.meta.dirname, 'samples'));
export const samples = () => papers().map(sampleOf);

if (process.argv[1]?.endsWith('learn.ts')) writeLikely(samples(), PAPERS, 6);
