import { clip } from '@/lib/text';

const TO_PAGES = /^对应 PDF\s*第\s*\d+\s*[-–]\s*\d+\s*页\s*$/;
const TO_PART_OF_VIDEO = /^\s*B\s*站\s*分?\s*P\s*[:：]/i;

type Described = { title: string; description?: string | null };

/** What a lesson says about itself, unless its title, its pages or its video say it already. */
export function descriptionOf(node: Described, hasPages: boolean) {
  const description = node.description?.trim() ?? '';
  const title = node.title.trim();
  const repeats =
    (title &&
      [title, `: ${title}`, `：${title}`].some((end, place) =>
        place ? description.endsWith(end) : description === end,
      )) ||
    TO_PART_OF_VIDEO.test(description) ||
    (hasPages && TO_PAGES.test(description));
  return repeats ? '' : description;
}

/** Leaves out what doesn't tell two titles apart. */
const core = (title: string) => title.replace(/[\s「」《》()[\]【】\-—_。.·•]/g, '').toLowerCase();

/** A text without the heading that only repeats what it is called already. */
export function withoutTitle(text: string, title: string) {
  const [, before = '', heading = '', rest = ''] =
    /^\uFEFF?((?:[^\S\n]*\n)*)[^\S\n]*#{1,3}[^\S\n]+([^\n]*)\n?(?:[^\S\n]*\n)*(.*)$/s.exec(text) ?? [];
  const [a, b] = [core(heading), core(title)];
  return a && b && (a.includes(b) || b.includes(a)) ? before + rest : text;
}

/** What the assistant is asked about a passage of a lesson. */
export const explainPrompt = (title: string, passage: string) =>
  `${title ? `《${title}》中提到：` : '原文：'}\n「${clip(passage, 500, '…')}」\n\n请帮我讲解一下这段内容。`;
