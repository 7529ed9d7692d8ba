import { createRequire } from 'node:module';

const find = createRequire(import.meta.url).resolve;
const fileOf = (family: string, name: string, weight: string) =>
  find(`@expo-google-fonts/${family}/${weight}/${name}_${weight}.ttf`);

export type Weight = '400Regular' | '500Medium' | '600SemiBold' | '700Bold';

/** The files of a weight, in the order in which a character looks for its face: first of all the Chinese one. */
export const facesOf = (weight: Weight) => [
  fileOf('noto-sans-sc', 'NotoSansSC', weight),
  fileOf('noto-sans', 'NotoSans', weight),
  fileOf('noto-sans-symbols-2', 'NotoSansSymbols2', '400Regular'),
  fileOf('noto-emoji', 'NotoEmoji', weight),
  fileOf('noto-sans-math', 'NotoSansMath', '400Regular'),
];
