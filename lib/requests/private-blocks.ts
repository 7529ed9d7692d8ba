/**
 * What everybody may read of a request: all before the line with which its author's contact details begin. Those
 * stand at the end, under a heading of their own.
 */
export const stripPrivateBlocksFromDescription = (text: string | null | undefined) =>
  (text ?? '').split(/(?:^|\n)\s*【(?:联系方式|练习方式)】/, 1)[0]?.trim() ?? '';

/** The same where such a heading may stand anywhere: what is given to others. */
export const withoutPrivate = (text: string) => text.split(/【\s*(?:联系方式|练习方式)/, 1)[0]?.trim() ?? '';

/** The first line that everybody may read. */
export const headlineOf = (text: string) => withoutPrivate(text).split('\n', 1)[0] ?? '';
