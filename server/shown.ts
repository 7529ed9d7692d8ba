import type { Store } from './store';

type FieldsOf<Kept> = Kept extends { get: (id: number) => infer Found } ? keyof NonNullable<Found> : never;
type RecordField = { [Kind in keyof Store]: FieldsOf<Store[Kind]> }[keyof Store];

/**
 * What the app is told, by the type that it reads: a field of a record goes out only under a name that the app
 * knows. Whatever the app doesn't read is taken out of the answer, or named in its type.
 */
export type Shown<Answer> = Answer extends (infer Item)[]
  ? Shown<Item>[]
  : Answer extends object
    ? string extends keyof Answer
      ? Answer
      : { [Field in keyof Answer]: Shown<Answer[Field]> } & {
          [Field in Exclude<RecordField, keyof Answer>]?: never;
        }
    : Answer;

/** What is left of a record for others to see: `without(deck, 'user_id')`. */
export function without<Whole extends object, Field extends keyof Whole>(whole: Whole, ...fields: Field[]) {
  const rest = { ...whole };
  for (const field of fields) delete rest[field];
  return rest as Omit<Whole, Field>;
}
