/*
 * Turns Markdown source into native text in two passes. The source is first parsed into blocks,
 * each drawn as a heading, a code box, a list item or a paragraph; then the words of all but code
 * blocks are parsed into plain, bold, italic and code runs. One look, worked out once per render,
 * carries colours, sizes and gaps down to every level. With a long press handler, each block but
 * the blank ones is also wrapped so that it can report its source and place.
 */
import { useRef } from 'react';
import { StyleSheet, Text, type TextProps, View } from 'react-native';
import { type Block, numberOf, parseInline, parseMarkdown } from '@/lib/markdown';
import { MONOSPACE } from '@/lib/theme/faces';
import { usePalette, useThemeColor } from '@/lib/theme/use-theme';
import { Tap } from './Tap';

type Frame = { x: number; y: number; width: number; height: number };
type Point = { x: number; y: number };
/** Is given the block's source, its place in the window and where the finger is. */
export type BlockLongPress = (text: string, frame: Frame, touch: Point) => void;

export type MarkdownLook = {
  baseColor?: string;
  baseFontSize?: number;
  variant?: 'compact' | 'comfortable';
  /** Blocks answer a long press in place of letting their text be selected. */
  onBlockLongPress?: BlockLongPress;
};

const spacings = {
  compact: { paragraph: 2, space: 8, above: 8, below: 4, item: 2 },
  comfortable: { paragraph: 14, space: 18, above: 22, below: 10, item: 8 },
};

/** Headings, lists, code and plain lines of Markdown, with bold, italic and code within them. */
export function MarkdownText({
  children,
  baseColor,
  baseFontSize = 15,
  variant = 'compact',
  onBlockLongPress,
}: MarkdownLook & { children: string }) {
  const { text } = usePalette();
  // The comfortable line height grows with the font, so size 15 gives 27.75, rounded to 28. The
  // compact one stays at 22 whatever the size.
  const look: Look = {
    color: baseColor ?? text,
    codeColor: useThemeColor({ light: '#e11d48', dark: '#fb7185' }, 'text'),
    codeBackground: useThemeColor({ light: '#f1f5f9', dark: '#1e293b' }, 'background'),
    size: baseFontSize,
    lineHeight: variant === 'comfortable' ? Math.round(baseFontSize * 1.85) : 22,
    spacing: spacings[variant],
    selectable: !onBlockLongPress,
  };
  return (
    <View>
      {parseMarkdown(children).map((block) => {
        // Has to be dealt with here: BlockView knows no blank block and would draw it as a bullet.
        if (block.kind === 'space') return <View key={block.line} style={{ height: look.spacing.space }} />;
        const drawn = <BlockView key={block.line} block={block} look={look} />;
        if (!onBlockLongPress) return drawn;
        return (
          <BlockPressable key={block.line} text={block.text} onLongPress={onBlockLongPress}>
            {drawn}
          </BlockPressable>
        );
      })}
    </View>
  );
}

type Look = {
  color: string;
  codeColor: string;
  codeBackground: string;
  size: number;
  lineHeight: number;
  spacing: (typeof spacings)['compact'];
  selectable: boolean;
};

/**
 * Code and headings return early, then plain paragraphs; what is left is a list item, bulleted or
 * numbered.
 */
function BlockView({ block: { kind, text, level }, look }: { block: Block; look: Look }) {
  const { color, size, lineHeight, spacing, selectable } = look;
  // Code is drawn as it stands, without a search for bold or italic marks in it.
  if (kind === 'code')
    return (
      <View style={[styles.code, { backgroundColor: look.codeBackground }]}>
        <Text selectable={selectable} style={[styles.codeText, { color }]}>
          {text}
        </Text>
      </View>
    );
  if (kind === 'heading') {
    // Each level is 2 smaller than the one above: at size 15, level 1 gets 21, level 2 gets 19 and
    // level 4 is back at 15. The line height follows, so 21 gives 29.
    const fontSize = size + 8 - 2 * level;
    const height = { fontSize, lineHeight: Math.round(fontSize * 1.4) };
    const space = { marginTop: spacing.above, marginBottom: spacing.below };
    return (
      <Line look={look} text={text} role="heading" aria-level={level} style={[styles.bold, height, space]} />
    );
  }
  const body = { fontSize: size, lineHeight };
  // A numbered item arrives as a paragraph, and only its text tells it apart.
  const numbered = kind === 'paragraph' ? numberOf(text) : null;
  if (kind === 'paragraph' && !numbered)
    return <Line look={look} text={text} style={[body, { marginBottom: spacing.paragraph }]} />;
  // A numbered item brings its own number, level and remaining words; a bullet takes the level of
  // its block. Each level indents by 16.
  const item = numbered ?? { number: '•', level, rest: text };
  return (
    <View style={[styles.item, { marginLeft: 16 * item.level, marginBottom: spacing.item }]}>
      <Text style={[numbered ? [styles.number, body] : styles.bullet, { color, lineHeight }]}>
        {item.number}
      </Text>
      <Line look={look} text={item.rest} style={[styles.itemText, body]} />
    </View>
  );
}

type LineProps = TextProps & { look: Look; text: string; 'aria-level'?: number };

/**
 * The caller's style comes after the colour and so may override it. Other text props, such as the
 * heading's role, pass through.
 */
function Line({ look, text, style, ...rest }: LineProps) {
  const code = { fontSize: look.size - 1, color: look.codeColor, backgroundColor: look.codeBackground };
  const runStyles = {
    plain: null,
    bold: styles.bold,
    italic: styles.italic,
    code: [styles.inlineCode, code],
  };
  return (
    <Text selectable={look.selectable} style={[{ color: look.color }, style]} {...rest}>
      {parseInline(text).map((run) =>
        run.kind === 'plain' ? (
          run.text
        ) : (
          <Text key={run.at} style={runStyles[run.kind]}>
            {run.text}
          </Text>
        ),
      )}
    </Text>
  );
}

type PressableProps = { text: string; onLongPress: BlockLongPress; children: React.ReactNode };

/**
 * Stays undimmed while held, as the press is on text and not on a button.
 */
function BlockPressable({ text, onLongPress, children }: PressableProps) {
  const block = useRef<View>(null);
  return (
    <Tap
      role="group"
      dim={1}
      delayLongPress={350}
      onLongPress={({ nativeEvent: { pageX = -1, pageY = -1 } }) =>
        block.current?.measureInWindow((x, y, width, height) => {
          // Measuring answers through a callback, by which time the block may have been unmounted;
          // then nothing is reported. A touch without coordinates is reported at -1, -1.
          if (block.current) onLongPress(text, { x, y, width, height }, { x: pageX, y: pageY });
        })
      }
    >
      <View ref={block}>{children}</View>
    </Tap>
  );
}

const styles = StyleSheet.create({
  bold: { fontWeight: '700' },
  italic: { fontStyle: 'italic' },
  inlineCode: { borderRadius: 3, paddingHorizontal: 4, fontFamily: MONOSPACE },
  code: { marginVertical: 6, borderRadius: 8, padding: 12 },
  codeText: { fontSize: 13, lineHeight: 20, fontFamily: MONOSPACE },
  item: { flexDirection: 'row' },
  bullet: { width: 16, fontSize: 14, textAlign: 'center' },
  number: { minWidth: 16, paddingRight: 5 },
  itemText: { flex: 1 },
});
