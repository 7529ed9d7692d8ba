import { useState } from 'react';
import type { ContentText } from '@/lib/library/content-text';
import type { Load } from '@/lib/load';
import { alert } from '@/lib/platform/dialog';
import { useUnsaved } from '@/lib/use-unsaved';
import type { Ids } from './layout';
import {
  collectLeafPathsFromTree,
  copyOf,
  countLevels,
  type MindmapNode,
  MOST_LEVELS,
  parseMarkdownHeadingsToMindmapTree,
  pathFromLayoutId,
} from './tree';

const NONE: Ids = new Set();
const flipped = (ids: Ids, id: string): Ids =>
  new Set(ids.has(id) ? [...ids].filter((other) => other !== id) : [...ids, id]);

type Step = (tree: MindmapNode, path: number[]) => boolean;
export type Mindmap = ReturnType<typeof useMindmap>;

/** A map with what its learner has done to it: changed, folded, covered. `tree` is null where there is no map. */
export function useMindmap({ data }: Load<ContentText>) {
  const { changed: edited, keep, letGo } = useUnsaved<MindmapNode>('map');
  const [folded, setFolded] = useState(NONE);
  const [covered, setCovered] = useState(NONE);
  const [selected, select] = useState<string | null>(null);
  const [steady, setSteady] = useState('r');
  const tree = edited ?? parseMarkdownHeadingsToMindmapTree(data?.text ?? '');

  /** Does something to a node, on a copy, unless a save could not keep what comes of it. */
  function edit(id: string, step: Step) {
    const path = pathFromLayoutId(id);
    if (!tree || !path) return false;
    const next = copyOf(tree);
    if (!step(next, path)) return false;
    const isTooDeep = countLevels(next) > Math.max(MOST_LEVELS, countLevels(tree));
    if (isTooDeep) alert('提示', `思维导图最多 ${MOST_LEVELS} 级，不能再往下加了`);
    else keep(next);
    return !isTooDeep;
  }

  return {
    tree,
    isChanged: edited !== null,
    folded,
    covered,
    selected,
    /** The node that the learner did something to last: it keeps its place on the canvas. */
    steady,
    select(id: string) {
      select(id);
      setSteady(id);
    },
    fold(id: string) {
      setFolded(flipped(folded, id));
      setSteady(id);
    },
    cover: (id: string) => setCovered(flipped(covered, id)),
    blurAllLeaves: () => setCovered(new Set(tree && collectLeafPathsFromTree(tree))),
    clearAllBlur: () => setCovered(NONE),
    edit,
    /** For steps after which nodes have other ids. */
    rebuild(id: string, step: Step) {
      if (!edit(id, step)) return;
      setFolded(NONE);
      setCovered(NONE);
      select(null);
      // Its parent still has the id that it had.
      setSteady(id.replace(/\.\d+$/, ''));
    },
    letGo,
  };
}
