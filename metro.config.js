import { getDefaultConfig } from 'expo/metro-config.js';

const config = getDefaultConfig(import.meta.dirname);

config.resolver.assetExts.push('wasm');

// The canvas would use the animation library where it finds it. In a browser it then shares that with the
// practice page, and what two lazy parts share is fetched at the start.
const { resolveRequest } = config.resolver;
config.resolver.resolveRequest = (context, name, platform) =>
  platform === 'web' &&
  name.startsWith('react-native-reanimated') &&
  context.originModulePath.includes('react-native-skia')
    ? { type: 'empty' }
    : (resolveRequest ?? context.resolveRequest)(context, name, platform);

export default config;
