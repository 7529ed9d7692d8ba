import { createStore } from '@/lib/store';

/** The line that the toast host shows just now. */
export const toastLine = createStore<string | null>(null);

let timer: ReturnType<typeof setTimeout> | undefined;

export function toast(line: string) {
  clearTimeout(timer);
  toastLine.set(line);
  timer = setTimeout(() => toastLine.set(null), 2000);
}
