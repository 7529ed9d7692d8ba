/*
 * Draws one line of question content, a sequence of text runs and pictures. Without pictures it
 * becomes a single Text. With them, PicturedLine first looks up their sizes, then cuts the
 * sequence so that large pictures stand alone and small ones flow within the text. Emphasis, links
 * and raised or lowered text are settled run by run in RunText.
 */
import { Image, StyleSheet, Text, type TextStyle, View, type ViewStyle } from 'react-native';
import { openWebPage } from '@/lib/navigation';
import { type PictureSize, usePictureSize, usePictureSizes } from '@/lib/picture-size';
import { usePracticeLook } from '@/lib/practice/look';
import type { Emphasis, Line, Picture, Run } from '@/lib/practice/question-html';
import { raisedDigits } from '@/lib/practice/raised';
import { MONOSPACE } from '@/lib/theme/faces';

export type Letters = { color: string; fontSize: number; lineHeight: number };
type Props = Pick<Line, 'runs'> & { letters: Letters; marginTop?: number };

/**
 * Only pictures carry a uri, so its presence tells the two kinds apart.
 */
const isPicture = (run: Run | Picture): run is Picture => 'uri' in run;
/** In lines of text. */
const SMALL = 2;

/** Text over as many lines as it takes. Small pictures, as of formulas, stand in it, others between its parts. */
export const QuestionLine = (props: Props) =>
  props.runs.some(isPicture) ? <PicturedLine {...props} /> : <TextLine {...props} />;

function PicturedLine({ runs, letters, marginTop }: Props) {
  // The sizes come back in the order of this list, and are looked up by position. If a picture
  // occurs twice, indexOf finds the first one, which has the same size.
  const uris = runs.filter(isPicture).map(({ uri }) => uri);
  const { data: sizes, error } = usePictureSizes(uris);
  const sized = runs.map((run) =>
    isPicture(run) ? { ...run, ...shownSize(run, sizes?.[uris.indexOf(run.uri)]) } : run,
  );
  // At the normal line height of 24, a picture higher than 48 is large. One of unknown height
  // counts as small for now. If measuring fails, all pictures count as large, so that each can
  // load or show its failure by itself.
  const isLarge = (run: Run | Picture) =>
    isPicture(run) && (error !== null || (run.height ?? 0) > SMALL * letters.lineHeight);
  const parts: Props['runs'][] = [];
  // A new part starts at the beginning and on either side of a large picture. Text, small, text,
  // large, text gives three parts: the first three together, the large picture, the last text.
  for (const [at, run] of sized.entries()) {
    const before = sized[at - 1];
    if (!before || isLarge(before) || isLarge(run)) parts.push([]);
    parts.at(-1)?.push(run);
  }
  return (
    <View style={[styles.parts, { marginTop }]}>
      {parts.map((part, place) => {
        // A large picture is always alone in its part, so looking at the first run is enough.
        const [first] = part;
        // biome-ignore-start lint/suspicious/noArrayIndexKey: the parts of a line never change places.
        return first && isPicture(first) && isLarge(first) ? (
          <LargePicture key={place} {...first} />
        ) : (
          <TextLine key={place} runs={part} letters={letters} />
        );
        // biome-ignore-end lint/suspicious/noArrayIndexKey: see above.
      })}
    </View>
  );
}

/** As large as the HTML says, else as the picture is. */
function shownSize({ width, height }: Picture, own?: PictureSize) {
  // Both sizes given: they hold even if they distort the picture, and its own size isn't needed.
  if (width && height) return { width, height };
  if (!own) return;
  // One given side scales the other: width 30 for a picture of 60 × 40 gives a share of 0.5, so 30
  // × 20. With neither given, the share is 1.
  const share = width ? width / own.width : height ? height / own.height : 1;
  return { width: own.width * share, height: own.height * share };
}

/**
 * All runs nest in one Text, so they wrap as one paragraph and can be selected together.
 */
