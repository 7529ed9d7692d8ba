import { clip } from '@/lib/text';

const PART_OF_VIDEO = /^B\s*站\s*分?\s*P\s*[:：]/i;

/** It only names the pages of the book, which stand beside it. */
export const isRedundantPdfDescription = (description: string) =>
  /^对应 PDF\s*第\s*\d+\s*[-–]\s*\d+\s*页$/.test(description.trim());

/** It says nothing but the title again, or which part of the video the lesson is. */
export function isRedundantNodeDescription(description: string, title: string) {
  const [told, called] = [description.trim(), title.trim()];
  if (!told || PART_OF_VIDEO.test(told)) return true;
  return called !== '' && (told === called || told.endsWith(`: ${called}`) || told.endsWith(`：${called}`));
}

/** Leaves out what doesn't tell two titles apart. */
const core = (title: string) => title.replace(/[\s「」《》()[\]【】\-—_。.·•]/g, '').toLowerCase();

/** A text without the heading that only repeats what it is called already. */
export function stripDuplicateLeadingHeading(text: string, title: string) {
  const [, before = '', heading = '', rest = ''] =
    /^\uFEFF?((?:[^\S\n]*\n)*)[^\S\n]*#{1,3}[^\S\n]+([^\n]*)\n?(?:[^\S\n]*\n)*(.*)$/s.exec(text) ?? [];
  const [a, b] = [core(heading), core(title)];
  return a && b && (a.includes(b) || b.includes(a)) ? before + rest : text;
}

/** What the assistant is asked about a passage of a lesson. */
export const explainPrompt = (title: string, passage: string) =>
  `${title ? `《${title}》中提到：` : '原文：'}\n「${clip(passage, 500, '…')}」\n\n请帮我讲解一下这段内容。`;
