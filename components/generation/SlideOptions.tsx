/*
 * Draws the form for a slide deck: page count, free layout switch, theme cards and a style hint.
 * It keeps no state of its own: the values come in as choices, and every control hands a complete
 * new SlideChoices to onChange, which the owner must pass back in for the change to show. Page
 * limits and themes come from the slides library, so a theme added there gets a card here without
 * further work.
 */
import { StyleSheet, Text, View } from 'react-native';
import { Icon, IconButton, Pill, Tap, TextField, ThemedText } from '@/components/ui';
import { slideCountFor } from '@/lib/generation/options';
import {
  getSlidesThemeTokens,
  SLIDE_PAGE_COUNT_MAX,
  SLIDE_PAGE_COUNT_MIN,
  SLIDE_THEME_OPTIONS,
} from '@/lib/slides/looks';
import { usePalette, useTint } from '@/lib/theme/use-theme';

/**
 * The theme is a key from SLIDE_THEME_OPTIONS, not its label. Theme and hint keep their values
 * while freestyle is on, so switching it off brings back what was picked before.
 */
export type SlideChoices = { count: number; theme: string; hint: string; freestyle: boolean };
/**
 * characters feeds the recommended page count and the caption under it. By that caption a PDF is
 * reckoned at 750 characters a page, so ten pages would come in as 7500; the caller does that sum,
 * not this form.
 */
type Props = {
  choices: SlideChoices;
  onChange: (choices: SlideChoices) => void;
  /** About how much text there is to tell. */
  characters: number;
};

/** What is chosen. */
const PURPLE = { color: '#7C3AED', fill: '#F5F3FF' };
/**
 * Handed to the hint field as its limit; change itself does not check the length.
 */
const LONGEST_HINT = 200;

/** How many slides, and how they look. */
export function SlideOptions({ choices, onChange, characters }: Props) {
  // The recommendation is only displayed. Count moves by the two buttons alone, one page at a
  // time, and a new value of characters leaves it as it is.
  const { count, theme, hint, freestyle } = choices;
  // Lays the changed fields over the choices of this render. Two calls in one handler would both
  // start from the same old choices and the second would undo the first, so fields that change
  // together belong in one call.
  const change = (fields: Partial<SlideChoices>) => onChange({ ...choices, ...fields });
  // The limits are kept by disabling the buttons: at the minimum only adding works, at the maximum
  // only removing. The comparisons are inclusive, so a count already past a limit can only be
  // moved back towards the range.
  return (
    <>
      <View style={styles.field}>
        <View style={styles.count}>
          <View style={styles.words}>
            <ThemedText type="label">页数</ThemedText>
            <ThemedText style={styles.number}>
              {count} 页（{SLIDE_PAGE_COUNT_MIN}～{SLIDE_PAGE_COUNT_MAX}，推荐 {slideCountFor(characters)}）
            </ThemedText>
          </View>
          <IconButton
            icon="remove"
            label="少一页"
            disabled={count <= SLIDE_PAGE_COUNT_MIN}
            onPress={() => change({ count: count - 1 })}
          />
          <IconButton
            icon="add"
            label="多一页"
            disabled={count >= SLIDE_PAGE_COUNT_MAX}
            onPress={() => change({ count: count + 1 })}
          />
        </View>
        <ThemedText type="hint" style={styles.small}>
          按约 {characters} 字估算推荐页数（节点用正文；PDF 用页数×750）
        </ThemedText>
      </View>
      <FreeLayout isOn={freestyle} onPress={() => change({ freestyle: !freestyle })} />
      <View style={styles.field}>
        <ThemedText type="label">主题风格</ThemedText>
        <View role="radiogroup" aria-label="主题风格" style={styles.themes}>
          {SLIDE_THEME_OPTIONS.map(({ key, label }) => (
            <ThemeCard
              key={key}
              theme={key}
              label={label}
              picked={key === theme}
              onPress={() => change({ theme: key })}
            />
          ))}
        </View>
      </View>
      <TextField
        multiline
        label="风格提示（可选）"
        placeholder="例如：简洁、少用术语…"
        most={LONGEST_HINT}
        value={hint}
        onChangeText={(typed) => change({ hint: typed })}
      />
    </>
  );
}

