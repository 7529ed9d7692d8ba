import { type ReactNode, useRef, useState } from 'react';
import { ScrollView, type StyleProp, type TextStyle, View, type ViewStyle } from 'react-native';
import { inParts, withListedTables } from '@/lib/markdown';
import { sum } from '@/lib/sum';
import { type MarkdownLook, MarkdownText } from './MarkdownText';
import { ThemedText } from './Themed';
import { useScreenSize } from './Zoom';

/** What a character takes up until the first ones have been measured. */
const USUAL_HEIGHT = 1.5;
const NEAR_END = 40;

/** How far down each part begins. */
function topsOf(rooms: number[]) {
  let top = 0;
  return rooms.map((room) => {
    top += room;
    return top - room;
  });
}

type Props = MarkdownLook & {
  children: string;
  /** Otherwise the text stands as it was written. */
  isMarkdown?: boolean;
  textStyle?: StyleProp<TextStyle>;
  contentContainerStyle?: StyleProp<ViewStyle>;
  /** Stand over and under the text, and scroll with it. */
  head?: ReactNode;
  foot?: ReactNode;
  /** Its last line has come into view, for the first time. */
  onEnd?: () => void;
};

/**
 * A page that is one text, of whatever length. Only the parts near the window are drawn; the others keep the room
 * that they took up, or are thought to.
 */
export function LongText({
  children,
  isMarkdown = false,
  textStyle,
  contentContainerStyle,
  head,
  foot,
  onEnd,
  ...look
}: Props) {
  const { height } = useScreenSize();
  const parts = inParts(isMarkdown ? withListedTables(children) : children, isMarkdown);
  const [scrolledTo, setScrolledTo] = useState(0);
  const [measured, setMeasured] = useState<Record<number, number>>({});
  const [text, setText] = useState(children);
  if (text !== children) {
    setText(children);
    setMeasured({});
  }

  const known = Object.entries(measured);
  const perCharacter =
    sum(known.map(([, room]) => room)) / sum(known.map(([place]) => parts[Number(place)]?.length ?? 0)) ||
    USUAL_HEIGHT;
  const rooms = parts.map((part, place) => measured[place] ?? part.length * perCharacter);
  const tops = topsOf(rooms);

  const seen = useRef({ window: 0, content: 0, scrolled: 0 });
  const ended = useRef<string>(null);
  function see(now: Partial<typeof seen.current>) {
    const { window, content, scrolled } = Object.assign(seen.current, now);
    // The page is still lower than its text: it was measured before the text was drawn.
    if (!window || content < sum(rooms) || scrolled + window < content - NEAR_END) return;
    if (!onEnd || ended.current === text) return;
    ended.current = text;
    onEnd();
  }

  // What is in view comes first, and then what lies a window above and below it.
  const around = known.length ? height : 0;
  const first = Math.max(
    tops.findLastIndex((start) => start <= scrolledTo - around),
    0,
  );
  const after = tops.findIndex((start) => start >= scrolledTo + height + around);
  const end = after < 0 ? parts.length : after;

  return (
    <ScrollView
      onScroll={({ nativeEvent: { contentOffset } }) => {
        setScrolledTo((Math.round((contentOffset.y / height) * 2) * height) / 2);
        see({ scrolled: contentOffset.y });
      }}
      onLayout={({ nativeEvent }) => see({ window: nativeEvent.layout.height })}
      onContentSizeChange={(_, content) => see({ content })}
      scrollEventThrottle={80}
      maintainVisibleContentPosition={{ minIndexForVisible: 0 }}
      contentContainerStyle={contentContainerStyle}
    >
      {head}
      <View style={{ height: tops[first] }} />
      {parts.slice(first, end).map((part, index) => (
        <View
          // biome-ignore lint/suspicious/noArrayIndexKey: a part is known by its place.
          key={first + index}
          onLayout={({ nativeEvent }) => {
            const place = first + index;
            setMeasured((before) => ({ ...before, [place]: nativeEvent.layout.height }));
          }}
        >
          {isMarkdown ? (
            <MarkdownText {...look}>{part}</MarkdownText>
          ) : (
            <ThemedText selectable style={textStyle}>
              {part}
            </ThemedText>
          )}
        </View>
      ))}
      <View style={{ height: sum(rooms.slice(end)) }} />
      {foot}
    </ScrollView>
  );
}
