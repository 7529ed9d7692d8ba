import { mkdirSync, readdirSync, readFileSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { getDefaultConfig } from 'expo/metro-config.js';
import { cutFonts } from './bundle/fonts.js';

const here = import.meta.dirname;
const config = getDefaultConfig(here);

config.resolver.assetExts.push('wasm');

// The settings of a build are written into its code, so that each set of them needs a cache of its own.
const settings = Object.entries(process.env).filter(([name]) => name.startsWith('EXPO_PUBLIC_'));
config.cacheVersion = JSON.stringify(settings.sort());

// The bench's empty page is built as the toolkit comes.
const isBench = Boolean(process.env.ROUTES);

config.transformer.getTransformOptions = async (_entries, { dev, platform }) => {
  if (platform !== 'web' && !/^https?:\/\/./.test(process.env.EXPO_PUBLIC_API_ORIGIN ?? ''))
    throw new Error('A phone app needs its server: set EXPO_PUBLIC_API_ORIGIN, like https://quorvel.example');
  // In a finished browser app no module runs before the first screen that this doesn't need.
  const inlineRequires = platform === 'web' && !dev && !isBench;
  return { transform: { experimentalImportSupport: true, inlineRequires } };
};

// `bundle/screens.tsx` names all screens before a browser has fetched them.
const screens = readdirSync(join(here, 'app'), { recursive: true }).filter((name) => name.endsWith('.tsx'));
mkdirSync(join(here, '.expo'), { recursive: true });
writeFileSync(join(here, '.expo/screens.json'), JSON.stringify(screens.map((name) => `./${name}`)));

// The toolkit's index runs all of its parts at once. Here each is run when it is first used.
const index = readFileSync(join(here, 'node_modules/react-native-web/dist/index.js'), 'utf8');
const parts = Array.from(
  index.matchAll(/default as (\w+) \} from '\.(.+)'/g),
  ([, name, path]) => `get ${name}() { return require('react-native-web/dist${path}').default; },`,
);
writeFileSync(
  join(here, '.expo/toolkit.js'),
  `module.exports = { __esModule: true,\n${parts.join('\n')} };\n`,
);

/** What a finished browser app takes in place of the toolkit's own, so that it starts sooner. */
const quicker = {
  'expo-router/entry-classic': 'bundle/entry.ts',
  'expo-router/_ctx': 'bundle/screens.tsx',
  '../fork/getStateFromPath': 'bundle/state-from-path.ts',
  'react-native-web/dist/index': '.expo/toolkit.js',
};

// A newer toolkit may call them otherwise: the app would work, and only start as slowly as before.
const unasked = new Set(Object.keys(quicker));
let isFinished = false;
process.on('exit', (code) => {
  if (code || !isFinished || !unasked.size) return;
  console.error(`Nothing asks for ${[...unasked].join(', ')} any more: see \`quicker\` in metro.config.js`);
  process.exitCode = 1;
});

const { resolveRequest } = config.resolver;
config.resolver.resolveRequest = (context, name, platform) => {
  const resolve = (wanted) => (resolveRequest ?? context.resolveRequest)(context, wanted, platform);
  if (platform !== 'web') return resolve(name);
  if (!context.dev && !isBench) {
    isFinished = true;
    unasked.delete(name);
    if (Object.hasOwn(quicker, name)) return resolve(join(here, quicker[name]));
  }
  // The canvas would use the animation library where it finds it. In a browser it then shares that with the
  // practice page, and what two lazy parts share is fetched at the start.
  if (name.startsWith('react-native-reanimated') && context.originModulePath.includes('react-native-skia'))
    return { type: 'empty' };
  return resolve(name);
};

export default cutFonts().then(() => config);
