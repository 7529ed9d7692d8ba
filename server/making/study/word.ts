/** A word with its kind: "n…" for nouns, "v" for verbs, "r" for pronouns, and so on. */
export type Word = { word: string; tag: string };
