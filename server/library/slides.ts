import type { Slide, SlidesDeck } from '@/lib/api/library';
import { faultOf } from '@/lib/slides/limits';
import { refuse } from '../refusal';
import type { Sent } from '../sent';

/** With its markup and the rules for it, written as JSON. */
const LONGEST_SLIDE = 250_000;

/** A deck as its editor sends it. One that its slides couldn't hold is refused as a whole. */
export function checkedDeck(body: Sent): SlidesDeck {
  const slides = body.parts('slides').map((slide) => slide.whole(LONGEST_SLIDE));
  const fault = body.count('version') === 1 ? faultOf(slides) : '幻灯片格式有误';
  if (fault) refuse(422, fault);
  return { version: 1, theme: body.text('theme') || 'minimal-light', slides: slides as Slide[] };
}
