import type { CourseNode, NodeItem } from '@/lib/api/courses';
import { isDone } from '@/lib/courses/statuses';
import { normalizeItemTypeKey } from './kinds';

/** One thing to learn in a lesson: an item of its own, or another lesson that lies in it. */
export type Step = Omit<NodeItem, 'id'> & {
  key: string;
  /** Its place in the lesson, from 1. */
  number: number;
  /** By which an item is marked as done, and moved. */
  itemId?: number;
  /** The other lesson that this stands for. */
  lessonId?: number;
};

export function stepsOf({ items = [], children = [] }: Pick<CourseNode, 'items' | 'children'>): Step[] {
  const steps = [
    ...items.map(({ id, ...item }) => ({ ...item, key: `item ${id}`, itemId: id })),
    ...children.map((child) => ({
      key: `lesson ${child.id}`,
      lessonId: child.id,
      title: child.title || '内容',
      description: child.description,
      content_id: child.primary_content_id,
      item_type: child.primary_item_type || 'text',
      status: 'unlocked' as const,
    })),
  ];
  return steps.map((step, place) => ({ ...step, number: place + 1 }));
}

const WITH_QUESTIONS = ['flashcard', 'quiz', 'practice', 'cloze'];

/** "7/20题", where the description says how many there are. */
export function getItemQuestionProgress(step: Step) {
  const [, number] = /(\d+)\s*[张道个题卡]/.exec(step.description ?? '') ?? [];
  const count = WITH_QUESTIONS.includes(normalizeItemTypeKey(step)) ? Number(number ?? 0) : 0;
  if (!count) return '';
  const percent = isDone(step) ? 100 : Math.min(Math.max(step.progress_percent ?? 0, 0), 100);
  return `${Math.round((count * percent) / 100)}/${count}题`;
}

/** The items of a lesson as they were put before; what has come since stands at the end. */
export function inOrderOf(before: Step[], steps: Step[]) {
  const places = new Map(before.map(({ key }, place) => [key, place]));
  const placeOf = ({ key }: Step) => places.get(key) ?? before.length;
  return steps
    .filter(({ itemId }) => itemId)
    .toSorted((a, b) => placeOf(a) - placeOf(b) || (a.sort_order ?? 0) - (b.sort_order ?? 0));
}

/** The same steps with one of them moved up or down by `by` places. */
export function moveItem<Item>(list: Item[], from: number, by: number) {
  const [item] = list.slice(from, from + 1);
  const rest = list.toSpliced(from, 1);
  return item === undefined ? list : rest.toSpliced(from + by, 0, item);
}

/** What stands before and after a content among the steps that give one. */
export function findSiblings(steps: Step[], contentId: number | null) {
  const entries = steps.filter(({ content_id }) => content_id);
  const place = entries.findIndex(({ content_id }) => content_id === contentId);
  return place < 0 ? {} : { previous: entries[place - 1], next: entries[place + 1] };
}
