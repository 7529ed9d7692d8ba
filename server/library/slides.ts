import type { Slide, SlidesDeck } from '@/lib/api/library';
import { refuse } from '../refusal';
import type { Sent } from '../sent';

const MOST_SLIDES = 40;
const LONGEST_TEXT = 2000;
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

/** A deck as its editor sends it. One that its slides couldn't hold is refused as a whole. */
export function checkedDeck(body: Sent): SlidesDeck {
  const list = body.parts('slides').map(({ values }) => values);
  if (body.count('version') !== 1 || !list.length || list.length > MOST_SLIDES) refuse(400, '幻灯片格式有误');
  list.forEach((slide, place) => {
    const most = MOST_LINES.get(String(slide.layout)) ?? refuse(400, `第 ${place + 1} 页的版式无法识别`);
    for (const [field, value] of Object.entries(slide)) {
      const longest = field === 'html' || field === 'css' ? LONGEST_MARKUP : LONGEST_TEXT;
      const texts = [value].flat().map(String);
      if (Array.isArray(value) && value.length > most) refuse(400, `第 ${place + 1} 页最多 ${most} 条要点`);
      if (texts.some((text) => text.length > longest)) refuse(400, `第 ${place + 1} 页的文字太长`);
    }
  });
  return { version: 1, theme: body.text('theme') || 'minimal-light', slides: list as Slide[] };
}
