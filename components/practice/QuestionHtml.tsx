import { Image, type StyleProp, StyleSheet, Text, type TextStyle, View, type ViewStyle } from 'react-native';
import { openWebPage } from '@/lib/navigation';
import { usePictureSize } from '@/lib/picture-size';
import { usePracticeLook } from '@/lib/practice/look';
import {
  type Block,
  type Box,
  type Emphasis,
  type Picture,
  type Run,
  readQuestionHtml,
} from '@/lib/practice/question-html';
import { MONOSPACE } from '@/lib/theme/monospace';

type Letters = { color: string; fontSize: number; lineHeight: number };
type Props = Partial<Letters> & { html?: string | null };

/** A stem, an answer or an explanation from its HTML; sizes are given as at the normal reading size. */
export function QuestionHtml({ html, color, fontSize = 15, lineHeight = 24 }: Props) {
  const { textColor, fontScale } = usePracticeLook();
  const blocks = readQuestionHtml(html ?? '');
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
  if (block.kind === 'break') return <View style={{ height: letters.lineHeight / 2 }} />;
  if (block.kind === 'picture') return <PictureView {...block} marginTop={marginTop} />;
  if (block.kind === 'box') return <BoxView block={block} letters={letters} marginTop={marginTop} />;
  return (
    <Text selectable style={[letters, { marginTop }]}>
      {block.runs.map((run, place) => (
        <RunText
          // biome-ignore lint/suspicious/noArrayIndexKey: the runs of a line never change places.
          key={place}
          {...run}
          fontSize={letters.fontSize}
        />
      ))}
    </Text>
  );
}

function BoxView({ block: { tag, material, bullet, blocks }, letters, marginTop }: BlockProps<Box>) {
  const { materialColor, materialEdge: borderColor } = usePracticeLook();
  const box = [
    { marginTop, borderColor },
    BOXES[tag],
    material && [styles.material, { backgroundColor: materialColor }],
  ];
  if (!bullet) return <Blocks blocks={blocks} letters={letters} style={box} />;
  return (
    <View style={[styles.item, box]}>
      <Text style={[letters, styles.bullet]}>{bullet}</Text>
      <Blocks blocks={blocks} letters={letters} style={styles.fill} />
    </View>
  );
}

function RunText({ text, emphasis, link, fontSize }: Run & { fontSize: number }) {
  const { accentText } = usePracticeLook();
  const style = emphasis.map((one) => EMPHASES[one]);
  const raised = emphasis.find((one) => one === 'sub' || one === 'sup');
  const shown = raised ? raise(text, raised) : text;
  const smaller = raised && shown === text && { fontSize: fontSize * 0.75 };
  if (!link) return <Text style={[style, smaller]}>{shown}</Text>;
  return (
    <Text
      role="link"
      onPress={() => openWebPage({ url: link, name: text })}
      style={[style, smaller, styles.link, { color: accentText }]}
    >
      {shown}
    </Text>
  );
}

/** As large as the HTML says, else as the picture is; never wider than the text. */
function PictureView({ uri, alt, width, height, marginTop }: Picture & { marginTop: number }) {
  const { iconColor } = usePracticeLook();
  const { data, error } = usePictureSize(uri);
  if (error) return <Text style={{ color: iconColor }}>{alt || '图片加载失败'}</Text>;
  const size = width && height ? { width, height } : data;
  if (!size) return null;
  const aspectRatio = size.width / size.height;
  const shownWidth = width ?? (height ? height * aspectRatio : size.width);
  return (
    <Image
      source={{ uri }}
      aria-label={alt || '配图'}
      style={[styles.picture, { marginTop, width: shownWidth, aspectRatio }]}
    />
  );
}

const [DIGITS, RAISED, LOWERED] = ['0123456789+-=()n', '⁰¹²³⁴⁵⁶⁷⁸⁹⁺⁻⁼⁽⁾ⁿ', '₀₁₂₃₄₅₆₇₈₉₊₋₌₍₎ₙ'];

/** A phone can't raise letters; digits have raised forms of their own, so that 10² never reads 102. */
function raise(text: string, to: Emphasis) {
  const forms = to === 'sup' ? RAISED : LOWERED;
  const letters = [...text];
  return letters.every((letter) => DIGITS.includes(letter))
    ? letters.map((letter) => forms[DIGITS.indexOf(letter)]).join('')
    : text;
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

function margin(block: Block | undefined, side: 'above' | 'below'): number {
  if (block?.kind === 'picture') return 4;
  if (block?.kind !== 'box') return 0;
  if (block.material) return side === 'below' ? 12 : 0;
  return Math.max(MARGINS[block.tag]?.[side] ?? 0, margin(block.blocks.at(side === 'above' ? 0 : -1), side));
}

const EMPHASES: Record<Emphasis, TextStyle> = {
  bold: { fontWeight: '700' },
  italic: { fontStyle: 'italic' },
  underline: { textDecorationLine: 'underline' },
  struck: { textDecorationLine: 'line-through' },
  code: { fontFamily: MONOSPACE },
  sub: {},
  sup: {},
};

const cell: ViewStyle = { flex: 1, padding: 6, borderRightWidth: 1, borderBottomWidth: 1 };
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
  link: { textDecorationLine: 'underline' },
  picture: { maxWidth: '100%', borderRadius: 6 },
});
