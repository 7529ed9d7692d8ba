/**
 * Learns from the marked papers in `samples/`, and from all marked notes, which lines of a text are a paper and which are notes
 * beside it: `npm run learn` writes `kinds.txt`.
 */
import { join } from 'node:path';
import { markedIn, marksIn, type Sample, writeLikely } from '../../../learnt/learn';
import { KINDS, kindLooksOf, linesAlike } from './kinds';
import { papers } from './learn';
import { piecesOf } from './pieces';

type Kept = { kind: string; text: string };
/** So many lines of a text that nobody copies whole. */
const [SHORTEST, LONGEST] = [5, 16];
function partOf({ kind, text }: Kept, place: number): Kept {
  const lines = text.split('\n');
  const from = (7 * place) % Math.max(1, lines.length - SHORTEST);
  const size = SHORTEST + (place % (LONGEST - SHORTEST));
  return { kind, text: lines.slice(from, from + size).join('\n') };
}
function kindSampleOf(some: Kept[]): Sample {
  const text = some.map((one) => one.text).join('\n\n');
  const pieces = piecesOf(text);
  const first = some[0]?.text.length ?? 0;
  return {
    roles: pieces.map(({ from }) => (some[from < first ? 0 : some.length - 1] as Kept).kind),
    looks: kindLooksOf(text, pieces),
  };
}
/** Papers and notes, whole and in part, and one behind the other. */
function kindSamples() {
  const notes = markedIn(join(import.meta.dirname, '../../study/learnt/samples'));
  const all = [
    ...papers().map((marked) => ({ marked, asks: (marked.match(/‹[QK]›/g)?.length ?? 0) > 1 })),
    ...notes.map((marked) => ({ marked, asks: false })),
  ].map(({ marked, asks }) => ({ kind: asks ? 'P' : 'N', text: linesAlike(marksIn(marked).text).trim() }));
  const asking = all.filter(({ kind }) => kind === 'P');
  const telling = all.filter(({ kind }) => kind === 'N');
  const beside = asking.map((one, place) => {
    const both = [partOf(one, place), partOf(telling[(37 * place) % telling.length] as Kept, place)];
    return place % 2 ? both : both.reverse();
  });
  const alone = [...all, ...all.map(partOf), ...asking.map((one, place) => partOf(one, place + 1))];
  return [...alone.map((one) => [one]), ...beside].map(kindSampleOf);
}

writeLikely(kindSamples(), KINDS, 4);
