/*
 * Draws a mind map on a movable surface and puts zoom, export and caller-supplied tools beneath
 * it. Once the painter has loaded, each render lays out the tree from the map's folded and covered
 * nodes, paints that layout and gives it to the surface. A tap comes back as a point of the map,
 * the painter finds the node there, and the mode decides what happens to it. Some taps open a card
 * for writing, whose text is held here.
 */
import { type ReactNode, useRef } from 'react';
import { StyleSheet, View } from 'react-native';
import { Loaded, later, useScreenSize } from '@/components/ui';
import type { Painter } from '@/lib/mindmap/painter';
import type { MindmapNode } from '@/lib/mindmap/tree';
import type { Mindmap } from '@/lib/mindmap/use-mindmap';
import { usePainter } from '@/lib/mindmap/use-painter';
import { useColorScheme, usePalette } from '@/lib/theme/use-theme';
import { useUnsaved } from '@/lib/use-unsaved';
import { DictationCard } from './DictationCard';
import { ExportTools } from './ExportTools';
import type { Surface } from './MindmapSurface';
import { RenameCard } from './RenameCard';
import type { Writing } from './TextCard';
import { Tool, ToolRow } from './Toolbar';

const MindmapSurface = later(async () => ({
  default: (await import('@/components/gestures')).MindmapSurface,
}));

const PAGE = { light: '#eef2f7', dark: '#0f172a' };
/**
 * Zooming out uses 1 / 1.15, about 0.87, so one step out undoes one step in.
 */
const STEP = 1.15;
/** Lower windows leave the room to the map. */
const FLAT = 480;

type Props = {
  contentId: number;
  map: Mindmap;
  tree: MindmapNode;
  mode: 'recite' | 'dictate' | 'edit';
  /** The page lies on its side, in a window that can't. */
  isTurned: boolean;
  /** A further row of tools. */
  tools?: ReactNode;
};

/**
 * The node that a card is open for, what has been typed so far, and which card it is: 'title'
 * renames, 'words' is dictation.
 */
type Asked = Pick<Writing, 'node' | 'text'> & { about: 'title' | 'words' };

/** A map to look at, to learn by heart and to change, with its tools beneath. */
export function MindmapNativeView(props: Props) {
  const painter = usePainter(props.tree);
  // Split from Painted so that the latter can count on a painter that exists.
  return <Loaded load={painter}>{(painter) => <Painted {...props} painter={painter} />}</Loaded>;
}

function Painted({ contentId, map, tree, mode, isTurned, tools, painter }: Props & { painter: Painter }) {
  const color = PAGE[useColorScheme()];
  const { primary, cardBackground, border } = usePalette();
  const surface = useRef<Surface>(null);
  const { height } = useScreenSize();
  const isFlat = height < FLAT;
  // Null closes the card. Each keystroke stores a new object with the changed text, so the card
  // itself holds none.
  const { changed: asked, keep: ask } = useUnsaved<Asked>('node');
  const { folded, covered, selected, steady } = map;
  // Painting and finding must use the same layout, or taps would hit nodes where they no longer
  // are.
  const layout = painter.layOut(tree, folded, covered);
  // This is also what the PNG export photographs.
  const picture = painter.paint(layout, { id: selected, color: primary });

  // The order of the cases matters. A fold toggle works in every mode, so it comes first. Edit
  // mode then selects the node and opens its title. In dictation a covered node asks for its
  // words, whether or not it has children. What remains, reciting or an uncovered node in
  // dictation, passes only leaves to cover; a tap on an inner node does nothing.
  function tap(point: { x: number; y: number }, scale: number) {
    const found = painter.findAt(layout, point, scale);
    if (!found) return;
    const { id, title, children } = found.node;
    // Only id and title are kept, not the whole node with its subtree.
    const node = { id, title };
    if (found.isToggle) map.fold(id);
    else if (mode === 'edit') {
      map.select(id);
      ask({ node, about: 'title', text: title });
    } else if (mode === 'dictate' && covered.has(id)) ask({ node, about: 'words', text: '' });
    else if (!children.length) map.cover(id);
  }

  // Chosen on each render, also when nothing is asked; it is rendered only if something is.
  const Card = asked?.about === 'title' ? RenameCard : DictationCard;
  return (
    <View style={styles.fill}>
      <View style={[styles.fill, { backgroundColor: color }]}>
        <MindmapSurface ref={surface} layout={layout} steady={steady} isTurned={isTurned} onTap={tap}>
          {(viewport) => (
            <View role="img" aria-label={`思维导图：${tree.title}`} style={styles.fill}>
              <painter.Canvas picture={picture} viewport={viewport} />
            </View>
          )}
        </MindmapSurface>
      </View>
      <View
        style={[
          styles.tools,
          isFlat && styles.oneRow,
          { backgroundColor: cardBackground, borderColor: border },
        ]}
      >
        <ToolRow>
          <Tool title="缩小" onPress={() => surface.current?.zoom(1 / STEP)} />
          <Tool title="放大" onPress={() => surface.current?.zoom(STEP)} />
          <Tool title="适应" label="适应画布" onPress={() => surface.current?.fit()} />
          <ExportTools
            contentId={contentId}
            isChanged={map.isChanged}
            photograph={() => painter.photograph(picture, layout, color)}
          />
        </ToolRow>
        {tools ? (
          <View style={[styles.first, !isFlat && styles.under, { borderColor: border }]}>{tools}</View>
        ) : null}
      </View>
      {asked ? (
        <Card
          map={map}
          node={asked.node}
          text={asked.text}
          onChange={(text) => ask({ ...asked, text })}
          onClose={() => ask(null)}
        />
      ) : null}
    </View>
  );
}

/**
 * In a low window the tools share one row. As that row is reversed, the caller's tools stand left
 * of the zoom and export tools, and the dividing line above them is left out.
 */
const styles = StyleSheet.create({
  fill: { flex: 1 },
  tools: { paddingVertical: 4, borderTopWidth: StyleSheet.hairlineWidth },
  first: { flexShrink: 0 },
  under: { borderTopWidth: StyleSheet.hairlineWidth },
  oneRow: { flexDirection: 'row-reverse' },
});