/**
 * The whole card is the switch, and it only reports a press; SlideOptions works out the opposite
 * value. When off, the `isOn &&` styles come to false, which React Native skips in a style array.
 */
function FreeLayout({ isOn, onPress }: { isOn: boolean; onPress: () => void }) {
  const { border, mutedIcon } = usePalette();
  // This tint colours the card and its heading. The pill takes PURPLE directly, and its fill is
  // given after the spread so that it wins over the one in PURPLE and stands out from the card.
  const { color, fill } = useTint(PURPLE);
  return (
    <Tap
      role="switch"
      aria-checked={isOn}
      label="自由排版"
      onPress={onPress}
      style={[styles.free, { borderColor: border }, isOn && { borderColor: color, backgroundColor: fill }]}
    >
      <View style={styles.freeHead}>
        <Icon name="sparkles-outline" size={18} color={color} />
        <ThemedText type="label" style={[styles.words, isOn && { color }]}>
          自由排版（实验）
        </ThemedText>
        <Pill {...PURPLE} fill="#EDE9FE" label={isOn ? '已开启' : '点击开启'} />
      </View>
      <Text style={[styles.small, { color: mutedIcon }]}>
        让 AI 直接为每页设计独特版式（杂志 / 仪表盘 / 时间线 …），生成更慢但更具创意；关闭则走稳定的固定模板。
      </Text>
    </Tap>
  );
}

/**
 * ThemeCard is told whether it is picked instead of comparing keys itself, so the single choice of
 * the radio group rests on the one theme value in SlideOptions.
 */
type ThemeProps = { theme: string; label: string; picked: boolean; onPress: () => void };

/** A deck's colours on a tiny slide. */
function ThemeCard({ theme, label, picked, onPress }: ThemeProps) {
  const { border, text } = usePalette();
  const { color, fill } = useTint(PURPLE);
  // The preview is painted from the deck's own colours, while the card around it uses the app's
  // palette. Two hex digits are appended for opacity (33 is 20%, 99 is 60%, AA is about 67%), so
  // text and muted must be six-digit hex colours; a named or rgb() colour would become invalid.
  const look = getSlidesThemeTokens(theme);
  return (
    <Tap
      role="radio"
      aria-checked={picked}
      label={label}
      onPress={onPress}
      style={[styles.theme, { borderColor: border }, picked && { borderColor: color, backgroundColor: fill }]}
    >
      <View style={[styles.frame, { backgroundColor: look.bg, borderColor: `${look.muted}33` }]}>
        <View style={[styles.slide, { backgroundColor: look.slideBg }]}>
          <View style={[styles.title, { backgroundColor: look.accent }]} />
          <View style={[styles.line, { backgroundColor: `${look.text}99` }]} />
          <View style={[styles.line, styles.short, { backgroundColor: `${look.muted}AA` }]} />
        </View>
      </View>
      <Text style={[styles.small, { color: picked ? color : text }]}>{label}</Text>
    </Tap>
  );
}

/**
 * The theme cards share one row in equal parts, and each frame gets its height from its width at
 * 16 to 9: 96 wide gives 54 high. Short must come after line in a style array, as it only adds the
 * width.
 */
const styles = StyleSheet.create({
  field: { gap: 8 },
  small: { fontSize: 12, lineHeight: 18 },
  count: { flexDirection: 'row', alignItems: 'center' },
  words: { flex: 1 },
  number: { fontSize: 13, marginTop: 4 },
  free: { gap: 6, padding: 12, borderWidth: 1, borderRadius: 12 },
  freeHead: { flexDirection: 'row', alignItems: 'center', gap: 8 },
  themes: { flexDirection: 'row', gap: 10 },
  theme: { flex: 1, alignItems: 'center', gap: 6, padding: 6, borderWidth: 1, borderRadius: 10 },
  frame: {
    width: '100%',
    aspectRatio: 16 / 9,
    padding: 5,
    borderRadius: 6,
    borderWidth: StyleSheet.hairlineWidth,
  },
  slide: { flex: 1, gap: 4, padding: 5, borderRadius: 3, justifyContent: 'center' },
  title: { width: '70%', height: 5, borderRadius: 2 },
  line: { height: 3, borderRadius: 1.5 },
  short: { width: '60%' },
});
