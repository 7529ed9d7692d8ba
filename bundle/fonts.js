import { mkdirSync, readdirSync, readFileSync, statSync, writeFileSync } from 'node:fs';
import { createRequire } from 'node:module';
import { join } from 'node:path';
import subsetFont from 'subset-font';

const here = import.meta.dirname;
const root = join(here, '..');
const cutFaces = join(root, 'assets/fonts');
const { resolve } = createRequire(import.meta.url);

/** The general standard's characters, and the parts that characters are made of. */
const characters = join(here, 'characters.txt');

/** All others: letters, figures, punctuation, mathematics. A face keeps what it has of them. */
const otherCharacters = () =>
  Array.from({ length: 0x20000 }, (_, code) => String.fromCodePoint(code))
    .filter((character) => !/[\u3400-\u9fff\ud800-\udfff\uf900-\ufaff]/u.test(character))
    .join('');

const changed = (file) => statSync(file, { throwIfNoEntry: false })?.mtimeMs ?? 0;

export const icons = {
  font: '@expo/vector-icons/build/vendor/react-native-vector-icons/Fonts/Ionicons.ttf',
  glyphs: '@expo/vector-icons/build/vendor/react-native-vector-icons/glyphmaps/Ionicons.json',
  cutFont: 'assets/fonts/icons.ttf',
  cutGlyphs: '.expo/icons.json',
};

/** Of the icon font's 1,300 glyphs, those that the code names. */
export async function cutIcons() {
  const sources = ['app', 'bundle', 'components', 'lib'].flatMap((folder) =>
    readdirSync(join(root, folder), { recursive: true }).map((name) => join(root, folder, name)),
  );
  const code = sources.filter((name) => /\.tsx?$/.test(name)).map((name) => readFileSync(name, 'utf8'));
  const named = new Set(code.join('').match(/(?<=['"])[a-z0-9-]+(?=['"])/g));
  const glyphs = Object.entries(JSON.parse(readFileSync(resolve(icons.glyphs), 'utf8')));
  const used = glyphs.filter(([name]) => named.has(name));
  const list = JSON.stringify(Object.fromEntries(used));
  const [font, cutFont, cutGlyphs] = [
    resolve(icons.font),
    join(root, icons.cutFont),
    join(root, icons.cutGlyphs),
  ];
  if (changed(cutFont) && changed(cutGlyphs) && readFileSync(cutGlyphs, 'utf8') === list) return;
  const text = String.fromCodePoint(...used.map(([, code]) => code));
  writeFileSync(cutFont, await subsetFont(readFileSync(font), text));
  writeFileSync(cutGlyphs, list);
}

/** Cuts the faces that the app draws with down to what people write: 3 MB each instead of 10. */
export async function cutFonts() {
  mkdirSync(cutFaces, { recursive: true });
  for (const weight of ['500Medium', '600SemiBold', '700Bold']) {
    const name = `NotoSansSC_${weight}.ttf`;
    const cut = join(cutFaces, name);
    const whole = resolve(`@expo-google-fonts/noto-sans-sc/${weight}/${name}`);
    if (changed(cut) > Math.max(changed(characters), changed(whole), changed(import.meta.filename))) continue;
    const text = readFileSync(characters, 'utf8') + otherCharacters();
    // The canvas places each character by itself, and knows no ligatures.
    writeFileSync(cut, await subsetFont(readFileSync(whole), text, { keepFeatures: [] }));
  }
}
