const MOST_SLIDES = 40;
export const LONGEST_SLIDE_TEXT = 2000;
/** Slides of a free layout bring their own markup. */
const LONGEST_MARKUP = 50_000;
/** How many lines the lists of a layout hold; each layout stands here. */
const MOST_LINES = new Map([
  ['cover', 0],
  ['bullets', 5],
  ['two-column', 6],
  ['quote', 0],
  ['summary', 6],
  ['custom', 0],
]);

/** Why a deck can't be kept, or null when it can. */
export function faultOf(slides: Record<string, unknown>[]) {
  if (!slides.length || slides.length > MOST_SLIDES) return `幻灯片应有 1 到 ${MOST_SLIDES} 页`;
  for (const [place, slide] of slides.entries()) {
    const fault = faultIn(slide);
    if (fault) return `第 ${place + 1} 页${fault}`;
  }
  return null;
}

/** A slide may carry things that nobody here knows. */
const lengthOf = (value: unknown) =>
  (value && typeof value === 'object' ? JSON.stringify(value) : String(value)).length;

function faultIn(slide: Record<string, unknown>) {
  const most = MOST_LINES.get(String(slide.layout));
  if (most === undefined) return '的版式无法识别';
  for (const [field, value] of Object.entries(slide)) {
    const longest = field === 'html' || field === 'css' ? LONGEST_MARKUP : LONGEST_SLIDE_TEXT;
    if (Array.isArray(value) && value.length > most) return `最多 ${most} 条要点`;
    if ([value].flat().some((one) => lengthOf(one) > longest)) return '的文字太长';
  }
  return null;
}
