import { between } from '@/lib/library/unwrapped';

/** Two lines of a paragraph as one. */
export const joined = (before: string, after: string) =>
  /[a-z]-$/.test(before) ? before.slice(0, -1) + after : before + between(before, after) + after;
