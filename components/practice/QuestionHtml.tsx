/*
 * Draws the HTML of a question with native views. readQuestionHtml turns the string into a tree of
 * blocks; Blocks and BoxView call each other down that tree, and lines of text end in
 * QuestionLine. Letters are scaled once at the top and handed down unchanged. Space between blocks
 * is worked out from pairs of neighbours, since native margins don't collapse as those of CSS do.
 */
import { type StyleProp, StyleSheet, Text, View, type ViewStyle } from 'react-native';
import { usePracticeLook } from '@/lib/practice/look';
import { type Block, type Box, readQuestionHtml } from '@/lib/practice/question-html';
import { type Letters, QuestionLine } from './QuestionLine';

type Props = Partial<Letters> & { html?: string | null };

/** A stem, an answer or an explanation from its HTML; sizes are given as at the normal reading size. */
export function QuestionHtml({ html, color, fontSize = 15, lineHeight = 24 }: Props) {
  const { textColor, fontScale } = usePracticeLook();
  const blocks = readQuestionHtml(html ?? '');
  // Input that holds nothing draws nothing, not even an empty view that a gap in the parent would
  // count.
  if (!blocks.length) return null;
  const letters = {
    color: color ?? textColor,
    fontSize: fontSize * fontScale,
    lineHeight: lineHeight * fontScale,
  };
  return <Blocks blocks={blocks} letters={letters} />;
}

type BlocksProps = { blocks: Block[]; letters: Letters; style?: StyleProp<ViewStyle> };

const Blocks = ({ blocks, letters, style }: BlocksProps) => (
  <View style={style}>
    {blocks.map((block, place) => (
      <BlockView
        // biome-ignore lint/suspicious/noArrayIndexKey: the blocks of a text never change places.
        key={place}
        block={block}
        letters={letters}
        marginTop={spaceAbove(block, blocks[place - 1])}
      />
    ))}
  </View>
);

type BlockProps<Kind> = { block: Kind; letters: Letters; marginTop: number };

function BlockView({ block, letters, marginTop }: BlockProps<Block>) {
  // A break is half a line high, 12 at the normal size, and takes no margin besides.
  if (block.kind === 'break') return <View style={{ height: letters.lineHeight / 2 }} />;
  if (block.kind === 'box') return <BoxView block={block} letters={letters} marginTop={marginTop} />;
  return <QuestionLine runs={block.runs} letters={letters} marginTop={marginTop} />;
}

function BoxView({ block: { tag, material, bullet, blocks }, letters, marginTop }: BlockProps<Box>) {
  const { materialColor, materialEdge: borderColor } = usePracticeLook();
  const box = [
    { marginTop, borderColor },
    BOXES[tag],
    material && [styles.material, { backgroundColor: materialColor }],
  ];
  // With a bullet the frame goes around the row, and the blocks fill what the bullet leaves.
  if (!bullet) return <Blocks blocks={blocks} letters={letters} style={box} />;
  return (
    <View style={[styles.item, box]}>
      <Text style={[letters, styles.bullet]}>{bullet}</Text>
      <Blocks blocks={blocks} letters={letters} style={styles.fill} />
    </View>
  );
}

const MARGINS: Record<string, { above: number; below: number }> = {
  p: { above: 0, below: 6 },
  ul: { above: 4, below: 4 },
  ol: { above: 4, below: 4 },
  li: { above: 0, below: 2 },
  table: { above: 4, below: 4 },
  hr: { above: 8, below: 8 },
};

/** The wider of two margins that meet counts, also when it belongs to what stands inside. */
const spaceAbove = (block: Block, before?: Block) =>
  before ? Math.max(margin(before, 'below'), margin(block, 'above')) : 0;

/**
 * Looks down the first or last blocks for the widest margin on that side. A li (2 below) that ends
 * in a p (6 below) gives 6. Lines, breaks and empty boxes end the search with 0, and material
 * stops it at once with 12 below.
 */
function margin(block: Block | undefined, side: 'above' | 'below'): number {
  if (block?.kind !== 'box') return 0;
  if (block.material) return side === 'below' ? 12 : 0;
  // The inner margin can be counted here because spaceAbove gives 0 to the first block inside a
  // box, so it isn't added twice.
  return Math.max(MARGINS[block.tag]?.[side] ?? 0, margin(block.blocks.at(side === 'above' ? 0 : -1), side));
}

/**
 * Cells draw right and bottom, the table top and left, so lines between cells are single. Equal
 * flex makes the columns of a row equally wide.
 */
const cell: ViewStyle = { flex: 1, padding: 6, borderRightWidth: 1, borderBottomWidth: 1 };
/**
 * The padding of 18 on lists makes room for the bullet, which is 18 wide and pulled left by as
 * much. Tags not listed get no style of their own.
 */
const BOXES: Record<string, ViewStyle> = {
  ul: { paddingLeft: 18 },
  ol: { paddingLeft: 18 },
  blockquote: { paddingLeft: 12 },
  table: { borderTopWidth: 1, borderLeftWidth: 1 },
  tr: { flexDirection: 'row' },
  td: cell,
  th: cell,
  hr: { borderTopWidth: 1 },
};

const styles = StyleSheet.create({
  material: { paddingVertical: 8, paddingHorizontal: 12, borderLeftWidth: 3, borderRadius: 6 },
  item: { flexDirection: 'row' },
  bullet: { width: 18, marginLeft: -18 },
  fill: { flex: 1 },
});
