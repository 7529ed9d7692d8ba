import { useEffect } from 'react';
import { logger } from './logger';
import { storage } from './platform/storage';
import { createStore, useStore } from './store';

const KEY = 'hidden_content_ids_v1';

/** What a report can be about. */
export type ReportTarget = {
  targetType:
    | 'agent_message'
    | 'pdf_ai_result'
    | 'flashcard'
    | 'channel'
    | 'course'
    | 'question_bank'
    | 'quiz_question';
  targetId: number | string;
};
type TargetType = ReportTarget['targetType'];
type TargetId = ReportTarget['targetId'];

export const targetKey = (type: TargetType, id: TargetId) => `${type}:${id}`;

/** The keys of what the learner doesn't want to see again. */
const hidden = createStore<ReadonlySet<string>>(new Set());
let reading: Promise<void> | undefined;

/** For what isn't drawn itself: what is hidden now, and word of every change. */
export const hiddenContent: Pick<typeof hidden, 'get' | 'subscribe'> = hidden;

/** Read once; whoever asks meanwhile waits for that one read. */
export function preloadHiddenContent() {
  reading ??= readKept();
  return reading;
}

async function readKept() {
  try {
    const kept: unknown = JSON.parse((await storage.getItem(KEY)) || '[]');
    if (Array.isArray(kept)) hidden.set(new Set(kept.filter((key) => typeof key === 'string')));
  } catch (error) {
    logger.warn('[hidden-content] 读取失败', error);
  }
}

async function change(next: (keys: string[]) => string[]) {
  await preloadHiddenContent();
  hidden.set(new Set(next([...hidden.get()])));
  await storage
    .setItem(KEY, JSON.stringify([...hidden.get()]))
    .catch((error) => logger.warn('[hidden-content] 写入失败', error));
}

export const markHidden = (type: TargetType, id: TargetId) =>
  change((keys) => [...keys, targetKey(type, id)]);
export const unmarkHidden = (type: TargetType, id: TargetId) =>
  change((keys) => keys.filter((key) => key !== targetKey(type, id)));
export const clearAllHidden = () => change(() => []);

export async function isContentHidden(type: TargetType, id: TargetId) {
  await preloadHiddenContent();
  return hidden.get().has(targetKey(type, id));
}

/**
 * Answers a filter for every list that others' content is in: `visible(courses, 'course')` leaves out what the
 * learner has hidden. The list is drawn anew when that changes.
 */
export function useVisible() {
  const keys = useStore(hidden);
  useEffect(() => {
    preloadHiddenContent();
  }, []);
  return <Item extends { id: TargetId }>(
    items: Item[],
    type: TargetType | ((item: Item) => TargetType | undefined),
  ) =>
    items.filter((item) => {
      const reported = typeof type === 'function' ? type(item) : type;
      return !reported || !keys.has(targetKey(reported, item.id));
    });
}
