import { NotoSansSC_500Medium } from '@expo-google-fonts/noto-sans-sc/500Medium';
import { NotoSansSC_600SemiBold } from '@expo-google-fonts/noto-sans-sc/600SemiBold';
import { NotoSansSC_700Bold } from '@expo-google-fonts/noto-sans-sc/700Bold';
import { loadData, type SkFont, Skia, type SkTypeface } from '@shopify/react-native-skia';

const FILES = {
  MindNotoBold: NotoSansSC_700Bold,
  MindNotoSemiBold: NotoSansSC_600SemiBold,
  MindNotoMedium: NotoSansSC_500Medium,
};
export type FontFamily = keyof typeof FILES;
export type FontOf = (family: FontFamily, size: number) => SkFont;

const faces = new Map<FontFamily, Promise<SkTypeface>>();

/** A face has 10 MB: it is fetched once, and again only after a failure. */
function faceOf(family: FontFamily) {
  const kept = faces.get(family);
  if (kept) return kept;
  const face = loadData(FILES[family], (data) => Skia.Typeface.MakeFreeTypeFaceFromData(data)).then(
    (loaded) => {
      if (loaded) return loaded;
      throw new Error(`no face in ${family}`);
    },
  );
  faces.set(family, face);
  face.catch(() => faces.delete(family));
  return face;
}

/** Fetches what a drawing needs, and answers its fonts by family and size. */
export async function loadFonts(families: FontFamily[]): Promise<FontOf> {
  const loaded = await Promise.all(families.map(async (family) => [family, await faceOf(family)] as const));
  const byFamily = new Map(loaded);
  return (family, size) => {
    const font = Skia.Font(byFamily.get(family), size);
    // Otherwise every letter is moved to a whole pixel, and lines come out wider than measured.
    font.setLinearMetrics(true);
    font.setSubpixel(true);
    return font;
  };
}
