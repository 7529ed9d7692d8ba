import font from '@expo/vector-icons/build/vendor/react-native-vector-icons/Fonts/Ionicons.ttf';
import glyphs from '@expo/vector-icons/build/vendor/react-native-vector-icons/glyphmaps/Ionicons.json';
import type { ColorValue } from 'react-native';
import type { IconName } from '@/lib/theme/icon-name';

export type { IconName };

type Props = { name: IconName; size: number; color: ColorValue };

const face = new FontFace('ionicons', `url(${font})`, { display: 'block' });
document.fonts.add(face);
face.load().catch(() => {});

/**
 * The browser puts the glyph in its place when the font is there; the library's icon would draw itself anew. A server
 * can name one that the font doesn't have.
 */
export const Icon = ({ name, size, color }: Props) => (
  <span
    aria-hidden
    style={{
      display: 'inline-block',
      flexShrink: 0,
      width: size,
      height: size,
      font: `${size}px/1 ionicons`,
      color: String(color),
      userSelect: 'none',
    }}
  >
    {Object.hasOwn(glyphs, name) ? String.fromCodePoint(glyphs[name]) : null}
  </span>
);
