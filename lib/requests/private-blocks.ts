/**
 * What everybody may read of a request: all before the line with which its author's contact details begin. Those
 * stand at the end, under a heading of their own.
 */
export const stripPrivateBlocksFromDescription = (text: string | null | undefined) =>
  (text ?? '').split(/(?:^|\n)\s*【(?:联系方式|练习方式)】/, 1)[0]?.trim() ?? '';

/** The same of a title or a summary, which is one line. */
export const withoutPrivate = (line: string) => line.split(/【(?:联系方式|练习方式)】/, 1)[0]?.trim() ?? '';

/** The first line that everybody may read. */
export const headlineOf = (text: string) =>
  withoutPrivate(stripPrivateBlocksFromDescription(text).split('\n', 1)[0] ?? '');
