import { Appearance } from 'react-native';
import type { ColorScheme } from './colors';

/** The phone's own dialogs and keyboard follow the learner's choice too. */
export const colorPhone = (scheme: ColorScheme) => Appearance.setColorScheme(scheme);
