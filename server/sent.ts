import { refuse } from './refusal';

export type Sent = ReturnType<typeof sent>;

const LONGEST_TEXT = 20_000;
const LONGEST_DOCUMENT = 2_000_000;

/**
 * What came with a call, read by name: `body.text('title')`. What is absent, null or blank is undefined; what
 * has another shape than the one asked for is refused.
 */
export function sent(values: Record<string, unknown>) {
  const wrong = (name: string) => refuse(400, `参数有误：${name}`);

  /** A text exactly as it was typed, also an empty one. */
  function typed(name: string, most = LONGEST_DOCUMENT) {
    const value = values[name] ?? undefined;
    if (value !== undefined && typeof value !== 'string') return wrong(name);
    if (value && value.length > most) refuse(400, `内容太长：${name}`);
    return value;
  }
  /** An address spells its numbers out. */
  function amount(name: string) {
    const value = values[name] ?? '';
    if (value === '') return;
    const isNumber = typeof value === 'number' || (typeof value === 'string' && /^\d+(\.\d+)?$/.test(value));
    const number = isNumber ? Number(value) : -1;
    return number >= 0 && number <= Number.MAX_SAFE_INTEGER ? number : wrong(name);
  }
  /** A whole number; more than `most` is `most`. */
  function count(name: string, most = Number.MAX_SAFE_INTEGER) {
    const number = amount(name);
    if (number === undefined) return;
    return Number.isInteger(number) ? Math.min(number, most) : wrong(name);
  }
  const listOf = (name: string) => {
    const value = values[name] ?? [];
    return Array.isArray(value) ? (value as unknown[]) : wrong(name);
  };
  const partOf = (name: string, value: unknown) =>
    value && typeof value === 'object' && !Array.isArray(value)
      ? sent(value as Record<string, unknown>)
      : wrong(name);

  return {
    /** All of it as it came, to be kept with what it started. */
    values,
    typed,
    /** A text without the blanks around it; an empty one is there, and empty. */
    text: (name: string) => typed(name, LONGEST_TEXT)?.trim(),
    /** Tells "none", which is null, from absent. */
    textOrNone: (name: string) =>
      values[name] === undefined ? undefined : typed(name, LONGEST_TEXT)?.trim() || null,
    /** One of these texts and no other. */
    choice<const Choice extends string>(name: string, choices: readonly Choice[]) {
      const value = typed(name);
      return value ? (choices.find((choice) => choice === value) ?? wrong(name)) : undefined;
    },
    /** A point in time, in milliseconds. */
    time(name: string) {
      const value = typed(name);
      if (!value) return;
      const time = Date.parse(value);
      return Number.isNaN(time) ? wrong(name) : time;
    },
    flag(name: string) {
      const value = values[name] ?? '';
      if (value === '') return;
      const isTrue = value === true || value === 'true';
      return isTrue || value === false || value === 'false' ? isTrue : wrong(name);
    },
    amount,
    count,
    /** The number of a record; 0 is none. */
    id: (name: string) => count(name) || undefined,
    /** Tells "none", which is null, from absent: a folder at the root of the library has the parent 0. */
    numberOrNone: (name: string) => (values[name] === undefined ? undefined : count(name) || null),
    /** A list, or numbers joined by commas. */
    ids(name: string) {
      const value = values[name] ?? [];
      const list = [value].flat().flatMap((part) => (typeof part === 'string' ? part.split(',') : part));
      return list.filter((part) => part !== '').map((part) => sent({ [name]: part }).id(name) ?? wrong(name));
    },
    texts: (name: string) => listOf(name).map((value) => sent({ [name]: value }).typed(name) ?? wrong(name)),
    part: (name: string) => partOf(name, values[name] ?? {}),
    parts: (name: string) => listOf(name).map((value) => partOf(name, value)),
    /** The part of a long list that `limit` and `offset` ask for, or `page` and `page_size`. */
    slice(usual = 100, most = 500) {
      const limit = Math.max(1, count('limit', most) ?? count('page_size', most) ?? usual);
      return { limit, offset: count('offset') ?? (Math.max(1, count('page') ?? 1) - 1) * limit };
    },
  };
}
