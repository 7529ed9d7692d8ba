import { firstCharacters } from '@/lib/text';
import { refuse } from './refusal';

export type Sent = ReturnType<typeof sent>;

const LONGEST_TEXT = 20_000;
const LONGEST_DOCUMENT = 2_000_000;
/** The largest banks hold as many questions. */
const MOST_ENTRIES = 10_000;
const LONGEST_DETAIL = 1000;
const MOST_DETAILS = 50;
const isShort = ({ length }: string) => length <= 100;

/** An address spells its numbers out. */
function numberIn(value: unknown) {
  const isNumber = typeof value === 'number' || (typeof value === 'string' && /^\d+(\.\d+)?$/.test(value));
  const number = isNumber ? Number(value) : -1;
  return number >= 0 && number <= Number.MAX_SAFE_INTEGER ? number : undefined;
}

/**
 * What came with a call, read by name: `body.text('title')`. What is absent, null or blank is undefined; what
 * has another shape than the one asked for is refused, and a list that is too long before anything is made of it.
 */
export function sent(values: Record<string, unknown>, mostEntries = MOST_ENTRIES) {
  const wrong = (name: string) => refuse(400, `参数有误：${name}`);

  /** A text exactly as it was typed, also an empty one. */
  function typed(name: string, most = LONGEST_DOCUMENT) {
    const value = values[name] ?? undefined;
    if (value !== undefined && typeof value !== 'string') return wrong(name);
    if (value && value.length > most) refuse(400, `内容太长：${name}`);
    return value;
  }
  function amount(name: string) {
    const value = values[name] ?? '';
    return value === '' ? undefined : (numberIn(value) ?? wrong(name));
  }
  /** A whole number; more than `most` is `most`. */
  function count(name: string, most = Number.MAX_SAFE_INTEGER) {
    const number = amount(name);
    if (number === undefined) return;
    return Number.isInteger(number) ? Math.min(number, most) : wrong(name);
  }
  function listOf(name: string, most = mostEntries, value = values[name] ?? []): unknown[] {
    if (!Array.isArray(value)) return wrong(name);
    return value.length > most ? refuse(400, `一次最多 ${most} 项：${name}`) : value;
  }
  const partOf = (name: string, value: unknown) =>
    value && typeof value === 'object' && !Array.isArray(value)
      ? sent(value as Record<string, unknown>)
      : wrong(name);

  return {
    /** Whether it came at all, be it empty. */
    has: (name: string) => values[name] !== undefined,
    typed,
    /** A text without the blanks around it; an empty one is there, and empty. */
    text: (name: string, most = LONGEST_TEXT) => typed(name, most)?.trim(),
    /** Tells "none", which is null, from absent. */
    textOrNone: (name: string, most = LONGEST_TEXT) =>
      values[name] === undefined ? undefined : typed(name, most)?.trim() || null,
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
    /** A list, or numbers joined by commas; each counts once. */
    ids(name: string) {
      const joined = typeof values[name] === 'string' ? typed(name, LONGEST_TEXT)?.split(',') : undefined;
      const given = listOf(name, mostEntries, joined).filter((value) => value !== '');
      const idIn = (value: unknown) => {
        const number = numberIn(value);
        return number && Number.isInteger(number) ? number : wrong(name);
      };
      return [...new Set(given.map(idIn))];
    },
    /** A list, or the one text that there is. */
    texts: (name: string, longest = LONGEST_TEXT) =>
      listOf(name, mostEntries, [values[name] ?? []].flat()).map((value) => {
        if (typeof value !== 'string') return wrong(name);
        return value.length > longest ? refuse(400, `内容太长：${name}`) : value;
      }),
    part: (name: string) => partOf(name, values[name] ?? {}),
    parts: (name: string, most?: number) => listOf(name, most).map((value) => partOf(name, value)),
    /** All of it as it came, also what this server doesn't know. */
    whole: (most: number) => (JSON.stringify(values).length > most ? refuse(400, '内容太长') : values),
    /** What of these fields, or of all, is a text, a number or a yes or no, to be kept as it came. */
    details(names = Object.keys(values).filter(isShort).slice(0, MOST_DETAILS)) {
      const details: Record<string, string | number | boolean> = {};
      for (const name of names) {
        const value = values[name];
        if (typeof value === 'string') details[name] = firstCharacters(value, LONGEST_DETAIL);
        if (typeof value === 'number' || typeof value === 'boolean') details[name] = value;
      }
      return details;
    },
    /** The part of a long list that `limit` and `offset` ask for, or `page` and `page_size`. */
    slice(usual = 100, most = 500) {
      const limit = Math.max(1, count('limit', most) ?? count('page_size', most) ?? usual);
      return { limit, offset: count('offset') ?? (Math.max(1, count('page') ?? 1) - 1) * limit };
    },
  };
}
