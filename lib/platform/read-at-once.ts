/** What the plain store holds, where that can be read without waiting. On a phone it can't. */
export const readAtOnce = (_key: string): string | null | undefined => undefined;