const TextLine = ({ runs, letters, marginTop }: Props) => (
  <Text selectable style={[letters, { marginTop }]}>
    {runs.map((run, place) => {
      // biome-ignore-start lint/suspicious/noArrayIndexKey: the runs of a line never change places.
      return isPicture(run) ? (
        <SmallPicture key={place} {...run} />
      ) : (
        <RunText key={place} {...run} fontSize={letters.fontSize} />
      );
      // biome-ignore-end lint/suspicious/noArrayIndexKey: see above.
    })}
  </Text>
);

function SmallPicture({ uri, alt, width, height }: Picture) {
  const { pictureLook } = usePracticeLook();
  // Takes no room until the size is known; once it is, PicturedLine decides anew whether the
  // picture is small.
  if (!width || !height) return null;
  return (
    <View style={[styles.small, inLine, pictureLook]}>
      <Image source={{ uri }} aria-label={alt || '配图'} style={{ width, height }} />
    </View>
  );
}

/** Never wider than the text. */
function LargePicture({ uri, alt, ...given }: Picture) {
  const { iconColor, pictureLook } = usePracticeLook();
  // Asked for even if the HTML gives both sizes, so a picture that can't be measured shows its alt
  // text and not an empty frame.
  const { data, error } = usePictureSize(uri);
  if (error) return <Text style={{ color: iconColor }}>{alt || '图片加载失败'}</Text>;
  const size = shownSize({ uri, alt, ...given }, data);
  if (!size) return null;
  const { width, height } = size;
  // The height follows from the ratio, not from a fixed number, so it shrinks along when maxWidth
  // cuts the width: 800 × 400 in a column of 300 becomes 300 × 150.
  return (
    <Image
      source={{ uri }}
      aria-label={alt || '配图'}
      style={[styles.large, pictureLook, { width, aspectRatio: width / height }]}
    />
  );
}

/**
 * Raised or lowered text uses characters made for it where raisedDigits finds them. Otherwise the
 * run is set at three quarters of the size and shifted, which needs a View around it.
 */
function RunText({ text, emphasis, link, fontSize }: Run & { fontSize: number }) {
  const { accentText } = usePracticeLook();
  const place = emphasis.find((one) => one === 'sub' || one === 'sup');
  const digits = place && raisedDigits(text, place);
  const isMoved = place && !digits;
  const run = (
    <Text
      role={link ? 'link' : undefined}
      onPress={link ? () => openWebPage({ url: link, name: text }) : undefined}
      style={[
        emphasis.map((one) => EMPHASES[one]),
        isMoved && { fontSize: fontSize * 0.75 },
        link && [styles.link, { color: accentText }],
      ]}
    >
      {digits || text}
    </Text>
  );
  // Negative is up: at size 15, sup moves up by 5.25 and sub down by 3. A transform leaves the
  // layout alone, so the line doesn't grow.
  const translateY = fontSize * (place === 'sup' ? -0.35 : 0.2);
  return isMoved ? <View style={{ transform: [{ translateY }] }}>{run}</View> : run;
}

/**
 * sub and sup are empty because RunText handles them, but the lookup needs an entry for each
 * emphasis.
 */
const EMPHASES: Record<Emphasis, TextStyle> = {
  bold: { fontWeight: '700' },
  italic: { fontStyle: 'italic' },
  underline: { textDecorationLine: 'underline' },
  struck: { textDecorationLine: 'line-through' },
  code: { fontFamily: MONOSPACE },
  sub: {},
  sup: {},
};

/** A phone stands pictures on the line; a browser can do better. */
const inLine = { verticalAlign: 'middle' } as ViewStyle;

const styles = StyleSheet.create({
  parts: { gap: 4 },
  small: { maxWidth: '100%', paddingHorizontal: 2, borderRadius: 3 },
  large: { maxWidth: '100%', borderRadius: 6 },
  link: { textDecorationLine: 'underline' },
});
