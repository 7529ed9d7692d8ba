import { type UnknownOutputParams, useLocalSearchParams } from 'expo-router';

type Param = string | string[] | undefined;

/** A parameter is a text, or a list whose first element counts. */
export const textOf = (value: Param) => (Array.isArray(value) ? value[0] : value) ?? '';

/** An id counts only when the whole text is a number above 0, whose fraction is cut off. */
export function idOf(value: Param) {
  const id = Math.trunc(Number(textOf(value)));
  return Number.isSafeInteger(id) && id > 0 ? id : null;
}

/** The whole number that a text begins with. */
export function intOf(value: Param) {
  const number = Number.parseInt(textOf(value), 10);
  return Number.isNaN(number) ? null : number;
}

const useParam = (name: string) => useLocalSearchParams<UnknownOutputParams>()[name];

export const useTextParam = (name: string) => textOf(useParam(name));
export const useIdParam = (name: string) => idOf(useParam(name));
/** For a page that shows one thing or all: a list of ids names no one of them. */
export function useLoneIdParam(name: string) {
  const value = useParam(name);
  return Array.isArray(value) ? null : idOf(value);
}
export const useIntParam = (name: string) => intOf(useParam(name));
