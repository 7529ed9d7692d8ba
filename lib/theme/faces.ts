import { Platform } from 'react-native';

/** The face of code and raw text, in which all characters are equally wide. */
export const MONOSPACE = Platform.select({ ios: 'Menlo', default: 'monospace' });

/** The face of a title that is set apart, as on a calendar's page. */
export const SERIF = Platform.select({ ios: 'Georgia', default: 'serif' });
