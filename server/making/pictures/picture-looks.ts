/** In pixels, by the ratio that the app names. */
export const PICTURE_SIZES = {
  '1:1': [1080, 1080],
  '16:9': [1600, 900],
  '9:16': [900, 1600],
  '4:3': [1280, 960],
} as const;

/** The ways to draw it. */
export const PICTURE_LOOKS = {
  bright: {
    name: '明亮图解',
    page: ['#eaf0ff', '#fdf3f8'],
    ink: '#1f2a44',
    soft: '#55607a',
    card: '#ffffff',
    edge: '#dfe6f7',
    accents: ['#4f6ef5', '#0e9f74', '#d9730d', '#cf3f7f'],
    onAccent: '#ffffff',
  },
  board: {
    name: '黑板图解',
    page: ['#24433b', '#172d28'],
    ink: '#f7f3e6',
    soft: '#c3d2cb',
    card: '#2b4d44',
    edge: '#53776c',
    accents: ['#f6d56f', '#8bd8c3', '#f4aa9f', '#b9c6ff'],
    onAccent: '#1c332d',
  },
};
/**
 * Taken from `bright` alone, but `board` fits as well: without `as const` the colours are plain
 * strings and the lists have no fixed length. A look that lacks one of these fields can't be used
 * as this type.
 */
export type PictureLook = (typeof PICTURE_LOOKS)['bright'];
