import { TASK_TYPES, type TaskType } from './task-types';

export type ActionLook = NonNullable<TaskType['button']>;
/** A button that has something made. The options sheet and the statistics know it by its key. */
export type Action<Kind = string> = { key: string; kind: Kind; look: ActionLook };

type Types = typeof TASK_TYPES;
type Startable = {
  [Kind in keyof Types]: Types[Kind] extends { button: unknown } ? Kind : never;
}[keyof Types];
const KEYS: Partial<Record<Startable, string>> = {
  study_outline: 'outline',
  section_summary: 'content_outline',
};

/** `own` stands in for the usual words and glyph. */
export const actionFor = <Kind extends Startable>(kind: Kind, own?: Partial<ActionLook>): Action<Kind> => ({
  key: KEYS[kind] ?? kind,
  kind,
  look: { ...TASK_TYPES[kind].button, ...own },
});
