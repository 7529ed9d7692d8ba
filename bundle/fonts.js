import { mkdirSync, readFileSync, statSync, writeFileSync } from 'node:fs';
import { createRequire } from 'node:module';
import { basename, join } from 'node:path';
import subsetFont from 'subset-font';

const here = import.meta.dirname;
const cutFaces = join(here, '../assets/fonts');

const FACES = [
  ...['500Medium', '600SemiBold', '700Bold'].flatMap((weight) => [
    `noto-sans-sc/${weight}/NotoSansSC_${weight}.ttf`,
    `noto-sans/${weight}/NotoSans_${weight}.ttf`,
  ]),
  'noto-emoji/500Medium/NotoEmoji_500Medium.ttf',
  'noto-sans-math/400Regular/NotoSansMath_400Regular.ttf',
];
/** Most of it are old scripts and playing cards: what is wanted are ticks, crosses and bullets. */
const SYMBOLS = 'noto-sans-symbols-2/400Regular/NotoSansSymbols2_400Regular.ttf';

/** The general standard's characters, and the parts that characters are made of. */
const characters = join(here, 'characters.txt');

/** All others below a code: letters, figures, punctuation, mathematics. A face keeps what it has of them. */
const otherCharacters = (end) =>
  Array.from({ length: end }, (_, code) => String.fromCodePoint(code))
    .filter((character) => !/[\u3400-\u9fff\ud800-\udfff\uf900-\ufaff]/u.test(character))
    .join('');

const changed = (file) => statSync(file, { throwIfNoEntry: false })?.mtimeMs ?? 0;

async function cutFont(face, text) {
  const cut = join(cutFaces, basename(face));
  const whole = createRequire(import.meta.url).resolve(`@expo-google-fonts/${face}`);
  if (changed(cut) > Math.max(changed(characters), changed(whole), changed(import.meta.filename))) return;
  // The canvas places each character by itself, and knows no ligatures.
  writeFileSync(cut, await subsetFont(readFileSync(whole), text, { keepFeatures: [] }));
}

/** Cuts the faces that the app draws with down to what people write: 3 MB for Chinese instead of 10. */
export async function cutFonts() {
  mkdirSync(cutFaces, { recursive: true });
  const written = readFileSync(characters, 'utf8') + otherCharacters(0x20000);
  for (const face of FACES) await cutFont(face, written);
  await cutFont(SYMBOLS, otherCharacters(0x2800));
}
