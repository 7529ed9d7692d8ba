/** What stands under a heading until the next one: the lines from one place to another. */
export type Section = {
  title: string;
  /** How deep its heading stands. */
  level: number;
  from: number;
  to: number;
  /** How long it is to read, and how long with all that stands below its heading. */
  size: number;
  whole: number;
  below: Section[];
};

export const endOf = ({ to, below }: Section): number => {
  const last = below.at(-1);
  return last ? endOf(last) : to;
};
