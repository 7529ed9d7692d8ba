import { Skia, type SkPicture } from '@shopify/react-native-skia';
import { loadFonts } from '@/lib/drawing/fonts';
import { type Bounds, buildLayout, findAt, type Ids, type MindmapLayout } from './layout';
import { MindmapCanvas } from './MindmapCanvas';
import { paint } from './paint';
import { openPens } from './pens';
import { type Mark, ringOf, SIGNS, shapesOf, togglesOf } from './shapes';
import type { MindmapNode } from './tree';

export type Painter = Awaited<ReturnType<typeof createPainter>>;

/**
 * All that it takes to lay out and draw a map with these characters: those of its root, of the root's children, and
 * of all below them.
 */
export async function createPainter([root = '', second = '', others = '']: string[]) {
  const fontsOf = await loadFonts({
    MindNotoBold: `${root}…`,
    MindNotoSemiBold: `${second}…${SIGNS.folds}${SIGNS.unfolds}`,
    MindNotoMedium: `${others}…`,
  });
  const pens = openPens(fontsOf);
  return {
    Canvas: MindmapCanvas,
    layOut: (tree: MindmapNode, folded: Ids, covered: Ids) =>
      buildLayout(tree, pens.measure, folded, covered),
    findAt,
    paint({ flat, bounds }: MindmapLayout, mark: Mark) {
      const shapes = [...shapesOf(flat), ...togglesOf(flat), ...ringOf(flat, mark)];
      return paint(shapes, frameOf(bounds), pens);
    },
    photograph,
  };
}

const MARGIN = 48;
const frameOf = ({ minX, minY, w, h }: Bounds) =>
  Skia.XYWHRect(minX - MARGIN, minY - MARGIN, w + 2 * MARGIN, h + 2 * MARGIN);

/** As many pixels as a phone has memory for. */
const MOST_PIXELS = 32_000_000;

/** The whole map as the bytes of a PNG, twice its size unless that is too much. */
function photograph(picture: SkPicture, { bounds }: MindmapLayout, color: string) {
  const { x, y, width, height } = frameOf(bounds);
  const scale = Math.min(2, Math.sqrt(MOST_PIXELS / (width * height)));
  const surface = Skia.Surface.Make(Math.ceil(width * scale), Math.ceil(height * scale));
  if (!surface) throw new Error('no canvas');
  const canvas = surface.getCanvas();
  canvas.clear(Skia.Color(color));
  canvas.scale(scale, scale);
  canvas.translate(-x, -y);
  canvas.drawPicture(picture);
  const bytes = surface.makeImageSnapshot().encodeToBytes();
  surface.dispose();
  return bytes;
}
