import type Ionicons from '@expo/vector-icons/Ionicons';

/** A glyph of the icon font, for tables that know no widget. */
export type IconName = keyof typeof Ionicons.glyphMap;
