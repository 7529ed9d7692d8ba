import { loadData, type SkFont, Skia, type SkTypeface } from '@shopify/react-native-skia';
import medium from '@/assets/fonts/NotoSansSC_500Medium.ttf';
import semiBold from '@/assets/fonts/NotoSansSC_600SemiBold.ttf';
import bold from '@/assets/fonts/NotoSansSC_700Bold.ttf';
import { fetchAddress } from '@/lib/api/download';
import { SITE_ORIGIN } from '@/lib/api/roots';

/** The app brings the characters that people write; the server has each face whole, with 30,000 in 10 MB. */
const FACES = {
  MindNotoBold: { file: bold, whole: '700Bold/NotoSansSC_700Bold.ttf' },
  MindNotoSemiBold: { file: semiBold, whole: '600SemiBold/NotoSansSC_600SemiBold.ttf' },
  MindNotoMedium: { file: medium, whole: '500Medium/NotoSansSC_500Medium.ttf' },
};
export type FontFamily = keyof typeof FACES;
export type FontOf = (family: FontFamily, size: number) => SkFont;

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
const PATIENCE = 10_000;

async function faceFor(family: FontFamily, text: string) {
  const { file, whole } = FACES[family];
  const face = await once(file, read);
  const isRare = (character: string) => CHINESE.test(character) && !face.getGlyphIDs(character)[0];
  if (![...text].some(isRare)) return face;
  const late = new Promise<SkTypeface>((resolve) => setTimeout(() => resolve(face), PATIENCE));
  return Promise.race([once(whole, fetchWhole), late]).catch(() => face);
}

/** Fetches what it takes to draw the words of each family, and answers the fonts by family and size. */
export async function loadFonts(words: Partial<Record<FontFamily, string>>): Promise<FontOf> {
  const loaded = await Promise.all(
    Object.entries(words).map(
      async ([family, text]) => [family, await faceFor(family as FontFamily, text)] as const,
    ),
  );
  const byFamily = new Map<string, SkTypeface>(loaded);
  return (family, size) => {
    const font = Skia.Font(byFamily.get(family), size);
    // Otherwise every letter is moved to a whole pixel, and lines come out wider than measured.
    font.setLinearMetrics(true);
    font.setSubpixel(true);
    return font;
  };
}
