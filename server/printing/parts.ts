/** What a file to read or to print is made of. A text may have several lines. */
export type Line = { kind: keyof typeof LOOKS; text: string };
export type Picture = { kind: 'picture'; address: string };
export type Drawn = { kind: 'drawn'; bytes: Buffer; width: number; height: number };
export type Part = Line | Picture;

export const LOOKS = {
  title: { size: 18, gap: 0.6, color: '#111827' },
  section: { size: 13, gap: 1, color: '#2563eb' },
  stem: { size: 11, gap: 0.8, color: '#111827' },
  option: { size: 11, gap: 0.2, color: '#374151' },
  answer: { size: 10, gap: 0.3, color: '#64748b' },
  /** Without words: an answer is written there by hand. */
  room: { size: 11, gap: 8, color: '#111827' },
  note: { size: 10, gap: 0.3, color: '#64748b' },
};

/** Across a page; a picture is drawn with four pixels for each point. */
export const PICTURE_WIDTH = 240;
const PICTURE_HEIGHT = 480;

export function sizeOnPaper({ width, height }: Drawn) {
  const scale = Math.min(1, PICTURE_WIDTH / width, PICTURE_HEIGHT / height);
  return { width: width * scale, height: height * scale };
}

/** A question stays on one page with its pictures, its options and where its answers begin, a heading with what follows. */
export const staysWith = ({ kind }: Line | Drawn, before?: Line | Drawn) =>
  before !== undefined &&
  (/^(title|section)$/.test(before.kind) || /^(option|drawn|answer|room)$/.test(kind));
