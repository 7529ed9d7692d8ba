import { mkdirSync, readFileSync, statSync, writeFileSync } from 'node:fs';
import { createRequire } from 'node:module';
import { join } from 'node:path';
import subsetFont from 'subset-font';

const here = import.meta.dirname;
const cutFaces = join(here, '../assets/fonts');

/** The general standard's characters, and the parts that characters are made of. */
const characters = join(here, 'characters.txt');

/** All others: letters, figures, punctuation, mathematics. A face keeps what it has of them. */
const otherCharacters = () =>
  Array.from({ length: 0x20000 }, (_, code) => String.fromCodePoint(code))
    .filter((character) => !/[\u3400-\u9fff\ud800-\udfff\uf900-\ufaff]/u.test(character))
    .join('');

const changed = (file) => statSync(file, { throwIfNoEntry: false })?.mtimeMs ?? 0;

/** Cuts the faces that the app draws with down to what people write: 3 MB each instead of 10. */
export async function cutFonts() {
  mkdirSync(cutFaces, { recursive: true });
  for (const weight of ['500Medium', '600SemiBold', '700Bold']) {
    const name = `NotoSansSC_${weight}.ttf`;
    const cut = join(cutFaces, name);
    const whole = createRequire(import.meta.url).resolve(`@expo-google-fonts/noto-sans-sc/${weight}/${name}`);
    if (changed(cut) > Math.max(changed(characters), changed(whole), changed(import.meta.filename))) continue;
    const text = readFileSync(characters, 'utf8') + otherCharacters();
    // The canvas places each character by itself, and knows no ligatures.
    writeFileSync(cut, await subsetFont(readFileSync(whole), text, { keepFeatures: [] }));
  }
}
