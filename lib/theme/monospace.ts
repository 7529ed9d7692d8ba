import { Platform } from 'react-native';

/** The face of code and raw text, in which all characters are equally wide. */
export const MONOSPACE = Platform.select({ ios: 'Menlo', default: 'monospace' });
