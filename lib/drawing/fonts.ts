import { loadData, type SkFont, Skia, type SkTypeface } from '@shopify/react-native-skia';
import emoji from '@/assets/fonts/NotoEmoji_500Medium.ttf';
import lettersMedium from '@/assets/fonts/NotoSans_500Medium.ttf';
import lettersSemiBold from '@/assets/fonts/NotoSans_600SemiBold.ttf';
import lettersBold from '@/assets/fonts/NotoSans_700Bold.ttf';
import mathematics from '@/assets/fonts/NotoSansMath_400Regular.ttf';
import medium from '@/assets/fonts/NotoSansSC_500Medium.ttf';
import semiBold from '@/assets/fonts/NotoSansSC_600SemiBold.ttf';
import bold from '@/assets/fonts/NotoSansSC_700Bold.ttf';
import symbols from '@/assets/fonts/NotoSansSymbols2_400Regular.ttf';
import { fetchAddress } from '@/lib/api/download';
import { SITE_ORIGIN } from '@/lib/api/roots';

/**
 * The app brings the characters that people write; the server has each Chinese face whole, with 30,000 in 10 MB.
 * `letters` has phonetics and raised and lowered figures.
 */
const FACES = {
  MindNotoBold: { file: bold, whole: '700Bold/NotoSansSC_700Bold.ttf', letters: lettersBold },
  MindNotoSemiBold: {
    file: semiBold,
    whole: '600SemiBold/NotoSansSC_600SemiBold.ttf',
    letters: lettersSemiBold,
  },
  MindNotoMedium: { file: medium, whole: '500Medium/NotoSansSC_500Medium.ttf', letters: lettersMedium },
};
export type FontFamily = keyof typeof FACES;
/** The fonts of a family, in the order in which a character looks for its own. */
export type FontsOf = (family: FontFamily, size: number) => SkFont[];

const read = async (source: number | Uint8Array) => {
  const face = await loadData(source, (data) => Skia.Typeface.MakeFreeTypeFaceFromData(data));
  if (face) return face;
  throw new Error('this is no font');
};
const fetchWhole = async (file: string) => {
  const answer = await fetchAddress(`${SITE_ORIGIN}/fonts/${file}`);
  return read(new Uint8Array(await answer.arrayBuffer()));
};

const kept = new Map<number | string, Promise<SkTypeface>>();

/** A face is fetched once, and again only after a failure. */
function once<Source extends number | string>(source: Source, load: (source: Source) => Promise<SkTypeface>) {
  const before = kept.get(source);
  if (before) return before;
  const face = load(source);
  kept.set(source, face);
  face.catch(() => kept.delete(source));
  return face;
}

const CHINESE = /[\u3400-\u9fff\uf900-\ufaff\u{20000}-\u{3ffff}]/u;
/** Only asks for colours, which no face here has. */
const AS_EMOJI = '\ufe0f';
const PATIENCE = 10_000;

/** Those that it takes to draw a text: most take one. */
async function facesFor(family: FontFamily, text: string) {
  const { file, whole, letters } = FACES[family];
  const lackedBy = (face: SkTypeface) => (character: string) => !face.getGlyphIDs(character)[0];
  const first = await once(file, read);
  const lacking = [...text.replaceAll(AS_EMOJI, '')].filter(lackedBy(first));
  const isRare = lacking.some((character) => CHINESE.test(character));
  const faces = [isRare ? await wholeFace(whole, first) : first];
  let signs = lacking.filter((character) => !CHINESE.test(character));
  for (const other of [letters, symbols, emoji, mathematics]) {
    if (!signs.length) break;
    const face = await once(other, read);
    faces.push(face);
    signs = signs.filter(lackedBy(face));
  }
  return faces;
}

function wholeFace(file: string, cut: SkTypeface) {
  const late = new Promise<SkTypeface>((resolve) => setTimeout(() => resolve(cut), PATIENCE));
  return Promise.race([once(file, fetchWhole), late]).catch(() => cut);
}

/** Fetches what it takes to draw the words of each family, and answers the fonts by family and size. */
export async function loadFonts(words: Partial<Record<FontFamily, string>>): Promise<FontsOf> {
  const loaded = await Promise.all(
    Object.entries(words).map(
      async ([family, text]) => [family, await facesFor(family as FontFamily, text)] as const,
    ),
  );
  const byFamily = new Map<string, SkTypeface[]>(loaded);
  return (family, size) =>
    (byFamily.get(family) ?? []).map((face) => {
      const font = Skia.Font(face, size);
      // Otherwise every letter is moved to a whole pixel, and lines come out wider than measured.
      font.setLinearMetrics(true);
      font.setSubpixel(true);
      return font;
    });
}
