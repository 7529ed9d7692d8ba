import { loadable } from '@/lib/api/loadable';
import { loadDrawings } from '@/lib/drawing/engine';
import { useLoad } from '@/lib/load';
import type { MindmapNode } from './tree';

const loadPainter = loadable('painter of mind maps', async ({ characters }: { characters: string[] }) => {
  const { createPainter } = await loadDrawings();
  return createPainter(characters);
});

/** What draws a map. It comes with the canvas and with the letters that the map takes. */
export const usePainter = (tree: MindmapNode) =>
  useLoad(loadPainter, { characters: charactersIn(tree) }, { once: true, keep: true });

/** Those of the root, of its children, and of all below them: each lot is written in letters of its own. */
function charactersIn(root: MindmapNode) {
  const lots = [new Set<string>(), new Set<string>(), new Set<string>()] as const;
  const read = ({ title, children }: MindmapNode, depth: number) => {
    for (const character of title) (lots[depth] ?? lots[2]).add(character);
    for (const child of children) read(child, depth + 1);
  };
  read(root, 0);
  return lots.map((lot) => [...lot].sort().join(''));
}
