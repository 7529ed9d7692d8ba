/** No line begins with these: they close what stands before them, or belong to its last character. */
export const BELONGS_BEFORE = /^[，。、；：？！）】」』”’…,.;:?!)\]\p{M}²³¹\u2070-\u209f]/u;

/** Whether a line that is so wide ends before a character. One that belongs to the last may stand out. */
export const endsBefore = (character: string, width: number, more: number, most: number) =>
  width + more > most && (width > most || !BELONGS_BEFORE.test(character));
