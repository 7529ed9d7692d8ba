/** A stretch of a document under its heading. Level 1 holds the others. */
export type Section = {
  title: string;
  /** The document doesn't call it so: these are its first words. */
  isOpening?: boolean;
  /** It lists what many get wrong, each with what is right. */
  isMistaken?: boolean;
  level: number;
  page: number;
  text: string;
};
