import { useState } from 'react';
import type { QuestionBankGroup } from '@/lib/api/question-banks';
import { grouped } from '@/lib/grouped';

export type Chapter = { id: number; parent_id?: number | null };

/** What a list of chapters shows of one: a card for the highest, below it a line for each that is unfolded. */
export type ChapterRow<One> = {
  chapter: One;
  /** Of its card, from the top. */
  place: number;
  /** 0 on the card itself. */
  depth: number;
  hasChildren: boolean;
  isOpen: boolean;
  /** Ends its card. */
  isLast: boolean;
};

/** The chapters of a bank in reading order, each before those below it. */
export const flattenGroups = (tree: QuestionBankGroup[]): QuestionBankGroup[] =>
  tree.flatMap((group) => [group, ...flattenGroups(group.children ?? [])]);

const below = <One extends Chapter>(chapters: One[]) => {
  const inside = grouped(chapters, ({ parent_id }) => parent_id ?? null);
  return (parent: number | null) => inside.get(parent) ?? [];
};

/** The cards, and on those that are open what lies below them, as far as that is open in turn. */
export function shownChapters<One extends Chapter>(chapters: One[], open: ReadonlySet<number>) {
  const inside = below(chapters);
  const rowsOf = (chapter: One, place: number, depth: number): ChapterRow<One>[] => {
    const children = inside(chapter.id);
    const isOpen = children.length > 0 && open.has(chapter.id);
    const row = { chapter, place, depth, hasChildren: children.length > 0, isOpen, isLast: false };
    return [row, ...(isOpen ? children.flatMap((child) => rowsOf(child, place, depth + 1)) : [])];
  };
  return inside(null).flatMap((card, place) =>
    rowsOf(card, place, 0).map((row, at, rows) => ({ ...row, isLast: at === rows.length - 1 })),
  );
}

/** What each chapter holds together with all below it. A chapter that no card leads to has no entry. */
export function rolledUp<One extends Chapter, Sum>(
  chapters: One[],
  own: (chapter: One) => Sum,
  add: (one: Sum, other: Sum) => Sum,
) {
  const inside = below(chapters);
  const sums = new Map<number, Sum>();
  function sumOf(chapter: One): Sum {
    const sum = inside(chapter.id).map(sumOf).reduce(add, own(chapter));
    sums.set(chapter.id, sum);
    return sum;
  }
  inside(null).forEach(sumOf);
  return sums;
}

/** The rows to show, and a way to fold and unfold them. What is unfolded stays so, whatever is loaded anew. */
export function useChapterTree<One extends Chapter>(chapters: One[]) {
  const [open, setOpen] = useState<ReadonlySet<number>>(new Set());
  const toggle = ({ id }: Chapter) =>
    setOpen((before) => {
      const after = new Set(before);
      if (!after.delete(id)) after.add(id);
      return after;
    });
  return { rows: shownChapters(chapters, open), toggle };
}
