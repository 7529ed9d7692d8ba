/** Reads something as the server sent it: what was left out, or is of another kind, stands as empty. */
export type Reading<T> = (sent: unknown) => T;
type Usual<T> = {
  [Field in keyof T]?: T[Field] | ((sent: unknown, beside: T) => T[Field]);
};

/** Says what a record's fields are where the server leaves them out: `record<Deck>({ cards: list(card), total: 0 })`. */
export function record<T extends object>(usual: Usual<T>): Reading<T> {
  const fields = Object.entries(usual);
  return (sent) => {
    const whole = { ...(sent as Record<string, unknown> | null) };
    for (const [field, value] of fields)
      whole[field] = typeof value === 'function' ? value(whole[field], whole as T) : (whole[field] ?? value);
    return whole as T;
  };
}

export const list =
  <Item>(read?: Reading<Item>): Reading<Item[]> =>
  (sent) => {
    if (!Array.isArray(sent)) return [];
    return read ? sent.map((item) => read(item)) : sent;
  };

/** What the server leaves out, but the fields that stand before it in the record tell. */
export const workedOut =
  <T, Value>(from: (beside: T) => Value) =>
  (sent: unknown, beside: T): Value =>
    (sent as Value | null | undefined) ?? from(beside);

/** Values that stand under names of their own. */
export const byName =
  <Value>(read: Reading<Value>): Reading<Record<string, Value>> =>
  (sent) =>
    Object.fromEntries(Object.entries(sent ?? {}).map(([name, value]) => [name, read(value)]));

/** What may be missing as a whole is null then, and no empty record. */
export const ifAny =
  <T>(read: Reading<T>): Reading<T | null> =>
  (sent) =>
    sent ? read(sent) : null;

export const text: Reading<string> = (sent) => (typeof sent === 'string' ? sent : '');
export const number: Reading<number> = (sent) => (typeof sent === 'number' ? sent : 0);
/** What isn't text among them is left out. */
export const texts: Reading<string[]> = (sent) => list(text)(sent).filter(Boolean);
