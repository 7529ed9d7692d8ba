import { loadable } from '@/lib/api/loadable';
import { loadDrawings } from '@/lib/drawing/engine';
import { useLoad } from '@/lib/load';
import { logger } from '@/lib/logger';
import type { MindmapNode } from './tree';

const loadPainter = loadable('painter of mind maps', async ({ characters }: { characters: string[] }) => {
  try {
    const { createPainter } = await loadDrawings();
    return await createPainter(characters);
  } catch (error) {
    logger.warn('[思维导图] 画布加载失败:', error);
    throw new Error('脑图加载失败，请检查网络后重试');
  }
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
